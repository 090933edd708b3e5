export interface BoxLabel {
  machine_code: string
  machine_secret: string
}

const asText = (value: unknown) => (['string', 'number'].includes(typeof value) ? String(value) : '')

/** What the QR code on a scan box's label tells; nothing for any other code. */
export function readLabel(code: string): BoxLabel | undefined {
  let data: Partial<Record<keyof BoxLabel, unknown>> | undefined
  try {
    data = JSON.parse(code)?.data
  } catch {
    return undefined
  }
  const label = { machine_code: asText(data?.machine_code), machine_secret: asText(data?.machine_secret) }
  return label.machine_code && label.machine_secret ? label : undefined
}
