/**
 * Builds SVG images as strings and wraps them in HTTP responses, so no image files are needed. The
 * exported functions compose the markup for a text tile, a drawn product, a printed order or a
 * watermark, and pass it to `svg`, which adds the root element and the content type. Texts from
 * callers go through `escape` first, because `svg` inserts its content unchanged. Nothing here is
 * random or stored: the same arguments give the same picture.
 */
const colours = ['#f59f5a', '#5aa9e6', '#7bc47f', '#e57c9b', '#9b8cf2', '#4fc3c7']

/**
 * Adds up the code points and takes the remainder by 6, which must stay equal to the length of
 * `colours`. "AB" gives 65 + 66 = 131, remainder 5, so the last colour. Texts with the same
 * characters in another order share a colour, and an empty text gets the first.
 */
const colourOf = (text: string) =>
  colours[[...text].reduce((sum, char) => sum + char.codePointAt(0)!, 0) % 6]!

/**
 * A single pass, so the "&" of an inserted reference isn't replaced again: "<" becomes "&#60;".
 * Apostrophes stay, which is fine in element content and in double-quoted attributes.
 */
const escape = (text: string) => text.replace(/[&<>"]/g, (char) => `&#${char.charCodeAt(0)};`)

/** A tile with a text, its colour chosen by the text. */
export function picture({
  text,
  width = 400,
  height = 400,
}: {
  text: string
  width?: number
  height?: number
}) {
  const colour = colourOf(text)
  // Half the height at most, or nine tenths of each character's share of the width. At 400 by 400,
  // one character gets min(200, 180) = 180 and four get 90. Spreading the text counts an emoji
  // outside the basic plane as one character, not two.
  const size = Math.min(height * 0.5, (width / Math.max([...text].length, 2)) * 0.9)
  return svg(
    width,
    height,
    `<rect width="100%" height="100%" fill="${colour}" fill-opacity=".18"/>
     <text x="50%" y="50%" dy=".35em" text-anchor="middle" font-size="${size}" font-family="sans-serif"
       font-weight="600" fill="${colour}">${escape(text)}</text>`,
  )
}

/**
 * Each function draws on a field of 200 by 200 units. Later shapes cover earlier ones, so their
 * order matters.
 */
const drawings: Record<string, (colour: string) => string> = {
  cake: (colour) => `
    <ellipse cx="100" cy="158" rx="72" ry="10" fill="#fff"/>
    <rect x="44" y="92" width="112" height="62" rx="10" fill="#f6d9a8"/>
    <rect x="44" y="118" width="112" height="10" fill="${colour}" opacity=".7"/>
    <path d="M44 102q0-18 18-18h76q18 0 18 18v8q-9 12-19 0-9 12-18 0-10 12-19 0-9 12-18 0-10 12-19 0-9 12-19 0z" fill="#fffaf3"/>
    <circle cx="76" cy="78" r="9" fill="${colour}"/><circle cx="100" cy="74" r="10" fill="${colour}"/>
    <circle cx="124" cy="78" r="9" fill="${colour}"/>`,
  bread: (colour) => `
    <ellipse cx="100" cy="150" rx="70" ry="9" fill="#fff"/>
    <path d="M38 124q-4-46 62-50 66 4 62 50-2 20-62 20t-62-20z" fill="#d9964a"/>
    <path d="M66 88l12 40M92 80l10 48M120 82l6 44" stroke="#f6d9a8" stroke-width="8" stroke-linecap="round"/>
    <circle cx="156" cy="60" r="8" fill="${colour}" opacity=".5"/>`,
  cup: (colour) => `
    <ellipse cx="100" cy="166" rx="50" ry="7" fill="#fff"/>
    <path d="M62 64h76l-9 98q-1 4-5 4H76q-4 0-5-4z" fill="#fffaf3"/>
    <path d="M65 92h70l-6 66q-1 4-5 4H76q-4 0-5-4z" fill="${colour}" opacity=".65"/>
    <rect x="56" y="54" width="88" height="12" rx="6" fill="#8a6a4f"/>
    <path d="M108 54l10-30" stroke="${colour}" stroke-width="6" stroke-linecap="round"/>`,
  bowl: (colour) => `
    <ellipse cx="100" cy="162" rx="48" ry="7" fill="#fff"/>
    <path d="M116 84l42-54M128 88l44-50" stroke="#8a6a4f" stroke-width="5" stroke-linecap="round"/>
    <path d="M36 92q4 66 46 68h36q42-2 46-68z" fill="#fffaf3"/>
    <ellipse cx="100" cy="92" rx="64" ry="20" fill="#f6d9a8"/>
    <circle cx="78" cy="88" r="10" fill="${colour}"/><circle cx="104" cy="96" r="10" fill="${colour}"/>
    <circle cx="124" cy="84" r="8" fill="#7fb685"/>`,
  printer: (colour) => `
    <ellipse cx="100" cy="162" rx="70" ry="8" fill="#fff"/>
    <path d="M70 40h60v56H70z" fill="#fff"/>
    <path d="M78 54h44M78 66h44M78 78h28" stroke="#c8ccd2" stroke-width="5" stroke-linecap="round"/>
    <rect x="42" y="86" width="116" height="72" rx="14" fill="#4b5563"/>
    <rect x="58" y="92" width="84" height="7" rx="3.5" fill="#1f2937"/>
    <circle cx="138" cy="128" r="7" fill="${colour}"/>`,
  roll: (colour) => `
    <ellipse cx="100" cy="158" rx="58" ry="8" fill="#fff"/>
    <path d="M52 74h96v76q-48 18-96 0z" fill="#fffaf3"/><ellipse cx="100" cy="74" rx="48" ry="18" fill="#fff"/>
    <ellipse cx="100" cy="74" rx="16" ry="6" fill="${colour}"/>`,
  // `flower` is a constant defined further down. That works because this body runs only when a
  // picture is requested, after the module has loaded.
  bouquet: (colour) => `
    <g fill="#7fb685"><ellipse cx="48" cy="78" rx="9" ry="22" transform="rotate(-38 48 78)"/>
    <ellipse cx="152" cy="78" rx="9" ry="22" transform="rotate(38 152 78)"/><circle cx="100" cy="80" r="42"/></g>
    <path d="M46 98q54 24 108 0l-38 76q-16 6-32 0z" fill="#fffaf3"/>
    <path d="M72 142q28 8 56 0l-5 10q-23 6-46 0z" fill="${colour}" opacity=".8"/>
    ${flower(66, 88, colour)}${flower(134, 88, colour)}${flower(82, 60, colour)}${flower(118, 60, colour)}
    ${flower(100, 86, colour)}`,
}

/**
 * One petal 9 units above the centre, turned five times by 72 degrees around it. The pale middle
 * comes last to lie on top.
 */
const flower = (x: number, y: number, colour: string) =>
  [0, 72, 144, 216, 288]
    .map(
      (turn) =>
        `<circle cx="${x}" cy="${y - 9}" r="9" fill="${colour}" transform="rotate(${turn} ${x} ${y})"/>`,
    )
    .join('') + `<circle cx="${x}" cy="${y}" r="6" fill="#fff3cf"/>`

/** Colours for chocolate, blueberry, matcha, strawberry, mango and cheese. */
const tastes = ['#9b6a4a', '#7c8fd6', '#8fb573', '#e5647b', '#f5a83a', '#eec25b']
/**
 * Needs six entries like `tastes`, since both are indexed by a remainder of 6.
 */
const blossoms = ['#e8604c', '#f08ba6', '#f4b63f', '#c9a7e8', '#7f9fe0', '#e0566f']

/** A drawn piece of goods: "cake-5001" is a cake in a colour of its own. */
export function goodsPicture(name: string) {
  const [kind = '', id] = name.split('-')
  // 5001 % 6 is 3, so "cake-5001" takes the fourth taste. Without a number the index is NaN, and
  // the first taste is used, even for a bouquet.
  const colour = (kind === 'bouquet' ? blossoms : tastes)[Number(id) % 6] ?? tastes[0]!
  // An unknown kind is drawn as bread.
  const drawing = drawings[kind] ?? drawings.bread!
  return svg(
    400,
    400,
    `<rect width="200" height="200" fill="${colour}" opacity=".22"/>${drawing(colour)}`,
    200,
    200,
  )
}

/** An order printed on A4 paper: its head, `columns` of goods, and room for what is written by hand. */
export function orderSheet(title: string, columns: number) {
  const grey = (x: number, y: number, width: number, height = 8) =>
    `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="#d5d9de"/>`
  // Ten rows whatever the order holds. The last starts at 190 + 9 * 24 = 406 and so ends above the
  // rule at 440. With 4 columns a bar is 340 / 4 - 24 = 61 units wide; from 15 columns on the
  // width would be negative.
  const rows = Array.from({ length: 10 }, (_, row) =>
    Array.from({ length: columns }, (_, column) =>
      grey(40 + column * (340 / columns), 190 + row * 24, 340 / columns - 24),
    ).join(''),
  )
  return svg(
    840,
    1188,
    `<rect width="420" height="594" fill="#fff"/>
    <text x="210" y="64" text-anchor="middle" font-size="22" font-family="sans-serif" font-weight="600">${escape(title)}</text>
    ${grey(40, 96, 150)}${grey(40, 118, 210)}${grey(40, 140, 120)}${grey(300, 92, 80, 60)}
    <path d="M40 170h340M40 440h340M40 540h340" stroke="#333"/>${rows.join('')}${grey(280, 460, 100, 12)}`,
    420,
    594,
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

/**
 * `width` and `height` are the size in pixels, `units` and `high` the coordinates that the content
 * uses. Goods drawn in 200 units thus appear doubled at 400 pixels; without the last two, one unit
 * is one pixel.
 */
function svg(width: number, height: number, content: string, units = width, high = height) {
  const box = `${units} ${high}`
  const text = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${box}">${content}</svg>`
  return new Response(text, { headers: { 'content-type': 'image/svg+xml; charset=utf-8' } })
}
