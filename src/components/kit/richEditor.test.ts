/*
 * Sends HTML through the editor and back, to check that allowed markup survives unchanged and that
 * scripts, handlers and stray styles are dropped.
 */
import { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { formats, readHtml, writeHtml } from './richEditor'

const pass = (html: string) => {
  const editor = new Editor({ extensions: formats(''), content: readHtml(html) })
  const written = writeHtml(editor)
  editor.destroy()
  return written
}

// A row without a third entry must come back as it was. Empty lines test both helpers: `readHtml`
// takes the break out of `<p><br></p>`, and `writeHtml` puts it back.
test.each([
  ['an empty text', '<p><br></p>', ''],
  ['empty lines', '<p>一</p><p><br></p><p>二</p>'],
  ['a break within a line', '<p>一<br>二</p>'],
  ['lists', '<ol><li><p>一</p><ul><li><p>二</p></li></ul></li></ol>'],
  ['paragraphs', '<p style="text-align: center; padding-inline-start: 4em;" dir="rtl">一</p>'],
  ['a picture in a line, also one that is written out', '<p>一<img src="data:image/png;base64,AA==">二</p>'],
  [
    'handlers',
    '<p onclick="alert(1)">一<img src="a.png" onerror="alert(1)"></p>',
    '<p>一<img src="a.png"></p>',
  ],
  [
    'scripts',
    '<script>alert(1)</script><a href="javascript:alert(1)">一</a>',
    /^<p>(<a[^>]* href="">)?一(<\/a>)?<\/p>$/,
  ],
  [
    'styles that leave their place',
    '<p style="position: fixed; inset: 0"><span style="color: red; position: fixed">一</span></p>',
    '<p><span style="color: red;">一</span></p>',
  ],
])('%s', (_what, html, expected: string | RegExp = html) => {
  const written = pass(html)
  if (typeof expected === 'string') expect(written).toBe(expected)
  else expect(written).toMatch(expected)
  // What was written once must not change when it is opened and saved again.
  expect(pass(written)).toBe(written)
})
