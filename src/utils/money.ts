/** The service counts in fen or in yuan; people read yuan in their shortest form: 550 fen are 5.5. */
export const toYuan = (fen: number | string = 0) => Number(fen) / 100
/** Half a fen is a whole one, also where a calculated price misses it by a hair: 33.15 and ten percent are 36.47. */
export const toFen = (yuan: number | string = 0) => Math.round(Number((Number(yuan) * 100).toPrecision(12)))
