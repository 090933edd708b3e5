/*
 * Checks which clips reach the caller when recordings overlap or are reset. The fake microphone
 * numbers its clips from 1, and `listen` notes the number of each clip that arrives, so `heard`
 * shows both order and losses.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { platform, type Recording } from '@/platform'
import { Recorder } from './recorder'

/** The phone delivers a clip a moment after its recording was stopped. */
function record(): Recording {
  const clip = { file: new File([], `${++made}`), duration: 1 }
  let stop = () => {}
  // The promise runs its callback at once, so `stop` is already the real one when it is returned.
  // A second stop changes nothing, as the promise settles once.
  const handed = new Promise<typeof clip>((resolve) => (stop = () => void setTimeout(resolve, 5, clip)))
  return { clip: handed, stop }
}
let made = 0
let heard: string[]
const listen = (recorder: Recorder) => recorder.startRecord().then(({ file }) => heard.push(file.name))

beforeEach(() => {
  made = 0
  heard = []
  vi.spyOn(platform.microphone, 'record').mockImplementation(record)
})

test('each recording hands over its clip, also when the next one ended it', async () => {
  const recorder = new Recorder()
  listen(recorder)
  listen(recorder)
  recorder.stopRecord()
  await vi.waitFor(() => expect(heard).toEqual(['1', '2']))
})

test('a reset drops the clip that is already on its way, not the next one', async () => {
  const recorder = new Recorder()
  listen(recorder)
  recorder.stopRecord()
  recorder.resetRecord()
  listen(recorder)
  recorder.stopRecord()
  await vi.waitFor(() => expect(heard).toEqual(['2']))
})
