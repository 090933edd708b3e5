/** Converts fen to yuan: 550 fen are 5.5. */
export const toYuan = (fen: number | string = 0) => Number(fen) / 100
/** Converts yuan to fen, with fractions of a fen: 1.234 is 123.4. Without rounding errors: 1.15 is exactly 115. */
export const exactFen = (yuan: number | string) => Number((Number(yuan) * 100).toPrecision(12))
/**
 * Converts yuan to whole fen. Half a fen is rounded up, also in a calculated price: 33.15 and ten percent are
 * 36.47.
 */
export const toFen = (yuan: number | string = 0) => Math.round(exactFen(yuan))
