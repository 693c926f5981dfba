import type { Bom, StageRate } from '@mirvo/domain/api/production/boms.ts';
import type { JobReceiptRow, JobWork } from '@mirvo/domain/api/production/jobWork.ts';
import type { KarigarPayment, WorkEntry } from '@mirvo/domain/api/production/karigars.ts';
import type { MaterialMove, MaterialPurchaseRow, RawMaterial } from '@mirvo/domain/api/production/materials.ts';
import type { ProductionOrder } from '@mirvo/domain/api/production/orders.ts';
import type { PairCell } from '@mirvo/domain/production.ts';
import { collection } from '#core/collection.ts';
import type { TaxedPaper } from '#gst/returnsDue.ts';

export type StoredMaterial = Required<Omit<RawMaterial, 'low'>>;

export interface StoredMove extends Required<MaterialMove> {
  materialId: string;
  /** The purchase, order or challan. */
  refId: string | null;
  /** The order that bears the cost, directly or through one of its challans. */
  orderId: string | null;
}

/** Stock and value change only through `store.ts`. */
export const materials = collection<StoredMaterial>('materials', { what: 'material' });
export const materialMoves = collection<StoredMove>('materialMoves', {
  indexes: ['materialId', 'refId', 'orderId', 'date'],
});

export interface StoredMaterialPurchase extends MaterialPurchaseRow, TaxedPaper {
  supplierId: string;
  billDate: string | null;
  lines: (MaterialPurchaseRow['lines'][number] & {
    materialId: string;
    hsn: string | null;
    gstRateBp: number;
    taxable: number;
    gst: number;
  })[];
  otherCharges: number;
  /** The GST cannot be claimed back, so it is part of the material's cost. */
  gstInCost: boolean;
  note: string | null;
  cancelReason: string | null;
  /** The day on which its tax is given back, when it was cancelled too late to leave the return of its own month. */
  reversedOn?: string | null;
}

export const materialPurchases = collection<StoredMaterialPurchase>('materialPurchases', {
  what: 'purchase',
  indexes: ['date'],
});

/** Kept under the id of its article. */
export const boms = collection<Required<Bom> & { id: string }>('boms', { what: 'bom' });

export type CostParts = Record<'material' | 'labour' | 'overhead', number>;

export interface StoredOrder extends Required<ProductionOrder> {
  sizes: string[];
  locationId: string | null;
  cancelledOn?: string;
  /** The pairs entered so far, by stage code. */
  progress: Record<string, PairCell[]>;
  /** For the whole order: the estimate as of its day, and what it had cost when it was finished. */
  cost: {
    estimated: CostParts | null;
    actual: CostParts | null;
    /** What its pairs are worth in stock, where that isn't what they cost. */
    inStock?: number;
  };
}

export const productionOrders = collection<StoredOrder>('productionOrders', {
  what: 'productionOrder',
  indexes: ['status', 'date', 'finishedOn'],
});

/** Kept under the id of its worker. */
export const rateCards = collection<{ id: string; rates: StageRate[] }>('rateCards');

export interface StoredWork extends Required<WorkEntry> {
  karigarId: string;
  orderId: string | null;
  sizes: PairCell[];
}

export const workEntries = collection<StoredWork>('workEntries', {
  what: 'workEntry',
  indexes: ['date', 'karigarId', 'orderId'],
});

interface StoredPayment extends Pick<KarigarPayment, 'id' | 'kind'> {
  number: string;
  karigarId: string;
  amount: number;
  cancelled: boolean;
}

export const karigarPayments = collection<StoredPayment>('karigarPayments', { what: 'payment' });

/** Its materials follow from the material moves. */
export interface StoredJob extends Required<Omit<JobWork, 'materials' | 'pairs'>> {
  /** `spoilt` pairs were rejected or lost, and may be sent anew. */
  pairs: (JobWork['pairs'][number] & { spoilt?: number })[];
}

export const jobWorks = collection<StoredJob>('jobWorks', {
  what: 'challan',
  indexes: ['status', 'workerId', 'orderId'],
});

export interface StoredReceipt extends Required<JobReceiptRow>, Pick<JobWork, 'workerId' | 'process' | 'orderNo'> {
  jobId: string;
}

export const jobReceipts = collection<StoredReceipt>('jobReceipts', { indexes: ['jobId', 'date'] });
