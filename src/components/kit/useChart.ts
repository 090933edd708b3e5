import { onMounted, watchEffect, type Ref } from 'vue'
import { Chart, type ChartConfiguration } from 'chart.js'

/** Draws a chart, anew whenever what `describe` reads has changed. */
export const useChart = <Type extends 'bar' | 'line'>(
  canvas: Readonly<Ref<HTMLCanvasElement | null>>,
  describe: () => ChartConfiguration<Type, number[], string>,
) =>
  onMounted(() =>
    watchEffect((onCleanup) => {
      const chart = new Chart(canvas.value!, describe())
      onCleanup(() => chart.destroy())
    }),
  )
