/*
 * Tries the platform's services one by one in a real browser: scanner, database, microphone and
 * sound, pushes, photos and downloads. Each flow opens a bare page that offers `platform`, calls
 * it inside `page.evaluate` and checks in the test what comes back. Callbacks given to `evaluate`
 * run in the browser, so they reach the test's variables only as arguments, and results return as
 * copies. Where a device is needed, the flows use a film for the camera or wrap the browser's own
 * functions.
 */
import { expect } from 'vitest'
import type { Platform } from '@/platform'
import { filmFlow } from './film'

/**
 * Exists in the browser page alone. The test may name it inside callbacks for `evaluate`;
 * elsewhere it would throw at run time.
 */
declare const platform: Platform

/**
 * Each pair gives a kind of code and its content; the scanner has to report the same contents.
 */
const flow = filmFlow([
  ['QRCode', 'https://quelvor.example/?id=12'],
  ['EAN13', '6901234567892'],
  ['Code128', 'Q-20261222'],
  ['UPCA', '712345678904'],
  ['UPCE', '01234565'],
])

const services = '/e2e/platform.html'

flow('the scanner reads the codes it is asked for', async ({ open, service }) => {
  const page = await open()
  await page.goto(service.url + services)
  // Reads until `times` different codes are found. The set drops repeats, as one code can be read
  // many times in a row. If a code is never recognised, the loop runs until the flow times out.
  const read = (formats: Parameters<Platform['views']['scanner']>[1], times: number) =>
    page.evaluate(
      async ({ formats, times }) => {
        const scanner = await platform.views.scanner(document.body, formats)
        const found = new Set<string>()
        while (found.size < times) {
          const { format, code } = await scanner.read()
          found.add(`${format} ${code}`)
        }
        const torch = await scanner.torch(true).catch((error) => error.message)
        scanner.close()
        // Sorted, because the codes may be read in any sequence. The videos are counted after
        // closing, so 0 means that the scanner took its picture out of the page.
        return { found: [...found].sort(), torch, videos: document.querySelectorAll('video').length }
      },
      { formats, times },
    )

  expect(await read(['qr', 'ean13', 'code128', 'upcA', 'upcE'], 5)).toEqual({
    found: [
      'code128 Q-20261222',
      'ean13 6901234567892',
      'qr https://quelvor.example/?id=12',
      'upcA 712345678904',
      'upcE 01234565',
    ],
    torch: '设备不支持闪光灯',
    videos: 0,
  })
  // The same film shows all five codes, yet the first one reported must be of the kind asked for.
  expect((await read(['code128'], 1)).found).toEqual(['code128 Q-20261222'])
})

flow(
  'a database keeps its rows; a second page is refused while the first holds it',
  async ({ open, service }) => {
    const page = await open()
    await page.goto(service.url + services)
    const name = 'saas_message_12_1.3'
    await page.evaluate(async (name) => {
      // Two openings at once from one page must both succeed; the refusal below concerns a second
      // page.
      await Promise.all([platform.database.open(name), platform.database.open(name)])
      await platform.database.run(name, 'create table message (id INT(10), order_id BIGINT(10))')
      // The id is beyond 9007199254740991, the largest integer that a number holds exactly with
      // its neighbours, so it goes in and comes out as a string.
      await platform.database.run(name, 'insert into message values (?, ?)', [7, '9007199254740993123'])
    }, name)

    // Gives the rows, or the error's name if the opening is refused, so both outcomes can be
    // compared as values.
    const count = (name: string) =>
      platform.database.open(name).then(
        () => platform.database.run(name, 'select * from message'),
        (error) => error.name,
      )
    // A page of the same context shares its storage, so it meets the same database files.
    const second = await page.context().newPage()
    await second.goto(service.url + services)
    expect(await second.evaluate(count, name)).toBe('PlatformError')

    // A page that was left may release the database's files a moment late.
    for (let visit = 0; visit < 3; visit++) {
      await page.reload()
      await expect
        .poll(() => page.evaluate(count, name))
        .toEqual([{ id: 7, order_id: '9007199254740993123' }])
    }
    // Once the first page is gone, the second can open the database without being reloaded.
    await page.close()
    await expect.poll(() => second.evaluate(count, name)).toHaveLength(1)
  },
)

