import { Extension, type ChainedCommands, type Editor } from '@tiptap/core'
import { Image } from '@tiptap/extension-image'
import { TextAlign } from '@tiptap/extension-text-align'
import { BackgroundColor, Color, FontSize, TextStyle } from '@tiptap/extension-text-style'
import { Placeholder } from '@tiptap/extensions'
import StarterKit from '@tiptap/starter-kit'

const blocks = ['paragraph', 'heading']
/** Width of one indent step, in "em". */
const INDENT = 2
const MAX_STEPS = 8

/** Adds indents and right-to-left writing to paragraphs. */
const Paragraphs = Extension.create({
  name: 'paragraphs',
  addGlobalAttributes: () => [
    {
      types: blocks,
      attributes: {
        dir: {
          default: null,
          parseHTML: ({ dir }) => (dir === 'rtl' ? dir : null),
          renderHTML: ({ dir }) => (dir ? { dir } : {}),
        },
        steps: {
          default: 0,
          parseHTML({ style: { paddingInlineStart: room } }) {
            const steps = room.endsWith('em') ? Math.round(parseFloat(room) / INDENT) : 0
            return Math.min(Math.max(steps, 0), MAX_STEPS)
          },
          renderHTML: ({ steps }) =>
            steps ? { style: `padding-inline-start: ${Number(steps) * INDENT}em` } : {},
        },
      },
    },
  ],
})

/** All formats that the editor knows. Any other markup in a text is dropped. */
export const formats = (placeholder: string) => [
  // `trailingNode` would add an empty paragraph: opening a text without editing it must not change it.
  StarterKit.configure({ trailingNode: false, link: { openOnClick: false } }),
  Image.configure({ inline: true, allowBase64: true }),
  TextAlign.configure({ types: blocks }),
  TextStyle,
  Color,
  BackgroundColor,
  FontSize,
  Paragraphs,
  Placeholder.configure({ placeholder }),
]

/** In HTML a line break at the end of a paragraph is invisible, but the editor would show an extra line. */
export const readHtml = (html: string) => html.replace(/<br\s*\/?>(?=<\/(?:p|h\d|li)>)/gi, '')
/** Outside the editor an empty paragraph has no height, so it gets a line break. */
export const writeHtml = (editor: Editor) =>
  editor.isEmpty ? '' : editor.getHTML().replace(/<(p|h\d)([^>]*)><\/\1>/g, '<$1$2><br></$1>')

const blockOf = (editor: Editor) => (editor.isActive('heading') ? 'heading' : 'paragraph')

const move = (by: 1 | -1) => (chain: ChainedCommands, editor: Editor) => {
  if (editor.isActive('listItem'))
    return by > 0 ? chain.sinkListItem('listItem') : chain.liftListItem('listItem')
  const block = blockOf(editor)
  const steps = Number(editor.getAttributes(block).steps) + by
  return chain.updateAttributes(block, { steps: Math.min(Math.max(steps, 0), MAX_STEPS) })
}

export interface Tool {
  icon: string
  label: string
  isOn?: (editor: Editor) => boolean
  run: (chain: ChainedCommands, editor: Editor) => ChainedCommands
}

const mark = (icon: string, label: string, name: string, run: Tool['run']): Tool => ({
  icon: `text-${icon}`,
  label,
  isOn: (editor) => editor.isActive(name),
  run,
})
const heading = (level: 1 | 2): Tool => ({
  icon: `text-h${level}`,
  label: `标题${level}`,
  isOn: (editor) => editor.isActive('heading', { level }),
  run: (chain) => chain.toggleHeading({ level }),
})

/** Buttons that format the text at once, in groups. */
export const tools: Tool[][] = [
  [
    mark('bold', '加粗', 'bold', (chain) => chain.toggleBold()),
    mark('italic', '斜体', 'italic', (chain) => chain.toggleItalic()),
    mark('underline', '下划线', 'underline', (chain) => chain.toggleUnderline()),
    mark('strike', '删除线', 'strike', (chain) => chain.toggleStrike()),
  ],
  [
    mark('quote', '引用', 'blockquote', (chain) => chain.toggleBlockquote()),
    mark('code', '代码块', 'codeBlock', (chain) => chain.toggleCodeBlock()),
  ],
  [heading(1), heading(2)],
  [
    mark('numbers', '编号列表', 'orderedList', (chain) => chain.toggleOrderedList()),
    mark('bullets', '项目列表', 'bulletList', (chain) => chain.toggleBulletList()),
  ],
  [
    { icon: 'text-outdent', label: '减少缩进', run: move(-1) },
    { icon: 'text-indent', label: '增加缩进', run: move(1) },
  ],
  [
    {
      icon: 'text-rtl',
      label: '从右到左',
      isOn: (editor) => editor.isActive({ dir: 'rtl' }),
      run: (chain, editor) =>
        chain.updateAttributes(blockOf(editor), { dir: editor.isActive({ dir: 'rtl' }) ? null : 'rtl' }),
    },
  ],
]

export interface Choice {
  icon: string
  label: string
  /** Values and their names, or a list of colours, where an empty value removes the colour. */
  options: Record<string, string> | string[]
  valueOf: (editor: Editor) => string
  run: (chain: ChainedCommands, value: string) => ChainedCommands
}

const NORMAL_SIZE = '1em'
const styleOf = (name: string) => (editor: Editor) => String(editor.getAttributes('textStyle')[name] ?? '')
const colours = (
  '#000000 #666666 #999999 #cccccc #ffffff #e60000 #ff9900 #ffd800 #008a00 #0066cc #9933ff ' +
  '#facccc #ffebcc #ffffcc #cce8cc #cce0f5 #ebd6ff'
).split(' ')

/** Buttons that open a list of values. */
export const choices: Choice[] = [
  {
    icon: 'text-align',
    label: '对齐方式',
    options: { left: '左对齐', center: '居中', right: '右对齐', justify: '两端对齐' },
    valueOf: (editor) => String(editor.getAttributes(blockOf(editor)).textAlign ?? 'left'),
    run: (chain, value) => chain.setTextAlign(value),
  },
  {
    icon: 'text-colour',
    label: '文字颜色',
    options: colours,
    valueOf: styleOf('color'),
    run: (chain, value) => (value ? chain.setColor(value) : chain.unsetColor()),
  },
  {
    icon: 'text-background',
    label: '背景颜色',
    options: colours,
    valueOf: styleOf('backgroundColor'),
    run: (chain, value) => (value ? chain.setBackgroundColor(value) : chain.unsetBackgroundColor()),
  },
  {
    icon: 'text-size',
    label: '文字大小',
    options: { '0.75em': '小', [NORMAL_SIZE]: '正常', '1.5em': '大', '2.5em': '特大' },
    valueOf: (editor) => styleOf('fontSize')(editor) || NORMAL_SIZE,
    run: (chain, value) => (value === NORMAL_SIZE ? chain.unsetFontSize() : chain.setFontSize(value)),
  },
]
