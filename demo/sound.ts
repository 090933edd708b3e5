/**
 * Computes a short chime sample by sample and returns it as a WAV response: a header of 44 bytes,
 * then 16-bit samples.
 */
const rate = 8000

/** Two falling tones, as a WAV file. */
export function chime() {
  const tones = [
    { pitch: 880, from: 0 },
    { pitch: 660, from: 0.25 },
  ]
  // 8000 × 0.7 gives 5600 samples; the second tone joins at 0.25 s, which is sample 2000.
  const samples = Int16Array.from({ length: rate * 0.7 }, (_none, at) => {
    const time = at / rate
    const loudness = tones.reduce((sum, { pitch, from }) => {
      const age = time - from
      return age < 0 ? sum : sum + Math.sin(2 * Math.PI * pitch * age) * Math.exp(-6 * age)
    }, 0)
    // Two tones add up to less than 2, so the result stays below 18000 and fits 16 bits.
    return loudness * 9000
  })

  const header = new DataView(new ArrayBuffer(44))
  const write = (at: number, text: string) =>
    [...text].forEach((char, i) => header.setUint8(at + i, char.charCodeAt(0)))
  write(0, 'RIFF')
  // Counts what follows the first 8 bytes: 36 of the header and 11200 of samples.
  header.setUint32(4, 36 + samples.byteLength, true)
  write(8, 'WAVEfmt ')
  header.setUint32(16, 16, true)
  header.setUint16(20, 1, true) // plain samples
  header.setUint16(22, 1, true) // one channel
  header.setUint32(24, rate, true)
  header.setUint32(28, rate * 2, true)
  header.setUint16(32, 2, true)
  header.setUint16(34, 16, true)
  write(36, 'data')
  header.setUint32(40, samples.byteLength, true)
  return new Response(new Blob([header.buffer, samples.buffer], { type: 'audio/wav' }))
}
