/*
 * Shows the price facts of one purchase row: an alert for each warning it carries, and a wrapping
 * line of cost, MRP and suggested MRP. Both parts only format what `PurchasePricingRow` already
 * holds.
 */
import type { PurchasePricingRow } from '@mirvo/domain/api/purchases.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';

export function PriceWarnings({ pricing, named }: { pricing: PurchasePricingRow; named?: boolean }) {
  const t = useT();
  // The change loses its sign here, so -500 and 500 give the same `pct`. Which way the cost went
  // has to come from the text chosen by the warning's code.
  const values = { pct: formatPercent(Math.abs(pricing.costChangeBp ?? 0)), was: formatRupees(pricing.previousCost) };
  return pricing.warnings.map((warning) => (
    <Alert key={warning} severity={warning === 'COST_DOWN' ? 'info' : 'warning'} sx={{ mt: 1, py: 0 }}>
      {named && <b>{pricing.articleNo} · </b>}
      {t(`purchases.price.warn.${warning}`, values)}
    </Alert>
  ));
}

/** What a pair costs, what it sells at, and what it might. */
export function PriceFigures({ pricing }: { pricing: PurchasePricingRow }) {
  const t = useT();
  // An MRP of 0 is passed on as null, the same as a price that was not set.
  const figures = [
    [t('purchases.price.landing'), formatRupees(pricing.landingCost)],
    [t('common.mrp'), formatRupees(pricing.mrp || null, 0)],
    [
      t('purchases.price.suggested', { margin: formatPercent(pricing.marginBp) }),
      formatRupees(pricing.suggestedMrp, 0),
    ],
  ];
  return (
    <Typography variant="body2" sx={{ display: 'flex', flexWrap: 'wrap', columnGap: 2 }}>
      {figures.map(([label, amount]) => (
        <span key={label}>
          {label}: <b>{amount}</b>
        </span>
      ))}
    </Typography>
  );
}
