import type { Fields } from './HttpRequest'

/** Prepares a loaded record for sending as a form: leaves out absent values and nested records. */
export const formFields = (record: object) =>
  Object.fromEntries(
    Object.entries(record).filter(
      ([, value]) =>
        value !== undefined &&
        (typeof value !== 'object' ||
          (Array.isArray(value) && value.every((each) => typeof each !== 'object'))),
    ),
  ) as Fields
