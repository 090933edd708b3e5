let faces: FontFace[] = []

/** Makes the service's fonts known to the browser, which loads a font's file when a text uses it. */
export function registerFonts(fonts: { value: string; url?: string }[]) {
  for (const face of faces) document.fonts.delete(face)
  faces = fonts.flatMap(({ value, url }) =>
    value && url ? new FontFace(value, `url(${JSON.stringify(url)})`) : [],
  )
  for (const face of faces) document.fonts.add(face)
}
