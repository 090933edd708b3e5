/*
 * Checks how `askStatus` writes the service's answers into a list of printers.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { PrinterStatus } from '@/types/printer'
import { askStatus } from './askStatus'

test('a printer takes the state that the service finds, but for "online"', async () => {
  setActivePinia(createPinia())
  const found: Record<string, PrinterStatus> = { 1: 'offline', 2: 'online', 3: 'paper' }
  vi.spyOn($api, 'call').mockImplementation(async (_path, query) => {
    const { id } = query as { id: number }
    // The reply names the printer with a text while the list has numbers, so the two match only
    // once both are turned into texts.
    return { data: { id: String(id), status: found[id] } }
  })
  const printers: { id: number; printer_status?: PrinterStatus }[] = [
    { id: 1, printer_status: 'online' },
    { id: 2, printer_status: 'paper' },
    { id: 3, printer_status: 'online' },
  ]
  askStatus(printers)
  // `askStatus` returns nothing to wait for. Printer 2 keeps "paper", since its answer "online" is
  // ignored.
  await vi.waitFor(() =>
    expect(printers.map(({ printer_status }) => printer_status)).toEqual(['offline', 'paper', 'paper']),
  )
})
