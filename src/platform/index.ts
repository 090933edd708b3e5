import { database, type Database } from './database'
import { microphone, photos, sound, type Microphone, type Photos, type Sound } from './media'
import { push, type Push } from './push'
import { runtime, type Runtime } from './runtime'
import './steps'
import { system, type System } from './system'
import { updater, type Updater } from './updater'
import { views, type Views } from './views'

export { PlatformError, REFUSED, UNSUPPORTED } from './error'
export type { Database } from './database'
export type * from './media'
export type { Device } from './device'
export type { Push, PushMessage } from './push'
export type { Off, Runtime } from './runtime'
export type { AppLink, Permission, PermissionAnswer, System } from './system'
export type { Updater } from './updater'
export type * from './views'

/** The services of the phone that the client uses. In a browser, web APIs stand in for them. */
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

export const platform: Platform = {
  runtime,
  push,
  updater,
  system,
  sound,
  microphone,
  photos,
  views,
  database,
}
