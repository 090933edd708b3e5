type Id = number | string

/** An invoice, or the application for one. A form sends back all fields that it was given. */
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
  /** First and last day of the spending that the invoice covers. */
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
  /** 1: the invoice can't be voided. */
  is_repeal?: Id
  option?: InvoiceOption[] | ''
  fail_msg?: string
  reason?: string
  reason_code?: string
  /** Yuan that can still be invoiced. */
  able_total_amount?: Id
  /** Void requests allowed per month, and how many are left. */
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
  /** To whom this kind of invoice can be made out (抬头类型): values of `title_types`. */
  allow_title_types?: Id[]
  /** The highest amount of one invoice, in yuan. */
  max_value?: Id
  /** How many invoices of this kind the service can still issue. */
  stock?: Id
}

export interface InvoiceConfig {
  types?: InvoiceKind[]
  title_types?: InvoiceChoice[]
  /** Reasons for voiding or resending an invoice, by code. With the code 99 the merchant types the reason. */
  reason?: Record<string, string> | string[]
}
