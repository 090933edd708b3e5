/** Another app, as the service names it: the Android package and the iOS address scheme. */
export interface AppLink {
  app_pname: string
  app_scheme: string
}

export type Permission =
  'CAMERA' | 'READ_EXTERNAL_STORAGE' | 'WRITE_EXTERNAL_STORAGE' | 'ACCESS_FINE_LOCATION'

export interface PermissionAnswer {
  granted: Permission[]
  refused: Permission[]
  refusedForever: Permission[]
}

export interface System {
  open(url: string): Promise<void>
  hasApp(app: AppLink): Promise<boolean>
  launchApp(app: AppLink): Promise<void>
  dial(number: string): void
  copy(text: string): Promise<void>
  /** '' when empty or not allowed. */
  paste(): Promise<string>
  isWifi(): Promise<boolean>
  /** '' when unknown. */
  wifiName(): Promise<string>
  notificationsAllowed(): Promise<boolean>
  openSettings(page: 'app' | 'notifications'): Promise<void>
  permission(name: Permission): Promise<'granted' | 'denied' | 'undetermined'>
  askPermissions(names: Permission[]): Promise<PermissionAnswer>
}
