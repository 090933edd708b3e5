import type { Fields } from './HttpRequest'

/** A loaded record as a form can carry it: without what is absent, and without records inside it. */
export const formFields = (record: object) =>
  Object.fromEntries(
    Object.entries(record).filter(
      ([, value]) =>
        value !== undefined &&
        (typeof value !== 'object' ||
          (Array.isArray(value) && value.every((each) => typeof each !== 'object'))),
    ),
  ) as Fields
