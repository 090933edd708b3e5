/** The service counts in fen or in yuan; people read yuan in their shortest form: 550 fen are 5.5. */
export const toYuan = (fen: number | string = 0) => Number(fen) / 100
export const toFen = (yuan: number | string = 0) => Math.round(Number(yuan) * 100)
