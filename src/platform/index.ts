import type { Database } from './database'
import type { Microphone, Photos, Sound } from './media'
import type { Push, Runtime, Updater } from './runtime'
import type { System } from './system'
import type { Views } from './views'

export { PlatformError, REFUSED, UNSUPPORTED } from './error'
export type * from './database'
export type * from './media'
export type * from './runtime'
export type * from './system'
export type * from './views'

/** The phone's services. */
export interface Platform {
  runtime: Runtime
  push: Push
  updater: Updater
  system: System
  sound: Sound
  microphone: Microphone
  photos: Photos
  views: Views
  database: Database
}

export const platform = {} as Platform
