import { applyBp, BP_SCALE, roundHalfAway } from './gst.ts';

// Material is counted in thousandths of its unit ("milli"): 1.25 sq ft is 1250. Its rate is paise per whole unit.

export const MATERIAL_KINDS = [
  'SOLE',
  'UPPER',
  'INSOLE',
  'LINING',
  'ADHESIVE',
  'THREAD',
  'EYELET',
  'BOX',
  'LACE',
  'OTHER',
] as const;

export const MATERIAL_UNITS = ['PAIR', 'PIECE', 'SQFT', 'METRE', 'KG', 'LITRE', 'DOZEN'] as const;
export type MaterialUnit = (typeof MATERIAL_UNITS)[number];

export const MATERIAL_ADJUST_REASONS = ['COUNT', 'DAMAGE', 'WASTE', 'LOST', 'OTHER'] as const;
export type MaterialAdjustReason = (typeof MATERIAL_ADJUST_REASONS)[number];

/** CONSUME goes to the shop's own floor, ISSUE to a job worker. */
export type MaterialMoveType = 'PURCHASE' | 'OPENING' | 'ADJUST' | 'CONSUME' | 'ISSUE' | 'RETURN' | 'PURCHASE_CANCEL';

export const PRODUCTION_ORDER_STATUSES = ['PLANNED', 'IN_PROGRESS', 'DONE', 'CANCELLED'] as const;
export type ProductionOrderStatus = (typeof PRODUCTION_ORDER_STATUSES)[number];
export const OPEN_ORDER_STATUSES: readonly ProductionOrderStatus[] = ['PLANNED', 'IN_PROGRESS'];

export const JOB_WORK_STATUSES = ['OPEN', 'PARTLY_RECEIVED', 'CLOSED', 'CANCELLED'] as const;
export type JobWorkStatus = (typeof JOB_WORK_STATUSES)[number];
export const OPEN_JOB_STATUSES: readonly JobWorkStatus[] = ['OPEN', 'PARTLY_RECEIVED'];

export const WORKER_KINDS = ['KARIGAR', 'JOBWORKER'] as const;
export type WorkerKind = (typeof WORKER_KINDS)[number];

export type KarigarLedgerType =
  | 'WAGES'
  | 'WAGES_CANCEL'
  | 'JOB_CHARGES'
  | 'ADVANCE'
  | 'PAYMENT'
  | 'ADVANCE_CANCEL'
  | 'PAYMENT_CANCEL'
  | 'JOB_LOSS'
  | 'OPENING';

export const FINISH_OUTCOMES = ['good', 'seconds', 'rejected'] as const;
export type FinishOutcome = (typeof FINISH_OUTCOMES)[number];

export const isOpenOrder = ({ status }: { status: ProductionOrderStatus }) => OPEN_ORDER_STATUSES.includes(status);
export const isOpenJob = ({ status }: { status: JobWorkStatus }) => OPEN_JOB_STATUSES.includes(status);

export function isLateOrder(
  order: { status: ProductionOrderStatus; plannedEnd?: string | null },
  today: string,
): boolean {
  return isOpenOrder(order) && order.plannedEnd != null && order.plannedEnd < today;
}

export interface PairCell {
  colour: string;
  size: string;
  qty: number;
}

type Cell = Omit<PairCell, 'qty'>;

export const findCell = <T extends Cell>(cells: readonly T[], { colour, size }: Cell): T | undefined =>
  cells.find((cell) => cell.colour === colour && cell.size === size);

/** The cells of an order's colour rows that hold pairs. */
export function orderCells(grid: readonly { colour: string; sizes: Record<string, number> }[]): PairCell[] {
  return grid
    .flatMap(({ colour, sizes }) => Object.entries(sizes).map(([size, qty]) => ({ colour, size, qty })))
    .filter(({ qty }) => qty > 0);
}

export interface MaterialQty {
  materialId: string;
  qtyMilli: number;
}

/** A size group: the pairs of these sizes and colours take another quantity, another material or both. */
interface BomOverride extends Partial<MaterialQty> {
  sizes?: string[] | null;
  colours?: string[] | null;
}

export interface BomLine extends MaterialQty {
  wastageBp?: number;
  overrides?: BomOverride[];
}

/** What one pair needs for one line. The first size group that fits counts, and wastage is rounded up. */
export function resolveBomLine(line: BomLine, colour: string, size: string): MaterialQty {
  const group = line.overrides?.find(
    ({ sizes, colours }) =>
      Boolean(sizes?.length || colours?.length) &&
      (!sizes?.length || sizes.includes(size)) &&
      (!colours?.length || colours.includes(colour)),
  );
  const base = group?.qtyMilli ?? line.qtyMilli;
  return {
    materialId: group?.materialId ?? line.materialId,
    qtyMilli: Math.ceil((base * (BP_SCALE + (line.wastageBp ?? 0))) / BP_SCALE),
  };
}

/** The need of all the pairs by material id, in the order in which the materials are first met. */
export function sumMaterialNeed(lines: readonly BomLine[], cells: readonly PairCell[]): Map<string, number> {
  const need = new Map<string, number>();
  for (const { colour, size, qty } of cells) {
    for (const line of lines) {
      const { materialId, qtyMilli } = resolveBomLine(line, colour, size);
      need.set(materialId, (need.get(materialId) ?? 0) + qtyMilli * qty);
    }
  }
  return need;
}

export const materialValue = (qtyMilli: number, rate: number) => roundHalfAway((qtyMilli * rate) / 1000);

type PurchaseLine = Record<'qtyMilli' | 'rate' | 'gstRateBp', number | null>;

export const purchaseLineValue = ({ qtyMilli, rate }: PurchaseLine) => materialValue(qtyMilli ?? 0, rate ?? 0);

/** Rounded for each line, as suppliers' bills do, never on the sum. */
export const purchaseLineGst = (line: PurchaseLine) => applyBp(purchaseLineValue(line), line.gstRateBp ?? 0);

export const coloursOf = (cells: readonly { colour: string }[]) => [...new Set(cells.map((cell) => cell.colour))];

export function jobWorkSizes({ pairs }: { pairs: readonly { size: string }[] }): string[] {
  const byNumber = (a: string, b: string) => (Number(a) || 0) - (Number(b) || 0) || a.localeCompare(b);
  return [...new Set(pairs.map((cell) => cell.size))].toSorted(byNumber);
}
