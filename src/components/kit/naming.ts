import { inject, provide, type InjectionKey } from 'vue'

const key: InjectionKey<() => string | undefined> = Symbol()

/** Rows and sheets pass their title on to the widgets inside, as a label for screen readers. */
export const nameContent = (name: () => string | undefined) => provide(key, name)
export const useGivenName = () => inject(key, () => undefined)
