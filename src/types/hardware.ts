/** A kind of device that the service sells. */
export interface HardwareKind {
  kindName: string
  kindList?: HardwareGroup[]
}

export interface HardwareGroup {
  type: string
  des?: string
  list?: { name: string; img?: string; url?: string }[]
}
