declare module 'virtual:icons' {
  /** The shapes of the client's icons by name, in a square of 24, made by scripts/icons.ts. */
  const drawings: Record<string, string>
  export default drawings
}
