export const APPROVAL_KINDS = [
  'DISCOUNT',
  'CANCEL_BILL',
  'DELETE',
  'RETURN',
  'BELOW_COST',
  'EXCHANGE_WINDOW',
  'STOCK_ADJUST',
  'PRICE_CHANGE',
  'CREDIT_LIMIT',
] as const;
export type ApprovalKind = (typeof APPROVAL_KINDS)[number];

export const APPROVAL_STATUSES = ['PENDING', 'APPROVED', 'REJECTED', 'USED', 'EXPIRED'] as const;
export type ApprovalStatus = (typeof APPROVAL_STATUSES)[number];

/** By an approver's PIN on the asking device, or from another one. */
export type ApprovalMeans = 'PIN' | 'PHONE';

export const APPROVAL_SUMMARY_LENGTH = 290;

export interface GrantedNeed {
  kind: string;
  /** In paise. */
  amount: number | null;
  pairs: number | null;
  /** Which article, document and customer it is about. */
  names: string[];
}

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;

/** All that one approval grants: what the refusal's details name by themselves, and the further needs under `also`. */
export function needsOf(kind: string, details: Record<string, unknown>): GrantedNeed[] {
  const { discount, pairs, articleNo, number, customer, also } = details;
  const amount = details.amount ?? discount;
  const need = {
    kind,
    amount: typeof amount === 'number' ? amount : null,
    pairs: typeof pairs === 'number' ? Math.abs(pairs) : null,
    names: [articleNo, number, customer].flatMap((name) =>
      typeof name === 'string' || typeof name === 'number' ? String(name) : [],
    ),
  };
  const others = Array.isArray(also) ? also.filter(isRecord) : [];
  return [need, ...others.flatMap((other) => needsOf(String(other.kind), { ...other, also: null }))];
}
