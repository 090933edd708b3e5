/** Every host below it is the service's own: "example.com" for "https://www.example.com". Some sites have none. */
export function domainOf(site: string) {
  const { hostname } = new URL(site)
  const domain = hostname.replace(/^www\./, '')
  return /^\[|^[\d.]+$|^[^.]+$/.test(domain) ? undefined : domain
}
