import codecUrl from 'benz-amr-recorder/BenzAMRRecorder.min.js?url'
import type BenzAMRRecorder from 'benz-amr-recorder'

/** Voice messages are in the format AMR, which hardly any browser plays and none records. */
const HEADER = '#!AMR\n'
const RATE = 8000
const FRAMES_PER_SECOND = 50
/** Size of an AMR frame in bytes, by the kind of frame that its first byte names. */
const FRAME = [13, 14, 16, 18, 20, 21, 27, 32, 6, 7, 6, 6, 1, 1, 1, 1]

/**
 * The AMR library is large, so it loads with the first message that is played or recorded. It stays a file of
 * its own: bundled, it would add code for its module format to the client's first file.
 */
export async function codec() {
  await import(/* @vite-ignore */ new URL(codecUrl, import.meta.url).href)
  const { BenzAMRRecorder: Codec } = globalThis as unknown as { BenzAMRRecorder: typeof BenzAMRRecorder }
  return new Codec()
}

const isAmr = (bytes: Uint8Array) => String.fromCharCode(...bytes.subarray(0, HEADER.length)) === HEADER

export function secondsOfAmr(bytes: Uint8Array) {
  let frames = 0
  for (let at = HEADER.length; at < bytes.length; at += FRAME[(bytes[at]! >> 3) & 15]!) frames++
  return frames / FRAMES_PER_SECOND
}

/** Converts AMR to a WAV file, which every browser plays. */
async function waveOfAmr(bytes: Uint8Array) {
  const samples = await (await codec()).decodeAMRAsync(bytes)
  const sound = Int16Array.from(samples, (sample) => sample * 32767)
  const size = sound.byteLength
  const [mono, bits16] = [0x1_0001, 0x10_0002]
  return new Blob(
    [
      'RIFF',
      new Uint32Array([size + 36]),
      'WAVEfmt ',
      new Uint32Array([16, mono, RATE, RATE * 2, bits16]),
      'data',
      new Uint32Array([size]),
      sound,
    ],
    { type: 'audio/wav' },
  )
}

async function load(url: string, signal?: AbortSignal) {
  const reply = await fetch(url, { signal })
  return new Uint8Array(await reply.arrayBuffer())
}

const taught = new WeakSet<HTMLAudioElement>()

/**
 * Converts an audio element's source to WAV if it is AMR. Answers false if it is another format or was
 * converted before.
 */
export async function learnToPlay(audio: HTMLAudioElement, closing: AbortSignal) {
  if (taught.has(audio)) return false
  const bytes = await load(audio.src, closing)
  if (!isAmr(bytes)) return false
  taught.add(audio)
  const wave = await waveOfAmr(bytes)
  if (closing.aborted) return true
  const url = URL.createObjectURL(wave)
  closing.addEventListener('abort', () => URL.revokeObjectURL(url))
  audio.src = url
  return true
}

/** The length of a sound in seconds, in any format. */
export async function duration(url: string) {
  const bytes = await load(url)
  if (isAmr(bytes)) return secondsOfAmr(bytes)
  const decoder = new OfflineAudioContext(1, 1, 44100)
  return (await decoder.decodeAudioData(bytes.buffer)).duration
}

/** Converts a recording in the browser's own format to AMR. */
export async function amrOf(recording: Blob) {
  const decoder = new OfflineAudioContext(1, 1, RATE)
  // A recording that was stopped at once is empty and can't be decoded.
  const sound = await decoder.decodeAudioData(await recording.arrayBuffer()).catch(() => undefined)
  if (!sound) return new Uint8Array()
  const bytes = await (await codec()).encodeAMRAsync(sound.getChannelData(0), RATE)
  return bytes as Uint8Array<ArrayBuffer>
}
