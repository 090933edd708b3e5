import { onMounted, watchEffect, type Ref } from 'vue'
import { Chart, type ChartConfiguration } from 'chart.js'
import { tokens } from '@/styles/tokens'

/** Draws a chart, and draws it again when data that `describe` reads has changed. */
export const useChart = <Type extends 'bar' | 'line'>(
  canvas: Readonly<Ref<HTMLCanvasElement | null>>,
  describe: () => ChartConfiguration<Type, number[], string>,
) =>
  onMounted(() => {
    // The page's font size, which follows the text size set in the browser
    const rem = Number.parseFloat(getComputedStyle(document.documentElement).fontSize)
    Object.assign(Chart.defaults.font, { family: tokens.font, size: 0.6 * rem })
    watchEffect((onCleanup) => {
      const chart = new Chart(canvas.value!, describe())
      onCleanup(() => chart.destroy())
    })
  })
