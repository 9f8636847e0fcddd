/*
 * Names the texts for payment accounts: currency, method, invoice and balance status, prepaid or
 * postpaid, and roles.
 */
import type { ValueOf } from './value-of';

export const Currency = {
  Usd: 'USD',
  Eur: 'EUR',
  Cad: 'CAD',
} as const;
export type Currency = ValueOf<typeof Currency>;

export const PreferredPaymentMethod = {
  CreditCard: 'CREDIT_CARD',
  BankTransfer: 'BANK_TRANSFER',
} as const;
export type PreferredPaymentMethod = ValueOf<typeof PreferredPaymentMethod>;

export const InvoiceStatus = {
  Open: 'OPEN',
  Overdue: 'OVERDUE',
} as const;
export type InvoiceStatus = ValueOf<typeof InvoiceStatus>;

/**
 * A balance has one of three texts, so a comparison with Positive alone misses
 * LastsLessThan2Months.
 */
export const BalanceStatus = {
  Positive: 'POSITIVE',
  Negative: 'NEGATIVE',
  LastsLessThan2Months: 'LASTS_LESS_THAN_2_MONTHS',
} as const;
export type BalanceStatus = ValueOf<typeof BalanceStatus>;

export const PrePostStatus = {
  Pre: 'PRE',
  Post: 'POST',
} as const;
export type PrePostStatus = ValueOf<typeof PrePostStatus>;

/**
 * 'OWNER' is also a ShareRole, so the compiler accepts that one value in either place.
 */
export const PaymentAccountRole = {
  Owner: 'OWNER',
  Viewer: 'VIEWER',
  Financial: 'FINANCIAL',
} as const;
export type PaymentAccountRole = ValueOf<typeof PaymentAccountRole>;
