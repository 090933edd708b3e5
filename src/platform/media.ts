export interface Sound {
  player(url: string): Player
  /** Seconds. */
  duration(url: string): Promise<number>
  speak(text: string): { stop(): void }
}

export interface Player {
  /** Resolves at the end of the sound; stays pending after close. */
  play(): Promise<void>
  pause(): void
  stop(): void
  close(): void
}

export interface Microphone {
  record(): Recording
  /** The first text heard. */
  recognise(stop: AbortSignal): Promise<string>
}

export interface Recording {
  /** Arrives after `stop`; the duration is in seconds. */
  readonly clip: Promise<{ file: File; duration: number }>
  stop(): void
}

export interface Photo {
  file: File
  /** An address that shows the picture, and from which `fetch` reads it back. */
  path: string
}

export interface Photos {
  take(): Promise<Photo | null>
  pick(max: number): Promise<Photo[]>
  save(photo: Photo): Promise<void>
}
