import { defineStore } from 'pinia'
import { Statistic, type PageCase } from '@/utils/statistic'

/** The latest view of each page in the usage statistics. Events of components on the page are reported with it. */
export const useStatisticStore = defineStore('statistic', () => {
  const pageCaseMap: Record<string, PageCase> = {}

  const getPageCase = (page: string): PageCase | undefined => pageCaseMap[page]

  function setPageCase(page: string, pageCase?: PageCase) {
    if (page && pageCase) pageCaseMap[page] = pageCase
  }

  function viewPage(page: string) {
    setPageCase(page, Statistic.PV(page))
  }

  return { getPageCase, setPageCase, viewPage }
})
