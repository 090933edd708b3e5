/*
 * Derives a claim's colour and two yes-or-no facts from its status. The status goes through
 * `Number` first, so one that comes as text still matches the numeric constants.
 */
import * as states from '@/lib/const/claim'
import type { ClaimRecord } from '@/types/claim'

const colours = new Map([
  [states.STATUS_SUPPLEMENT, 'var(--qvr-orange-2)'],
  [states.STATUS_AUDITING, 'var(--qvr-success)'],
  [states.STATUS_WAIT_AUDITING, 'var(--qvr-primary)'],
])
export const colourOf = ({ status }: ClaimRecord) => colours.get(Number(status)) ?? 'var(--qvr-text-3)'

export const isRefused = ({ status }: ClaimRecord) => Number(status) === states.STATUS_AUDIT_FAIL
/** The courier company has paid, or has nothing to pay. */
export const isSettled = ({ status }: ClaimRecord) =>
  [states.STATUS_AUDIT_LOSS, states.STATUS_FINISH].includes(Number(status))