flow(
  'a database is looked for again after a failure, unless the phone can keep none',
  async ({ open, service }) => {
    const page = await open()
    let workers = 0
    page.on('worker', () => workers++)
    // Opens a database twice on a fresh page and counts the workers started. Two mean that the
    // second call tried again, one that the first failure was taken as final. Both calls must
    // fail, or the name doesn't match.
    const tryTwice = async () => {
      workers = 0
      await page.goto(service.url + services)
      for (let time = 0; time < 2; time++) {
        expect(await page.evaluate(() => platform.database.open('a').catch(({ name }) => name))).toBe(
          'PlatformError',
        )
        await page.waitForTimeout(200)
      }
      return workers
    }

    await page.route('**/*.wasm', (route) => route.abort())
    expect(await tryTwice()).toBe(2)

    // Lifted so that the next failures come from the old phone's missing abilities and not from
    // the blocked file.
    await page.unroute('**/*.wasm')
    const oldPhones = [
      'delete FileSystemFileHandle.prototype.createSyncAccessHandle',
      // iOS 15.4 to 16.3, where `close` is asynchronous
      `const files = FileSystemSyncAccessHandle.prototype, { close } = files
       files.close = async function () { close.call(this) }`,
    ]
    for (const old of oldPhones) {
      await page.route(
        '**/databaseWorker*',
        async (route) => {
          const response = await route.fetch()
          // The old phone's change is put before the worker's own code, so it is in force when
          // that code starts.
          await route.fulfill({ response, body: `${old};${await response.text()}` })
        },
        { times: 1 },
      )
      expect(await tryTwice()).toBe(1)
    }
  },
)

flow('a recording arrives as AMR, which plays', async ({ open, service }) => {
  const page = await open()
  await page.goto(service.url + services)
  const result = await page.evaluate(async () => {
    // Collects the tracks handed out, to see afterwards that every microphone was let go.
    const tracks: MediaStreamTrack[] = []
    const { mediaDevices } = navigator
    // Bound, because the browser's function fails when it is called without its object.
    const getUserMedia = mediaDevices.getUserMedia.bind(mediaDevices)
    mediaDevices.getUserMedia = async (wish) => {
      const stream = await getUserMedia(wish)
      tracks.push(...stream.getTracks())
      return stream
    }
    const record = (time: number) => {
      const recording = platform.microphone.record()
      setTimeout(recording.stop, time)
      return recording.clip
    }
    /** The sounds that the client gives the browser to play. */
    const waves: Blob[] = []
    const { createObjectURL } = URL
    // The flow's own call for the AMR file passes through here too. The sound that was really
    // played is therefore the last blob, and is looked at after playing.
    URL.createObjectURL = (file) => {
      waves.push(file as Blob)
      return createObjectURL(file)
    }

    // Stopped at once, as by a slip of the finger: it must still settle, with a duration of 0.
    const slip = await record(0)
    const { file, duration } = await record(2000)
    const url = URL.createObjectURL(file)
    const start = performance.now()
    await platform.sound.player(url).play()
    const played = (performance.now() - start) / 1000
    const wave = await new OfflineAudioContext(1, 1, 8000).decodeAudioData(await waves.at(-1)!.arrayBuffer())

    const closed = platform.sound.player(url)
    // `play` has to settle when the player is closed midway, otherwise the wait for `end` would
    // hang.
    const end = closed.play()
    closed.close()
    await end
    // Replaced after both recordings, so the refusal affects just the last call to `record`.
    mediaDevices.getUserMedia = () => Promise.reject(new Error())
    return {
      slip: slip.duration,
      head: (await file.text()).slice(0, 6),
      name: file.name,
      duration,
      measured: await platform.sound.duration(url),
      played,
      loudness: Math.max(...wave.getChannelData(0)),
      microphones: tracks.map(({ readyState }) => readyState),
      refused: await record(0).catch(({ message }) => message),
      noSound: await platform.sound
        .player('/e2e/platform.html')
        .play()
        .catch(({ message }) => message),
    }
  })
  expect(result).toMatchObject({
    slip: 0,
    head: '#!AMR\n',
    name: expect.stringMatching(/^\d+\.amr$/),
    measured: result.duration,
    microphones: ['ended', 'ended'],
    refused: '无法使用麦克风',
    noSound: '播放失败',
  })
  // Starting and stopping take time, so 2 seconds may be off by less than 0.4, and playing must
  // last over 1.6. The loudness shows that the clip isn't silent.
  expect(Math.abs(result.duration - 2)).toBeLessThan(0.4)
  expect(result.played).toBeGreaterThan(1.6)
  expect(result.loudness).toBeGreaterThan(0.05)
})

