/*
 * Shows the figures that lead to a bill's total, from pairs and gross through discounts and offers
 * to tax, round-off and margin. The outer component only supplies the styles. The inner one
 * subscribes to the pricing store's summary and turns it into rows, handing the tax part on when
 * the bill is in GST mode. Nothing is computed here: the amounts come ready from the bill, and
 * this code decides which of them deserve a row.
 */
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { useStore } from 'zustand';
import { useT } from '#platform/messages.ts';
import type { BillPreview } from '#topics/cart/pricing.ts';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { iconImage } from '../iconImage.ts';
import type { PricingStore } from '../state/pricingStore.ts';

/**
 * The class names used by the components below get their look here. While a new price is pending,
 * aria-busy dims the old figures instead of hiding them, so the rows don't jump.
 */
const Panel = styled('div')({
  fontSize: 14,
  '& .figures': { display: 'grid', gap: 6, '&[aria-busy="true"]': { opacity: 0.75 } },
  '& .row': { display: 'flex', justifyContent: 'space-between', gap: 12 },
  '& .row > :last-child': { ...TABULAR, fontWeight: 600, whiteSpace: 'nowrap' },
  '& .offer': {
    display: 'inline-block',
    width: 16,
    height: 16,
    marginRight: 4,
    verticalAlign: -3,
    ...iconImage('offer', THEME_COLOURS.success),
  },
  '& small': { color: THEME_COLOURS.muted, fontSize: 12 },
  '& .tax': {
    display: 'grid',
    gap: 2,
    padding: '6px 10px',
    borderRadius: 8,
    fontSize: 13,
    backgroundColor: THEME_COLOURS.bg,
  },
});

/**
 * The value has to stay the last child, because the panel's rule for bold figures that don't wrap
 * picks it by that place. Without a colour the row inherits the panel's.
 */
function Row({ label, value, colour }: { label: ReactNode; value: ReactNode; colour?: string }) {
  return (
    <div className="row" style={{ color: colour }}>
      <span>{label}</span> <span>{value}</span>
    </div>
  );
}

/**
 * Writes the minus itself, so it is meant for amounts above zero, such as a discount.
 */
const less = (amount: number) => `− ${formatRupees(amount)}`;

type Props = { pricing: PricingStore; seeCost: boolean };

/** How the bill comes to its total. The total itself stands in the pay bar. */
export function BillTotalsPanel(props: Props) {
  return (
    <Panel>
      <Figures {...props} />
    </Panel>
  );
}

/**
 * Rows that would say nothing are left out. Round-off is tested against zero and not for being
 * positive, since it may go either way. Profit is tested against null, so a margin of 0 or a loss
 * still shows, but only with seeCost and at least one pair on the bill.
 */
function Figures({ pricing, seeCost }: Props) {
  const t = useT();
  const { bill, pending } = useStore(pricing.summary);
  const { pairs, gross, roundOff, profit } = bill.totals;
  return (
    <div className="figures" aria-busy={pending}>
      <Row label={t('billing.totals.pairs')} value={pairs} />
      <Row label={t('billing.totals.gross')} value={formatRupees(gross)} />
      {bill.manualDiscount > 0 && (
        <Row label={t('billing.totals.discount')} value={less(bill.manualDiscount)} colour={THEME_COLOURS.brown} />
      )}
      {bill.offers.map(({ id, name, amount }) => (
        <Row
          key={id}
          label={
            <>
              <i className="offer" />
              {name}
            </>
          }
          value={less(amount)}
          colour={THEME_COLOURS.success}
        />
      ))}
      {bill.taxMode === 'GST' ? <GstSlabs bill={bill} /> : <small>{t('billing.totals.noTax')}</small>}
      {roundOff !== 0 && <Row label={t('billing.totals.roundOff')} value={formatRupees(roundOff)} />}
      {seeCost && profit != null && pairs > 0 && (
        <Row label={t('billing.totals.margin')} value={formatRupees(profit)} colour={THEME_COLOURS.muted} />
      )}
    </div>
  );
}

function GstSlabs({ bill }: { bill: BillPreview }) {
  const t = useT();
  // A lone slab at rate 0 is dropped, but beside other slabs it stays, so that the taxable amounts
  // listed cover the whole bill. Rates [0] give no row, [500] gives one, and [0, 500] gives both.
  // The rate is also the key below, so it must be unique among the slabs.
  const slabs = bill.totals.slabs.filter((slab, _, all) => slab.rateBp > 0 || all.length > 1);
  return (
    <div className="tax">
      <small>{t(bill.priceInclusive ? 'billing.totals.taxIncluded' : 'billing.totals.taxExtra')}</small>
      {slabs.map(({ rateBp, taxable, gst }) => (
        <Row
          key={rateBp}
          label={
            <>
              <strong>{formatPercent(rateBp)}</strong> · {t('billing.totals.on', { amount: formatRupees(taxable) })}
            </>
          }
          value={formatRupees(gst)}
        />
      ))}
      {bill.interState && <small>{t('billing.totals.igst')}</small>}
    </div>
  );
}
