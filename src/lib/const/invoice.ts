// Kinds of invoice
export const INVOICE_TYPE_ELECTRONIC_PLAIN = 0
export const INVOICE_TYPE_SPECIAL = 1
export const INVOICE_TYPE_PLAIN = 2
export const INVOICE_TYPE_ELECTRONIC_SPECIAL = 3

export const INVOICE_TYPE_ARR: Record<string, string | undefined> = {
  [INVOICE_TYPE_ELECTRONIC_PLAIN]: '增值税电子普通发票',
  [INVOICE_TYPE_SPECIAL]: '增值税专用发票',
  [INVOICE_TYPE_PLAIN]: '增值税普通发票',
  [INVOICE_TYPE_ELECTRONIC_SPECIAL]: '增值税电子专用发票',
}

// What an invoice is made out to: a person's name, or a company with its details
export const INVOICE_TITLE_TYPE_PLAIN = 0
export const INVOICE_TITLE_TYPE_ELECTRONIC_SPECIAL = 1

// States of an invoice
export const INVOICE_STATUS_APPLYING = 0
export const INVOICE_STATUS_INVOICED = 10
export const INVOICE_STATUS_FAIL = 30
export const INVOICE_STATUS_REVOKE = 70
export const INVOICE_STATUS_VOID_BEGIN = 90
export const INVOICE_STATUS_VOID_FAIL = 95
export const INVOICE_STATUS_NULLIFY = 99

/** Texts for states that the client sets itself after a tap. For other states the service sends the text. */
export const INVOICE_STATUS_ARR = {
  [INVOICE_STATUS_APPLYING]: '申请中',
  [INVOICE_STATUS_INVOICED]: '已开票',
  [INVOICE_STATUS_REVOKE]: '已撤销',
  [INVOICE_STATUS_NULLIFY]: '作废',
}
