/** Icons that the Tabler icon set lacks: 24 by 24, in the same style. */
export const drawings: Record<string, string> = {
  bars: '<path d="M6 20v-7M12 20V4M18 20V9"/>',
  speech: '<path d="M6 4h12a2 2 0 0 1 2 2v9a2 2 0 0 1-2 2H9l-5 4V6a2 2 0 0 1 2-2z"/>',
  'shield-yuan':
    '<path d="M12 3a12 12 0 0 0 8.5 3A12 12 0 0 1 12 21 12 12 0 0 1 3.5 6 12 12 0 0 0 12 3M9.5 8l2.5 3.5L14.5 8M12 11.5V16M9.5 13.5h5"/>',
  shelf: '<path d="M4 3v18M20 3v18M4 11h16M4 19h16M8 11V6h4v5M14 19v-4h3v4"/>',
  'corner-tick':
    '<path fill="currentColor" stroke="none" d="M24 0v24H0z"/><path stroke="#fff" d="M12.5 17l3 3L21 13.5"/>',
  picked:
    '<g transform="rotate(-14 12 12)"><circle cx="12" cy="12" r="11" stroke-width="1.2"/><text x="12" y="15" font-size="8" font-weight="700" text-anchor="middle" fill="currentColor" stroke="none">已拣</text></g>',
  quelvor:
    '<path fill="currentColor" stroke="none" fill-rule="evenodd" d="M7 1h10a6 6 0 0 1 6 6v10a6 6 0 0 1-6 6H7a6 6 0 0 1-6-6V7a6 6 0 0 1 6-6zM6.17 6.68C7.02 7.09 8.16 7.76 8.7 8.21L9.68 6.83C9.09 6.4 7.93 5.8 7.09 5.45ZM5.34 10.67C6.21 11.06 7.39 11.71 7.93 12.15L8.87 10.74C8.27 10.32 7.08 9.73 6.22 9.4ZM5.83 17.28L7.29 18.37C8.09 17 8.93 15.4 9.61 13.93L8.34 12.85C7.55 14.48 6.55 16.21 5.83 17.28ZM16.52 5.43C14.95 6.12 12.22 6.64 9.77 6.89C9.96 7.25 10.2 7.9 10.27 8.29C11.13 8.21 12.02 8.11 12.9 7.97V10.66H9.38V12.31H12.73C12.43 13.99 11.52 15.88 8.91 17.35C9.35 17.64 9.92 18.22 10.19 18.57C12.26 17.25 13.39 15.65 14 14.09C14.75 16.06 15.87 17.6 17.54 18.55C17.77 18.12 18.28 17.47 18.66 17.17C16.82 16.27 15.65 14.48 14.99 12.31H18.5V10.66H14.64L14.65 7.66C15.84 7.41 16.98 7.1 17.93 6.71Z"/>',
}
