export const WHOLESALE_ORDER_STATUSES = ['OPEN', 'PARTLY_DISPATCHED', 'DISPATCHED', 'CANCELLED'] as const;
export type OrderStatus = (typeof WHOLESALE_ORDER_STATUSES)[number];
export const OPEN_ORDER_STATUSES: readonly OrderStatus[] = ['OPEN', 'PARTLY_DISPATCHED'];

export const CHALLAN_STATUSES = ['OPEN', 'PARTLY_CLOSED', 'CLOSED', 'CANCELLED'] as const;
export type ChallanStatus = (typeof CHALLAN_STATUSES)[number];
export const OPEN_CHALLAN_STATUSES: readonly ChallanStatus[] = ['OPEN', 'PARTLY_CLOSED'];

export const CHALLAN_KINDS = ['DELIVERY', 'APPROVAL'] as const;
export type ChallanKind = (typeof CHALLAN_KINDS)[number];

/** PDC is a post-dated cheque: it waits in the register and is no receipt yet. */
export const CHEQUE_STATUSES = ['PDC', 'RECEIVED', 'DEPOSITED', 'CLEARED', 'BOUNCED', 'CANCELLED'] as const;
export type ChequeStatus = (typeof CHEQUE_STATUSES)[number];

export type ChequeStep = 'deposit' | 'clear' | 'bounce' | 'cancel';

export const CHEQUE_STEPS: Record<ChequeStep, { from: readonly ChequeStatus[]; to: ChequeStatus }> = {
  deposit: { from: ['PDC', 'RECEIVED'], to: 'DEPOSITED' },
  clear: { from: ['RECEIVED', 'DEPOSITED'], to: 'CLEARED' },
  bounce: { from: ['RECEIVED', 'DEPOSITED', 'CLEARED'], to: 'BOUNCED' },
  cancel: { from: ['PDC'], to: 'CANCELLED' },
};

export const CARTON_STATUSES = ['IN_STOCK', 'SOLD', 'BROKEN'] as const;
export type CartonStatus = (typeof CARTON_STATUSES)[number];

export const LOT_STATUSES = ['OPEN', 'SOLD', 'CANCELLED'] as const;
export type LotStatus = (typeof LOT_STATUSES)[number];

export const FREIGHT_TERMS = ['TO_PAY', 'PAID'] as const;

export const PARTY_RATE_SCOPES = ['BRAND', 'CATEGORY', 'ARTICLE'] as const;
export type PartyRateScope = (typeof PARTY_RATE_SCOPES)[number];

/** Where a party's rate for an article comes from, the strongest first. */
export type RateSource = 'SPECIAL' | 'ARTICLE' | 'BRAND' | 'CATEGORY' | 'PARTY' | 'WSP' | 'MRP';

export const AGEING_BUCKETS = ['notDue', 'd0_30', 'd31_60', 'd61_90', 'd90plus'] as const;
export type AgeingBucket = (typeof AGEING_BUCKETS)[number];

/** The opening balance stands among a party's bills under this id and number. */
export const OPENING_BILL = 'OPENING';

export const REPORT_PACKS = ['SET', 'CARTON', 'LOOSE', 'LOT'] as const;
export type Pack = (typeof REPORT_PACKS)[number];

/** Shares money among bills in their order, each taking no more than its room. */
export function shareInOrder(amount: number, rooms: readonly number[]): number[] {
  let left = amount;
  return rooms.map((room) => {
    const share = Math.max(0, Math.min(left, room));
    left -= share;
    return share;
  });
}

type LineNote =
  | { pack: 'SET'; sets: number; ratio: string }
  | { pack: 'CARTON'; code: string }
  | { pack: 'LOT' }
  | { pack: null; text: string };

/** A document says how a line was packed in a short note, which screens and papers put into their own words. */
export function readLineNote(note: string): LineNote {
  const [, sets, ratio] = /^SET (\d+) x (.+)$/.exec(note) ?? [];
  if (ratio) return { pack: 'SET', sets: Number(sets), ratio };
  if (note.startsWith('CTN ')) return { pack: 'CARTON', code: note.slice(4) };
  return note === 'LOT' ? { pack: 'LOT' } : { pack: null, text: note };
}
