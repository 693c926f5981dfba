/*
 * Draws one saved work entry as a list row, with its cancel button and the dialog that asks for a
 * reason. The caller words the title and the line below it; this code adds the pairs, wages and
 * rate as far as the viewer's rights and `withPairs` allow. A cancelled entry stays in the list,
 * marked as such and without the button.
 */
import type { WorkEntry } from '@mirvo/domain/api/production/karigars.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { cancelWork } from '../api.ts';
import { useProductionRights } from '../kit/rights.ts';
import { CancelDialog } from '../kit/saving.tsx';

interface Props {
  entry: WorkEntry;
  title: string;
  sub: string | null | undefined;
  /** The pairs stand at the right, above the wages; otherwise the title names them. */
  withPairs?: boolean;
}

/** A saved work entry, which can be cancelled from its row. */
export function WorkListRow({ entry, title, sub, withPairs }: Props) {
  const t = useT();
  const { canDelete, canSeeProductionCost } = useProductionRights();
  // Kept apart from the entry's status, so an open dialog is not torn away when the row refreshes
  // as cancelled.
  const [cancelling, setCancelling] = useState(false);
  // With `withPairs`, the pairs take the right side and wages and rate go below. Without it this
  // is falsy, the wages move up and the rate stands alone below. The cancel dialog's body also
  // adds the pairs just in the first case, since otherwise the title already names them.
  const pairs = withPairs && pairsText(entry.pairs);
  const amount = canSeeProductionCost && formatRupees(entry.amount);
  const rate = canSeeProductionCost && t('production.work.atRate', { rate: formatRupees(entry.ratePaise) });
  const active = entry.status === 'ACTIVE';
  return (
    <>
      <ListRow
        title={title}
        sub={joinParts(sub, !active && t('production.cancelled'))}
        chips={
          active &&
          canDelete && (
            <Button size="small" color="error" sx={{ ml: -1 }} onClick={() => setCancelling(true)}>
              {t('production.work.cancel')}
            </Button>
          )
        }
        right={pairs || amount}
        rightSub={joinParts(withPairs && amount, rate)}
      />
      {cancelling && (
        <CancelDialog
          title={t('production.work.cancelTitle')}
          body={joinParts(title, pairs)}
          confirmLabel={t('production.work.cancel')}
          onConfirm={(reason) => cancelWork(entry.id, reason)}
          onClose={() => setCancelling(false)}
        />
      )}
    </>
  );
}
