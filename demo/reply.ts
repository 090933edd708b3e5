/** Endpoints throw this to refuse a call: the client shows the message. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly errno: number,
    readonly data?: unknown,
  ) {
    super(message)
  }
}

/** `throw refuse('门店不存在')` */
export const refuse = (message: string, errno = 0, data?: unknown) => new Refusal(message, errno, data)

/** `const shop = found(shops.find(...), '门店不存在')` */
export function found<T>(value: T, message = '记录不存在') {
  if (value === undefined || value === null) throw refuse(message)
  return value as NonNullable<T>
}

/** Replaces an empty value by what the service sends for it: null, or the `none` that is given. */
export function orNone<T>(value: T, none: unknown = null) {
  const isEmpty =
    typeof value === 'object' ? !Object.keys(value ?? {}).length : value === undefined || value === ''
  return (isEmpty ? none : value) as T
}

/** A reply with a message of its own, or with more beside `data`. */
export class Envelope {
  constructor(readonly body: { message?: string; data?: unknown; [field: string]: unknown }) {}
}
export const envelope = (body: Envelope['body']) => new Envelope(body)

/** The page of a list that a call's `page` (from 1) asks for. */
export function pageOf<T>(
  list: T[],
  fields: { page?: string | number; page_size?: string | number; count?: string },
  size = 10,
) {
  const count = Number(fields.page_size || fields.count) || size
  const from = (Math.max(Number(fields.page) || 1, 1) - 1) * count
  return { data: list.slice(from, from + count), total: list.length, isLast: from + count >= list.length }
}
