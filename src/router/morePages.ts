import type { Component } from 'vue'

/**
 * Keys look like `../pages/stock/index.vue`, exactly as `loadPage` builds them; values are
 * loaders.
 */
export const pages = import.meta.glob<Component>(['../pages/{goods,stock}/**/*.vue', '!../pages/**/parts/**'])
