import type { MaterialPurchaseRow } from '@mirvo/domain/api/production/materials.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { milliQtyText } from '#topics/print/production/texts.ts';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { cancelMaterialPurchase, materialPurchasesQuery } from '../api.ts';
import { useProductionRights } from '../kit/rights.ts';
import { CancelDialog } from '../kit/saving.tsx';

const SHOWN = 20;

export function RecentPurchases() {
  const t = useT();
  const { canDelete } = useProductionRights();
  const { data = [] } = useQuery(materialPurchasesQuery);
  const [cancelling, setCancelling] = useState<MaterialPurchaseRow | null>(null);
  if (data.length === 0) return null;

  function standing({ status, total, paid }: MaterialPurchaseRow) {
    if (status === 'CANCELLED') return <ToneChip label={t('production.cancelled')} />;
    return paid < total
      ? t('production.purchase.creditShort', { amount: formatRupees(total - paid, 0) })
      : t('production.purchase.paidFull');
  }

  return (
    <SectionCard flush title={t('production.purchase.recent')}>
      {data.slice(0, SHOWN).map((purchase) => (
        <ListRow
          key={purchase.id}
          title={joinParts(purchase.number, purchase.supplierName)}
          sub={joinParts(
            formatDate(purchase.date),
            purchase.billNo && t('production.purchase.billNoShort', { no: purchase.billNo }),
            purchase.lines.map((line) => `${line.name} ${milliQtyText(line.qtyMilli, line.unit)}`).join(', '),
          )}
          chips={
            canDelete &&
            purchase.status === 'ACTIVE' && (
              <Button size="small" color="error" sx={{ ml: -1 }} onClick={() => setCancelling(purchase)}>
                {t('production.purchase.cancel')}
              </Button>
            )
          }
          right={formatRupees(purchase.total)}
          rightSub={standing(purchase)}
        />
      ))}
      {cancelling && (
        <CancelDialog
          title={t('production.purchase.cancelTitle', { no: cancelling.number })}
          body={t('production.purchase.cancelBody')}
          confirmLabel={t('production.purchase.cancel')}
          onConfirm={(reason) => cancelMaterialPurchase(cancelling.id, reason)}
          onClose={() => setCancelling(null)}
        />
      )}
    </SectionCard>
  );
}
