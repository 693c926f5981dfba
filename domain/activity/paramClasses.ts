/**
 * Sorts the parameters of activity events by name, so that the formatter knows how to write each
 * value. Numbers are looked up among the money names and then the signed ones; strings among the
 * dates and then the verbatim names. What is left counts as a code, whose words are sought under
 * the catalogue prefixes listed for its name, with an event's own list taking precedence over the
 * general one. A name without any prefixes has its code shown unchanged. The lists are split at
 * white space, so they may wrap freely.
 */
const names = (list: string): ReadonlySet<string> => new Set(list.trim().split(/\s+/));

/** In paise. */
export const ACTIVITY_MONEY_PARAMS = names(`
  amount total udhaar refund advance credit oldMrp mrp mrpFrom mrpTo wspFrom wspTo systemCash countedCash difference
  sales rate costPerPair recovered stockValue payable advancePaid soldFor`);

/**
 * The name alone is not enough: the value must also begin like 2025-04-01. Any other text under
 * these names is passed on and comes out as it stands.
 */
export const ACTIVITY_DATE_PARAMS = names('date chequeDate fromDate toDate startDate endDate');

/**
 * A number above zero gets a plus in front, so a gain of 50 reads "+50"; zero gets no sign.
 */
export const ACTIVITY_SIGNED_PARAMS = names('points');

/** What people typed or the server numbered: never translated, however much it looks like a code. */
export const ACTIVITY_VERBATIM_PARAMS = names(`
  number invoiceNo exchangeInvoiceNo refNo repairNo creditNoteNo batchNo billNo chequeNo lrNo customer supplier
  karigar agent staff name item reason note summary barcode articleNo colour size location fromLocation toLocation
  fileName email phone code category className brand transporter bank month replacement variantId sizeUk`);

/**
 * The first prefix that has the code wins. If none has it, a code in capitals is spelt out, so
 * PART_PAID becomes "Part paid". An override replaces the general list for that parameter and does
 * not add to it.
 */
type PrefixesByParam = Partial<Record<string, readonly string[]>>;

/** Where the catalogue may name the code that a parameter carries, in the order to look. */
export const ACTIVITY_ENUM_SOURCES: PrefixesByParam = {
  kind: [
    'approvals.kinds',
    'common.deviceKinds',
    'stock.reason',
    'stock.bucketReason',
    'stockops.labels.kind',
    'offers.kind',
    'wholesale.challan',
    'production.workerKind',
    'stockops.audit.scope',
    'imports.layouts',
    'audit.values',
  ],
  status: ['reports.enum.status', 'audit.values'],
  from: ['reports.enum.status', 'audit.values'],
  to: ['reports.enum.status', 'audit.values'],
  bucket: ['reports.enum.bucket', 'audit.values'],
  defect: ['claims.defect', 'reports.enum.defectType'],
  resolution: ['claims.resolution'],
  disposal: ['claims.disposal'],
  mode: ['claims.accepted', 'messages.mode', 'common.payModes', 'audit.values'],
  lostReason: ['crm.lostReason', 'reports.enum.reason'],
  returnReason: ['exchange.reason', 'reports.enum.reason'],
  stage: ['production.stage'],
  gender: ['crm.schoolGender', 'footwear.gender', 'audit.values'],
  relation: ['crm.relation'],
  role: ['staff.roles'],
  unit: ['production.unit'],
  scope: ['incentives.scope'],
  pairType: ['repair.pairType'],
  template: ['messages.templates'],
  kinds: ['messages.rem.kinds'],
};

/** Events in which a parameter means something of its own: `from` is a payment mode in a cash transfer. */
export const ACTIVITY_ENUM_OVERRIDES: Partial<Record<string, PrefixesByParam>> = {
  'audit.CASH_TRANSFER': { from: ['common.payModes'], to: ['common.payModes'] },
  'audit.LOST_SALE_STATUS': { from: ['crm.lostStatus'], to: ['crm.lostStatus'] },
  'audit.REPAIR_STATUS': { from: ['repair.status'], to: ['repair.status'] },
  'audit.SPECIAL_ORDER_STATUS': { from: ['crm.orderStatus'], to: ['crm.orderStatus'] },
  'audit.SPECIAL_ORDER_REOPEN': { to: ['crm.orderStatus'] },
  'audit.STOCK_REBUCKET': { from: ['reports.enum.bucket'], to: ['reports.enum.bucket'], kind: ['stock.bucketReason'] },
  'audit.STOCK_ADJUST': { kind: ['stock.reason'] },
  'audit.STOCK_OPENING': { kind: ['stock.reason'] },
  'audit.SUPPLIER_CREATE': { kind: ['production.workerKind', 'audit.values'] },
  'audit.SUPPLIER_EDIT': { kind: ['production.workerKind', 'audit.values'] },
  'audit.BROADCAST_SEND': { mode: ['messages.mode'] },
  'audit.IMPORT_UNDO': { kind: ['imports.layouts'] },
  'audit.STOCK_AUDIT_START': { kind: ['stockops.audit.scope'] },
  'audit.CHALLAN_CREATE': { kind: ['wholesale.challan'] },
  'audit.LABELS_PRINTED': { kind: ['stockops.labels.kind'] },
  'stockMove.STOCK_ADJUST': { kind: ['stock.reason'] },
  'stockMove.STOCK_REBUCKET': { kind: ['stock.bucketReason'] },
};

/** The tab of the masters page whose label names each kind of master. */
export const ACTIVITY_ENTITY_TABS = new Map([
  ['brand', 'brands'],
  ['category', 'categories'],
  ['sizeScale', 'scales'],
  ['setRatio', 'ratios'],
  ['colour', 'colours'],
  ['location', 'locations'],
]);
