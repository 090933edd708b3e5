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

/** A device of the merchant that reads the codes on order tickets. */
export interface ScanBox {
  id: number | string
  name?: string
  machine_code: string
  /** 1: the box always counts as online. */
  type?: number | string
  /** Above 0: the box is connected to its Wi-Fi network. */
  wifi_network?: number | string
  wifi_config?: WifiConfig
}

/** The Wi-Fi network that a scan box uses. */
export interface WifiConfig {
  ssid?: string
  pwd?: string
}

export interface ScanBoxDetail {
  id: number | string
  name: string
  brand: string
  model: string
  ssid: string
  hardware_version: string
  software_version: string
}
