/*
 * Holds what the return form needs to work against a bill: the field that names it, the list to
 * choose it from, the grids for picking pairs and the step that turns picks into request lines.
 * Picks live in the form as one grid value, with a row per article and colour. The picker writes
 * that value and the line builder reads it through the same row key, so both must keep using it.
 */
import type { GoodsLine, Purchase, PurchaseGroup } from '@mirvo/domain/api/purchases.ts';
import { keepPositiveSizes, purchaseRowKey, type SizeQty, sumSizeQty } from '@mirvo/domain/purchasing.ts';
import TextField from '@mui/material/TextField';
import { useQuery } from '@tanstack/react-query';
import { errorMessage, useT } from '#platform/messages.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { SizeColourGrid } from '#topics/footwear/SizeColourGrid.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { purchaseListQuery } from '../bills/api.ts';
import { ArticleGroupsCard } from '../documents/ArticleGroups.tsx';
import { Caption } from '../documents/Caption.tsx';
import { billNoText } from '../purchasing.ts';

/**
 * The text is empty until the purchase has loaded, and the field is read-only because the bill
 * came with the address.
 */
export function FixedBill({ purchase }: { purchase: Purchase | undefined }) {
  const t = useT();
  const text = purchase ? joinParts(purchase.number, billNoText(purchase.billNo)) : '';
  return (
    <TextField label={t('purchases.returns.against')} value={text} slotProps={{ htmlInput: { readOnly: true } }} />
  );
}

interface SelectProps {
  supplierId: string | undefined;
  value: string;
  onChange: (purchaseId: string) => void;
}

/** Offers the supplier's bills of which pairs can still go back. */
export function BillSelect({ supplierId, ...field }: SelectProps) {
  const t = useT();
  // Nothing is fetched before a supplier is known, and at most 60 bills come back.
  const bills = useQuery({
    ...purchaseListQuery({ supplierId, status: 'ACTIVE', consignment: '0', limit: 60 }),
    enabled: Boolean(supplierId),
  });
  // A bill of 24 pairs with 23 returned is still offered; with all 24 returned it drops out.
  const options = (bills.data?.rows ?? [])
    .filter((bill) => bill.returnedPairs < bill.pairs)
    .map(({ id, number, date, billNo }) => ({
      value: id,
      label: joinParts(number, formatDate(date), billNoText(billNo)),
    }));
  return (
    <OptionSelect
      {...field}
      label={t('purchases.returns.against')}
      disabled={!supplierId}
      options={withEmpty(t('purchases.returns.noBill'), options)}
      error={bills.isError}
      helperText={bills.error && errorMessage(bills.error)}
    />
  );
}

/**
 * Article and colour together name a row, so one article in two colours gives two separate rows.
 */
const keyOf = (group: PurchaseGroup) => purchaseRowKey(group.articleId, group.colour);

/**
 * Free pairs can go back like paid ones. With 5 bought, 1 free and 2 returned, 4 are left; missing
 * sizes count as zero, and the result never falls below zero.
 */
function returnablePairs({ sizes, qty, free, returned }: PurchaseGroup): SizeQty {
  return Object.fromEntries(
    sizes.map((size) => [size, Math.max(0, (qty[size] ?? 0) + (free?.[size] ?? 0) - (returned?.[size] ?? 0))]),
  );
}

/**
 * Keeps the bill's order and drops groups without a positive size. Picks whose key matches no
 * group are ignored.
 */
export function pickedLines(groups: readonly PurchaseGroup[], picked: GridValue): GoodsLine[] {
  return groups
    .map((group) => ({
      articleId: group.articleId,
      colour: group.colour,
      sizes: keepPositiveSizes(picked[keyOf(group)] ?? {}),
    }))
    .filter((line) => sumSizeQty(line.sizes) > 0);
}

interface PickerProps {
  autoFocus?: boolean;
  groups: readonly PurchaseGroup[];
  value: GridValue;
  onChange: (picked: GridValue) => void;
}

/**
 * Every grid gets the whole grid value but shows only its own row, limited to what is left in each
 * size.
 */
export function BillPairsPicker({ autoFocus, groups, value, onChange }: PickerProps) {
  const t = useT();
  // Focus belongs to the first group with pairs left, since groups already sent back in full have
  // no grid to receive it. It is undefined when nothing is left.
  const first = groups.find((group) => sumSizeQty(returnablePairs(group)) > 0);
  return (
    <ArticleGroupsCard title={t('purchases.returns.pick')} groups={groups}>
      {(group, index) => {
        const key = keyOf(group);
        const left = returnablePairs(group);
        // A group with nothing left shows a note instead of a grid full of blocked sizes.
        if (sumSizeQty(left) === 0) return <Caption>{t('purchases.returns.allBack')}</Caption>;
        return (
          <SizeColourGrid
            autoFocus={autoFocus && group === first}
            sizes={group.sizes}
            rows={[{ key, label: t('purchases.returns.qty') }]}
            dots={false}
            max={{ [key]: left }}
            hints={{ [key]: left }}
            hintLabel={index === 0 && t('purchases.returns.hint')}
            blocked={{ [key]: group.sizes.filter((size) => left[size] === 0) }}
            value={value}
            onChange={onChange}
          />
        );
      }}
    </ArticleGroupsCard>
  );
}
