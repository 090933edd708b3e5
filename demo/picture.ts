const colours = ['#f59f5a', '#5aa9e6', '#7bc47f', '#e57c9b', '#9b8cf2', '#4fc3c7']

const escape = (text: string) => text.replace(/[&<>"]/g, (char) => `&#${char.charCodeAt(0)};`)

/** A drawn picture, its colour chosen by its text. */
export function picture({
  text,
  width = 400,
  height = 400,
}: {
  text: string
  width?: number
  height?: number
}) {
  const sum = [...text].reduce((total, char) => total + char.codePointAt(0)!, 0)
  const colour = colours[sum % colours.length]
  const size = Math.min(height * 0.5, (width / Math.max([...text].length, 2)) * 0.9)
  return svg(
    width,
    height,
    `<rect width="100%" height="100%" fill="${colour}" fill-opacity=".18"/>
     <circle cx="${width * 0.8}" cy="${height * 0.2}" r="${height * 0.35}" fill="${colour}" fill-opacity=".2"/>
     <text x="50%" y="50%" dy=".35em" text-anchor="middle" font-size="${size}" font-family="sans-serif"
       font-weight="600" fill="${colour}">${escape(text)}</text>`,
  )
}

/** The account's name, repeated over every screen. */
export const watermark = (text: string) =>
  svg(
    240,
    180,
    `<text x="20" y="110" transform="rotate(-20 120 90)" font-size="14" font-family="sans-serif"
      fill="#000" fill-opacity=".06">${escape(text)}</text>`,
  )

function svg(width: number, height: number, content: string) {
  const text = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`
  return new Response(text, { headers: { 'content-type': 'image/svg+xml; charset=utf-8' } })
}
