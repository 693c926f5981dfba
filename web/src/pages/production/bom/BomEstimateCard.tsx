/*
 * Presents the cost estimate of a pair: the total, the margins against the two prices, and the
 * split into material, labour and overhead. The figures come ready-made with the estimate and are
 * only formatted here, so they describe the saved BOM and not what is being typed. The outdated
 * flag adds a warning to that effect. A table by size follows when the sizes differ in cost.
 */
import type { BomEstimate, PairCost } from '@mirvo/domain/api/production/boms.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { sizeLabel } from '#topics/footwear/labels.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { joinParts } from '#ui/format.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';

/**
 * Gives the order of the parts in both the list and the size table. Each name is used as a field
 * of the estimate and as the end of a message key, so a new part needs both.
 */
const COST_PARTS = ['material', 'labour', 'overhead'] as const;

export function BomEstimateCard({ estimate, outdated }: { estimate: BomEstimate; outdated: boolean }) {
  const t = useT();
  // A missing size list is treated as empty, which also hides the table.
  const bySize = estimate.bySize ?? [];
  // Counts distinct totals: costs of 41000, 41000 and 42500 give 2 and show the table, while three
  // times 41000 gives 1 and hides it. Sizes with equal totals but a different split count as
  // equal.
  const sizesDiffer = new Set(bySize.map((size) => size.costPerPair)).size > 1;
  return (
    <SectionCard title={t('production.bom.costTitle')}>
      {outdated && (
        <Alert severity="warning" sx={{ mb: 2 }}>
          {t('production.bom.saveToRefresh')}
        </Alert>
      )}
      <StatGrid>
        <StatCard label={t('production.bom.costPerPair')} value={formatRupees(estimate.costPerPair)} tone="accent" />
        <MarginCard
          label={t('production.bom.marginWsp')}
          margin={estimate.marginWsp}
          bp={estimate.marginWspBp}
          price={t('production.bom.wspIs', { amount: formatRupees(estimate.wsp, 0) })}
        />
        <MarginCard
          label={t('production.bom.marginMrp')}
          margin={estimate.marginMrp}
          bp={estimate.marginMrpBp}
          price={t('production.bom.mrpIs', { amount: formatRupees(estimate.mrp, 0) })}
        />
      </StatGrid>
      <Box sx={{ maxWidth: 320 }}>
        <DefinitionList
          figures
          rows={COST_PARTS.map((part) => [t(`production.cost.${part}`), formatRupees(estimate[part])])}
        />
      </Box>
      {sizesDiffer && (
        <>
          <Typography component="h3" sx={{ fontWeight: 700, mt: 2, mb: 1 }}>
            {t('production.bom.bySize')}
          </Typography>
          <DataTable
            bare
            rows={bySize}
            columns={[
              { header: t('common.size'), bold: true, cell: (row) => sizeLabel(row.size) },
              ...COST_PARTS.map((part) => ({
                header: t(`production.cost.${part}`),
                // Partial allows for a row without this part; the cell is then given undefined.
                money: (row: Partial<PairCost>) => row[part],
              })),
              { header: t('production.cost.perPair'), bold: true, money: (row) => row.costPerPair },
            ]}
          />
        </>
      )}
    </SectionCard>
  );
}

/**
 * Shows a margin as an amount, with its percentage and the price it is measured against below.
 */
function MarginCard({
  label,
  margin,
  bp,
  price,
}: {
  label: string;
  margin: number | null | undefined;
  /**
   * In basis points, so 2500 reads as 25%.
   */
  bp: number | null | undefined;
  price: string;
}) {
  // Only a margin below zero gets the error tone. Zero, and a missing margin that counts as zero
  // for this test, keep the success tone, while the value shown is formatted from the margin as it
  // came.
  return (
    <StatCard
      label={label}
      value={formatRupees(margin)}
      tone={(margin ?? 0) < 0 ? 'error' : 'success'}
      sub={joinParts(formatPercent(bp), price)}
    />
  );
}
