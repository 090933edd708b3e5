declare module 'virtual:icons' {
  /** The client's icons as SVG symbols, made by scripts/icons.ts. */
  const symbols: string
  export default symbols
}
