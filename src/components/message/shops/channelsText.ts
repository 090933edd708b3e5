/** Text in a page's title for the chosen online shops, which are given as name by id. */
export function channelsText(channels: Record<string, string>) {
  const names = Object.values(channels)
  return names.length > 1 ? `已选${names.length}个店铺` : names[0] || '全部店铺'
}
