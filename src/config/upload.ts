/** The part of the client that uploads a picture. The upload server gets the number as `type`. */
export const UPLOAD_FLAG_DEFAULT = 0
export const UPLOAD_FLAG_GOODS = 1
export const UPLOAD_FLAG_ARTICLE = 2
export const UPLOAD_FLAG_LOGISTIC = 3
export const UPLOAD_FLAG_INSURE = 4
export const UPLOAD_FLAG_ORDER_MEDIA = 5
export const UPLOAD_FLAG_ORDER_PRINTER = 10

export interface CompressionRule {
  quality: number
  maxWidth: number
  maxHeight: number
}

const common: CompressionRule = { quality: 0.85, maxWidth: 1024, maxHeight: 1024 }

export const UPLOAD_RULES: Readonly<Record<number, CompressionRule>> = {
  [UPLOAD_FLAG_DEFAULT]: common,
  [UPLOAD_FLAG_GOODS]: common,
  [UPLOAD_FLAG_ARTICLE]: common,
  [UPLOAD_FLAG_ORDER_MEDIA]: common,
  // For the merchant's licences, which the staff of courier companies must be able to read. The values are those of
  // `common`, but stay as they are if `common` changes.
  [UPLOAD_FLAG_LOGISTIC]: { quality: 0.85, maxWidth: 1024, maxHeight: 1024 },
  [UPLOAD_FLAG_INSURE]: { quality: 0.7, maxWidth: 1800, maxHeight: 1800 },
  [UPLOAD_FLAG_ORDER_PRINTER]: { quality: 0.7, maxWidth: 700, maxHeight: 700 },
}
