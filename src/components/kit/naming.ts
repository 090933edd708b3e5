import { inject, provide, type InjectionKey } from 'vue'

const key: InjectionKey<() => string | undefined> = Symbol()

/** Rows and sheets name the widgets in them, which have no words of their own. */
export const nameContent = (name: () => string | undefined) => provide(key, name)
export const useGivenName = () => inject(key, () => undefined)
