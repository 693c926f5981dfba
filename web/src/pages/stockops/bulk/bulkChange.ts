/*
 * Holds the inputs of the bulk change form and turns them into the change that is sent. The form
 * keeps flat, easily bound fields for all kinds together, and bulkChangeOf reduces them to the
 * single property that was chosen.
 */
import type { BulkEditRequest, PriceChange } from '@mirvo/domain/api/stockops.ts';
import type { ArticleStatus } from '@mirvo/domain/footwear.ts';
import { blankToNull } from '#ui/typedText.ts';

/**
 * The order here is that of the select, and ChangeInputs takes its kinds from this list.
 */
export const BULK_CHANGE_KINDS = ['price', 'season', 'rack', 'status', 'supplier', 'lowStock'] as const;

/** The inputs of every kind of change; only those of the chosen kind count. */
export interface ChangeInputs extends Pick<PriceChange, 'field' | 'mode' | 'ending'> {
  kind: (typeof BULK_CHANGE_KINDS)[number];
  /**
   * Carries the sign, so percentBp and amount are entered without one.
   */
  direction: 'raise' | 'lower';
  percentBp: number | null;
  amount: number | null;
  keepOldSticker: boolean;
  /** The new season or rack. */
  text: string;
  status: ArticleStatus;
  supplierId: string;
  lowStockQty: number | null;
}

/**
 * With both sizes still null the price change comes to 0, which keeps the preview button disabled
 * until one is typed.
 */
export const FIRST_CHANGE: ChangeInputs = {
  kind: 'price',
  field: 'mrp',
  direction: 'raise',
  mode: 'PERCENT',
  percentBp: null,
  amount: null,
  ending: 'NINE',
  keepOldSticker: true,
  text: '',
  status: 'ACTIVE',
  supplierId: '',
  lowStockQty: null,
};

export function bulkChangeOf(inputs: ChangeInputs): BulkEditRequest['change'] {
  const { field, mode, ending, status, supplierId, lowStockQty } = inputs;
  const lower = inputs.direction === 'lower';
  // Only the input of the chosen mode counts. A percentBp of 500 with 'lower' gives -500; nothing
  // typed gives 0.
  const size = (mode === 'PERCENT' ? inputs.percentBp : inputs.amount) ?? 0;
  const text = blankToNull(inputs.text);
  // A request is made for each kind and one is picked by key. For a WSP change the spread adds no
  // keepOldSticker at all; for a lowered MRP it is true whatever the box says. An empty supplierId
  // becomes null, and so does a blank season or rack.
  return {
    price: {
      price: {
        field,
        mode,
        ending,
        value: lower ? -size : size,
        // Where the question isn't put, the pairs still bear what they did.
        ...(field === 'mrp' && { keepOldSticker: lower || inputs.keepOldSticker }),
      },
    },
    season: { season: text },
    rack: { rack: text },
    status: { status },
    supplier: { supplierId: supplierId || null },
    lowStock: { lowStockQty },
  }[inputs.kind];
}
