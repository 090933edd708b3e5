/**
 * The domain below which every host is the service's own, and may get the login token: "example.com" for
 * "https://www.example.com". Undefined for IP addresses and names without a dot.
 */
export function domainOf(site: string) {
  const { hostname } = new URL(site)
  const domain = hostname.replace(/^www\./, '')
  return /^\[|^[\d.]+$|^[^.]+$/.test(domain) ? undefined : domain
}
