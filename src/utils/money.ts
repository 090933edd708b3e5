/** The service counts in fen or in yuan; people read yuan in their shortest form: 550 fen are 5.5. */
export const toYuan = (fen: number | string = 0) => Number(fen) / 100
/** With the parts of a fen that were typed: 1.234 is 123.4, and 1.15 is 115, which a plain product misses by a hair. */
export const exactFen = (yuan: number | string) => Number((Number(yuan) * 100).toPrecision(12))
/** Half a fen is a whole one, also of a calculated price: 33.15 and ten percent are 36.47. */
export const toFen = (yuan: number | string = 0) => Math.round(exactFen(yuan))
