let faces: FontFace[] = []

/** Lets texts be drawn in fonts of the service, whose files are fetched when a text needs them. */
export function registerFonts(fonts: { value: string; url?: string }[]) {
  for (const face of faces) document.fonts.delete(face)
  faces = fonts.flatMap(({ value, url }) =>
    value && url ? new FontFace(value, `url(${JSON.stringify(url)})`) : [],
  )
  for (const face of faces) document.fonts.add(face)
}
