/**
 * Colours and sizes for all screens. Each is also a CSS variable, `--qvr-<name>`. Charts, maps and views
 * drawn outside the page read the value here.
 */
export const tokens = {
  primary: '#2daed6',
  'on-primary': '#ffffff',
  'primary-soft': '#2daed633',
  'primary-pale': '#e6f5fb',
  warning: '#ff7326',
  'warning-pale': '#fff8f3',
  success: '#04be02',
  danger: '#fd4801',
  text: '#333333',
  'text-2': '#666666',
  'text-3': '#707070',
  surface: '#ffffff',
  page: '#f5f5f5',
  line: '#e7e7e7',
  'line-soft': '#f1f1f1',
  track: '#dadada',
  mask: 'rgba(0,0,0,.5)',
  'mask-light': 'rgba(0,0,0,.2)',
  'mask-dark': 'rgba(0,0,0,.6)',

  'tag-primary': '#2dafd6',
  'make-blue': '#2cadd5',
  'make-timer': '#2cadd4',
  'make-pale': '#dff4fb',
  'make-quick': '#ff903d',
  'make-exception': '#e1a225',
  'pick-ready': '#ff6900',
  'orange-2': '#ff7226',
  'ticket-red': '#fa4612',
  avatar: '#a6a9b9',
  'avatar-woman': '#f377ac',
  'avatar-own': '#8e949d',

  font: '-apple-system,"Noto Sans CJK SC","Noto Sans SC","PingFang SC",system-ui,sans-serif',
  'fs-xs': '.6rem',
  /** Second lines and hints */
  'fs-note': '.65rem',
  'fs-sm': '.7rem',
  /** Buttons, tabs and messages */
  'fs-btn': '.75rem',
  'fs-md': '.8rem',
  'fs-lg': '.9rem',
  'fs-xl': '1.2rem',

  s1: '.25rem',
  s2: '.5rem',
  s3: '.75rem',
  s4: '1rem',
  'r-sm': '4px',
  r: '8px',
  'r-lg': '10px',
  'r-pill': '999px',
  shadow: '0 1px 4px rgba(0,0,0,.08)',

  /**
   * In pixels, so that it stays the same at a larger text size: the phone's own views begin right below the title bar.
   */
  'nav-h': '50px',
  'footer-h': '3.6rem',
  'tabbar-h': '2.5rem',
  'cell-h': '2.6rem',
  'btn-h': '2rem',
  'btn-h-lg': '2.4rem',
  'label-w': '3.2rem',
  'input-h': '1.2rem',
  'field-btn-w': '4.6rem',
  'sheet-min': '35%',
  'sheet-max': '85%',
  /** On tablets, page content is never wider than this. */
  'content-w': '640px',
  /** Space to the left and right of the content, as padding of a wider box. */
  side: 'max(0px,calc(50% - var(--qvr-content-w)/2))',
  t: '.3s',
  /** Room for the phone's status bar and home bar. */
  'safe-top': 'env(safe-area-inset-top,0px)',
  'safe-bottom': 'env(safe-area-inset-bottom,0px)',
  /** Like `safe-bottom`, for popups: these reach the bottom of the screen even if their page doesn't. */
  'screen-bottom': 'var(--qvr-safe-bottom)',
} as const

/** Stacking levels, for the `zIndex` of popups and dialogs. */
export const level = {
  pickConfirm: 1,
  /** Popups below this level leave the page's footer and tabs usable. */
  footer: 10,
  preview: 90,
  sheet: 100,
  sheetAbove: 110,
  menu: 180,
  drawer: 200,
  drawerAbove: 201,
  delivery: 300,
  popup: 400,
  dialog: 500,
  waiting: 990,
  confirm: 998,
  overlay: 999,
  notice: 1000,
  top: 1010,
  toast: 1100,
} as const

/** Writes the CSS variables. Runs once, before the first page is drawn. */
export function applyTokens() {
  const style = document.createElement('style')
  const rules = Object.entries(tokens).map(([name, value]) => `--qvr-${name}:${value}`)
  style.textContent = `:root{${rules.join(';')}}`
  document.head.prepend(style)
}
