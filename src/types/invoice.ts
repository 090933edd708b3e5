type Id = number | string

/** An application for an invoice, or the invoice. What a form is given it sends back whole. */
export interface InvoiceRecord {
  id?: Id
  ctime?: string
  /** See `INVOICE_STATUS_...`. */
  status?: Id
  status_tag?: string
  service_name?: string
  /** See `INVOICE_TYPE_...`. */
  type?: Id
  /** Yuan. */
  amount?: Id
  /** First and last day of what it covers. */
  start_date?: string
  end_date?: string
  /** See `INVOICE_TITLE_TYPE_...`. */
  title_type?: Id
  title?: string
  company_tax_no?: string
  bank?: string
  bank_no?: string
  company_address?: string
  company_tel?: string
  email?: string
  receiver_name?: string
  phone?: string
  receiver_address?: string
  /** 1: can't be voided. */
  is_repeal?: Id
  option?: InvoiceOption[] | ''
  fail_msg?: string
  reason?: string
  reason_code?: string
  /** Yuan that can still be invoiced. */
  able_total_amount?: Id
  /** Void requests per month, and those left. */
  repeal_total_num?: Id
  repeal_leave_num?: Id
  module?: string
  [field: string]: unknown
}

/** What the service lets the merchant do with an invoice now. */
export interface InvoiceOption {
  flag: string
  flag_text: string
}

export interface InvoiceChoice {
  title: string
  value: Id
}

export interface InvoiceKind extends InvoiceChoice {
  /** Header types that it allows. */
  allow_title_types?: Id[]
  /** Yuan of one invoice at most. */
  max_value?: Id
  /** How many the service can still issue. */
  stock?: Id
}

export interface InvoiceConfig {
  types?: InvoiceKind[]
  title_types?: InvoiceChoice[]
  /** By code; 99 is typed by the merchant. */
  reason?: Record<string, string> | string[]
}
