/*
 * Names the codes for stock movements, day book entries, and customer and supplier ledger entries.
 * Stock buckets and customer accounts are arrays from which their types follow, so a code added to
 * the array widens the type. The long unions exist for the compiler alone and leave no list at run
 * time. The supplier type follows a list kept elsewhere, imported as a type so that nothing is
 * loaded for it.
 */
import type { SUPPLIER_LEDGER_TYPES } from './suppliers.ts';

export const STOCK_BUCKETS = ['GOOD', 'DAMAGED', 'SECONDS'] as const;
export type StockBucket = (typeof STOCK_BUCKETS)[number];

/**
 * 'OPENING' also stands in `DayBookCategory` and `CustomerLedgerType`, so a code alone does not
 * tell its journal.
 */
export type StockMoveType =
  | 'OPENING'
  | 'PURCHASE'
  | 'PURCHASE_RETURN'
  | 'SALE'
  | 'SALE_CANCEL'
  | 'SALE_RETURN'
  | 'EXCHANGE_IN'
  | 'EXCHANGE_OUT'
  | 'TRANSFER_OUT'
  | 'TRANSFER_IN'
  | 'AUDIT'
  | 'DAMAGE'
  | 'SECONDS'
  | 'WRITE_OFF'
  | 'CLAIM_OUT'
  | 'CLAIM_IN'
  | 'PRODUCTION'
  | 'CHALLAN_OUT'
  | 'CHALLAN_RETURN'
  | 'SET_BREAK'
  | 'ADJUST'
  | 'OTHER';

export type DayBookCategory =
  | 'SALE'
  | 'RECEIPT'
  | 'ADVANCE'
  | 'ORDER_ADVANCE'
  | 'REPAIR'
  | 'VOUCHER'
  | 'PURCHASE_PAY'
  | 'EXPENSE'
  | 'REFUND'
  | 'WAGES'
  | 'JOB_WORK'
  | 'COMMISSION'
  | 'DEPOSIT'
  | 'WITHDRAW'
  | 'OPENING'
  | 'CASH_COUNT'
  | 'ADJUST';

export const CUSTOMER_ACCOUNTS = ['UDHAAR', 'ADVANCE', 'CREDIT_NOTE'] as const;
export type CustomerAccount = (typeof CUSTOMER_ACCOUNTS)[number];

/**
 * `satisfies` holds `KEPT_TYPES` to this union: renaming 'KEPT' here alone stops compilation.
 */
export type CustomerLedgerType =
  | 'OPENING'
  | 'SALE_CREDIT'
  | 'RECEIPT'
  | 'ADVANCE_IN'
  | 'ADVANCE_USED'
  | 'CN_ISSUED'
  | 'CN_USED'
  | 'REFUND'
  | 'ORDER_ADVANCE'
  | 'ORDER_ADVANCE_USED'
  | 'CANCEL_REVERSAL'
  | 'REPAIR_ADVANCE'
  | 'REPAIR_CREDIT'
  | 'RETURN_ADJUST'
  | 'CANCEL_UDHAAR_PAID'
  | 'VOUCHER_CANCEL'
  | 'KEPT'
  | 'SET_OFF'
  | 'BOUNCE_CHARGE';

/** Money above a customer's dues that becomes an advance. */
export const KEPT_TYPES: readonly string[] = ['KEPT', 'CANCEL_UDHAAR_PAID'] satisfies CustomerLedgerType[];

/** These only move money between a customer's own accounts. */
export const SET_OFF_TYPES: readonly string[] = [...KEPT_TYPES, 'SET_OFF'];

export type SupplierLedgerType = (typeof SUPPLIER_LEDGER_TYPES)[number];
