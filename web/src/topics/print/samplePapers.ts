/*
 * Holds sample records that refer to one another: the receipt and the claim take their bill number
 * from BILL, and the claim list contains CLAIM. Printing BILL also needs OPTIONS, which carries
 * the shop's details and the paper. Sums are written out and not computed, so a changed amount has
 * to be carried by hand into the totals that depend on it.
 */
import type { BillPrintDocument, BillPrintOptions } from '@mirvo/domain/api/billPrint.ts';
import type { RepairTicket } from '@mirvo/domain/api/repairTicket.ts';
import type { ClaimSlip, SupplierClaimList } from './slip/claimSlips.ts';
import type { MoneyReceiptDocument } from './slip/moneyReceipt.ts';

// One well-filled record of each paper, for the tests of the layouts.

export const OPTIONS: BillPrintOptions = {
  paper: 'A4',
  lang: 'en',
  logoUrl: null,
  upiId: 'meerafootwear@okaxis',
  terms: 'Keep this bill for warranty.\nNo cash refunds.',
  exchangePolicy: 'Unworn pairs are exchanged within 7 days.',
  composition: false,
  shop: {
    name: 'Meera Footwear',
    legalName: 'Meera Traders',
    gstin: '27ABCDE1234F1Z5',
    address: '14 Laxmi Road, Pune',
    city: 'Pune',
    state: 'Maharashtra',
    pincode: '411030',
    phone: '9822012345',
    email: 'meera@example.com',
  },
};

/**
 * The figures agree with one another. Prices include tax, so 359910 for the shoes is 305008
 * taxable plus 54902 tax. Both lines give 333388 taxable and 56322 tax, 389710 together, and the
 * round-off of -10 leaves 389700. The two payments add up to that, and 200000 in cash against
 * 189700 due returns 10300.
 */
export const BILL: BillPrintDocument = {
  kind: 'INVOICE',
  number: 'MF/C1/26-27/0007',
  date: '2026-04-07',
  copy: 'ORIGINAL',
  taxMode: 'GST',
  interState: false,
  priceInclusive: true,
  customer: { name: 'Ananthapadmanabhan Venkataraghavan', phone: '9876543210', address: '5 MG Road', city: 'Pune' },
  lines: [
    {
      articleNo: 'RX-204',
      name: 'Leather Derby',
      colour: 'Tan',
      size: '9',
      hsn: '6403',
      qty: 1,
      mrp: 399900,
      discount: 39990,
      taxable: 305008,
      gstRateBp: 1800,
      total: 359910,
      offerName: 'Festive 10%',
      warrantyTill: '2026-07-06',
    },
    {
      articleNo: 'SK-11',
      name: 'Cotton Socks',
      colour: 'Black',
      size: 'FREE',
      qty: 2,
      mrp: 14900,
      discount: 0,
      taxable: 28380,
      gstRateBp: 500,
      total: 29800,
      seconds: true,
    },
  ],
  pairs: 3,
  gross: 429700,
  discount: 39990,
  taxable: 333388,
  cgst: 28161,
  sgst: 28161,
  igst: 0,
  charges: 0,
  roundOff: -10,
  total: 389700,
  slabs: [
    { rateBp: 500, taxable: 28380, cgst: 710, sgst: 710, igst: 0, gst: 1420 },
    { rateBp: 1800, taxable: 305008, cgst: 27451, sgst: 27451, igst: 0, gst: 54902 },
  ],
  offers: [{ name: 'Festive 10%', amount: 39990 }],
  couponCode: 'DIWALI',
  payments: [
    { mode: 'UPI', amount: 200000, txnRef: '412345678901' },
    { mode: 'CASH', amount: 189700 },
  ],
  cashReceived: 200000,
  changeReturned: 10300,
  salesmanName: 'Imran',
  cashierName: 'Kavita',
  notes: 'Gift wrapped',
};

/**
 * The date is a time in UTC on purpose of the case it covers: 20:00 on 31 March is already 01:30
 * on 1 April in India, so the printed day depends on the time zone. The payments, 120000 and 5050,
 * make up the total.
 */
export const RECEIPT: MoneyReceiptDocument = {
  kind: 'RECEIPT',
  number: 'MF/RC/26-27/0031',
  date: '2026-03-31T20:00:00Z',
  partyName: 'Ravi Kumar',
  partyPhone: '9876543210',
  against: BILL.number,
  payments: [
    { mode: 'UPI', amount: 120000, txnRef: '412345678901' },
    { mode: 'CASH', amount: 5050 },
  ],
  total: 125050,
  balances: { UDHAAR: 0, ADVANCE: 0, CREDIT_NOTE: 0 },
  note: 'Second instalment',
  staffName: 'Kavita',
};

/**
 * The services add up to 35000, and the advance of 10000 leaves a balance of 25000. The estimate
 * differs from the total, so a layout that mixed up the two would show it.
 */
export const TICKET: RepairTicket = {
  number: 'MF/RJ/26-27/0012',
  barcode: 'MF/RJ/26-27/0012',
  date: '2026-04-07',
  promisedDate: '2026-04-10',
  customer: { name: 'Ravi Kumar', phone: '9876543210' },
  pair: { pairType: 'SPORTS', brand: 'Stride', colour: 'Navy', size: '8', conditionNotes: 'Left toe scuffed' },
  assignedName: 'Salim',
  services: [
    { code: 'POLISH', name: 'Polish', charge: 5000 },
    { code: 'HEEL', name: 'Heel change, rubber', charge: 30000 },
  ],
  underWarranty: false,
  estimateTotal: 30000,
  total: 35000,
  advance: 10000,
  balance: 25000,
  taxMode: 'INCLUSIVE',
  gstRateBp: 1800,
  sac: '998721',
};

/**
 * Describes the first line of BILL, with the same article, colour, size and warranty date. The
 * claim is dated before that warranty ends.
 */
export const CLAIM: ClaimSlip = {
  number: 'MF/CL/26-27/0004',
  date: '2026-05-02',
  customerName: 'Ravi Kumar',
  customerPhone: '9876543210',
  invoiceNo: BILL.number,
  billDate: BILL.date,
  articleNo: 'RX-204',
  articleName: 'Leather Derby',
  colour: 'Tan',
  size: '9',
  defectType: 'SOLE_DETACH',
  description: 'At the left toe, after three weeks',
  warrantyUntil: '2026-07-06',
  staffName: 'Kavita',
};

/**
 * The batch's pairs and value repeat what its one claim says, 1 pair at a cost of 210000. Adding a
 * claim means raising both.
 */
export const CLAIM_LIST: SupplierClaimList = {
  batch: { number: 'MF/CB/26-27/0001', date: '2026-05-09', courier: 'Road', lrNo: '88412', pairs: 1, value: 210000 },
  supplier: { name: 'Agra Shoe Works', phone: '9719012345', gstin: '09AAACA1234B1Z2', address: 'Hing Ki Mandi, Agra' },
  claims: [{ ...CLAIM, cost: 210000 }],
};
