import type { Component } from 'vue'

/** Every page but the order list, which comes with the first file. */
export const pages = import.meta.glob<Component>([
  '../pages/**/*.vue',
  '!../pages/**/parts/**',
  '!../pages/order/index.vue',
])
