import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import LocalOfferIcon from '@mui/icons-material/LocalOfferOutlined';
import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';
import type { BillPreview } from '#cart/pricing.ts';
import { useT } from '#platform/messages.ts';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';

const Panel = styled('div')({
  display: 'grid',
  gap: 6,
  fontSize: 14,
  '&[aria-busy="true"]': { opacity: 0.75 },
  '& .row': { display: 'flex', justifyContent: 'space-between', gap: 12 },
  '& .row > :last-child': { ...TABULAR, fontWeight: 600, whiteSpace: 'nowrap' },
  '& svg': { marginRight: 4, fontSize: 16, verticalAlign: -3 },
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

function Row({ label, value, colour }: { label: ReactNode; value: ReactNode; colour?: string }) {
  return (
    <div className="row" style={{ color: colour }}>
      <span>{label}</span> <span>{value}</span>
    </div>
  );
}

const less = (amount: number) => `− ${formatRupees(amount)}`;

/** How the bill comes to its total. The total itself stands in the pay bar. */
export function BillTotalsPanel({ bill, busy, seeCost }: { bill: BillPreview; busy: boolean; seeCost: boolean }) {
  const t = useT();
  const { pairs, gross, roundOff, profit } = bill.totals;
  return (
    <Panel aria-busy={busy}>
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
              <LocalOfferIcon />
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
    </Panel>
  );
}

function GstSlabs({ bill }: { bill: BillPreview }) {
  const t = useT();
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