flow('pushes arrive', async ({ open, service }) => {
  const page = await open()
  await page.goto(service.url + services)
  await page.evaluate(() => {
    const received: unknown[] = []
    Object.assign(window, { received })
    platform.push.onReceive(({ payload }) => received.push(payload))
  })
  await expect
    .poll(() => {
      // Sent again at each poll, since a push from before the page is connected would be missed.
      // The first one received is compared, so repeats do no harm.
      service.world.push({ type: 'notify', event: 'created', msg: '您有新的订单' })
      return page.evaluate(() => (window as unknown as { received: unknown[] }).received[0])
    })
    .toEqual({ type: 'notify', event: 'created', msg: '您有新的订单' })
})

flow('pictures are picked up to the limit, and their address reads them back', async ({ open, service }) => {
  const page = await open()
  await page.goto(service.url + services)
  const chooser = page.waitForEvent('filechooser')
  // Not awaited yet: it settles after the files are chosen, and waiting here would block the step
  // that chooses them.
  const picked = page.evaluate(async () => {
    // Two calls, as after a double tap, open one file chooser.
    const photos = (await Promise.all([1, 2].map(() => platform.photos.pick(2)))).flat()
    return Promise.all(photos.map(async ({ file, path }) => [file.name, await (await fetch(path)).text()]))
  })
  // Each file contains its own name, so the result shows whether a path leads to the right
  // picture.
  const files = ['a', 'b', 'c'].map((name) => ({ name, mimeType: 'image/png', buffer: Buffer.from(name) }))
  await (await chooser).setFiles(files)
  // Three files are offered with a limit of 2, so "c" is left out. The results of both calls are
  // joined, and two pairs in all mean that no picture is delivered twice.
  expect(await picked).toEqual([
    ['a', 'a'],
    ['b', 'b'],
  ])
})

flow('a download tells how far it is, and its status when it fails', async ({ open, service }) => {
  const page = await open()
  await page.goto(service.url + services)
  // Turns a failure into text such as `failed 404`, so that the progress so far is returned in
  // either case.
  const load = (url: string) =>
    page.evaluate(async (url) => {
      const progress: number[] = []
      const size = await platform.updater
        .download(url, (percent) => progress.push(percent))
        .then(
          (file) => file.size,
          ({ code }) => `failed ${code}`,
        )
      return { size, progress }
    }, url)

  const { size, progress } = await load('/e2e/platform.html')
  expect(size).toBeGreaterThan(100)
  expect(progress.at(-1)).toBe(100)
  // `toSorted` makes a copy, so this compares the steps with their sorted selves: they may repeat
  // but never fall.
  expect(progress).toEqual(progress.toSorted((a, b) => a - b))
  expect(await load('/nowhere')).toEqual({ size: 'failed 404', progress: [] })
})
