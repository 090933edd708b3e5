export interface BoxLabel {
  machine_code: string
  machine_secret: string
}

const asText = (value: unknown) => (['string', 'number'].includes(typeof value) ? String(value) : '')

/** The data in the QR code on the label of a scan box (扫码盒子); undefined for any other code. */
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
