function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return []
  }
}

/**
 * Data for a line chart. The service sends pairs of label and value, sometimes as JSON text. Anything
 * else gives an empty chart.
 */
export function readSeries(data: unknown) {
  const rows = typeof data === 'string' ? parse(data) : data
  const pairs = Array.isArray(rows) && rows.every(Array.isArray) ? (rows as unknown[][]) : []
  return {
    labels: pairs.map(([label]) => String(label)),
    values: pairs.map(([, value]) => Number(value) || 0),
  }
}
