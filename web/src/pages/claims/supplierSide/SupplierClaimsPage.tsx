/*
 * Shows what is pending with suppliers, one card for each, and below that the lists already sent.
 * The page's own state is the set of claims being sent: a card fills it through onSend, which
 * opens the dialog, and closing the dialog empties it again. The two queries are separate, so the
 * sent lists do not wait for the pending claims.
 */
import type { Claim, ClaimBatch } from '@mirvo/domain/api/claims.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { claimBatchesQuery, supplierPendingQuery, useFollowClaimChanges } from '../api.ts';
import { PendingClaimsCard } from './PendingClaimsCard.tsx';
import { SendToSupplierDialog } from './SendToSupplierDialog.tsx';
import { usePrintClaimList } from './usePrintClaimList.ts';

export function SupplierClaimsPage() {
  const t = useT();
  const pending = useQuery(supplierPendingQuery);
  // Falls back to an empty list, which hides the section of sent lists while they load, when
  // loading fails and when there are none. The pending query is passed to Loaded as a whole
  // instead.
  const batches = useQuery(claimBatchesQuery).data ?? [];
  // Holds the claims as they were when the send button was pressed; a later fetch does not change
  // what the open dialog sends. One dialog serves all the cards and sits outside Loaded, so it
  // does not depend on the card that opened it.
  const [sending, setSending] = useState<Claim[] | null>(null);
  useFollowClaimChanges();

  // The total value is tested against null and not for truth, so a total of 0 still gets its card,
  // while a missing one gets none.
  return (
    <>
      <PageHeader title={t('claims.supplierSide')} subtitle={t('claims.supplierSideHelp')} back="/claims" />
      <Loaded query={pending}>
        {({ pairs, value, suppliers }) =>
          suppliers.length === 0 ? (
            <EmptyState title={t('claims.sup.none')} />
          ) : (
            <>
              <StatGrid>
                <StatCard label={t('claims.sup.pendingPairs')} value={formatCount(pairs)} />
                {value != null && (
                  <StatCard label={t('claims.sup.pendingValue')} value={formatRupees(value, 0)} tone="error" />
                )}
              </StatGrid>
              {suppliers.map((entry) => (
                <PendingClaimsCard key={entry.supplierId} entry={entry} onSend={setSending} />
              ))}
            </>
          )
        }
      </Loaded>
      {batches.length > 0 && <SentLists batches={batches} />}
      {sending && <SendToSupplierDialog claims={sending} onClose={() => setSending(null)} />}
    </>
  );
}

/**
 * Lets a list be printed again later, needing only the id of its batch. The promise from printList
 * is dropped with void, so nothing here waits for printing to end.
 */
function SentLists({ batches }: { batches: ClaimBatch[] }) {
  const t = useT();
  const printList = usePrintClaimList();
  return (
    <SectionCard flush title={t('claims.sup.lists')}>
      {batches.map(({ id, number, supplierName, date, pairs }) => (
        <ListRow
          key={id}
          title={joinParts(number, supplierName)}
          sub={joinParts(formatDate(date), t('claims.send.pairs', { count: pairs }))}
          right={<Button onClick={() => void printList(id)}>{t('common.print')}</Button>}
        />
      ))}
    </SectionCard>
  );
}
