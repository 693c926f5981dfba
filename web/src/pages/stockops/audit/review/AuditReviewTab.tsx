/*
 * Shows what finishing a running stock audit would do and lets staff finish it. The stored
 * treatment of uncounted sizes picks which review is queried, and the same value goes to
 * finishAudit, so the stock is settled by the rule behind the figures on screen. The finish button
 * first reads the review again and opens the dialog only if that worked. Confirming finishes the
 * audit on the server and then empties this device's scan queue for it.
 */
import type { StockAuditDetail } from '@mirvo/domain/api/stockAudits.ts';
import { MISSING_TREATMENTS } from '@mirvo/domain/stockops.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { deviceStorage } from '#platform/storage.ts';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions } from '#ui/options.ts';
import { RadioField } from '#ui/RadioField.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useShownFigures } from '#ui/shownFigures.ts';
import { useStoredChoice } from '#ui/storedChoice.ts';
import { AUDITS, finishAudit, reviewQuery } from '../api.ts';
import { QueueNotice } from '../queue/QueueNotice.tsx';
import { clearAuditScanQueue } from '../queue/scanQueue.ts';
import { useScanQueue } from '../queue/useScanQueue.ts';
import { AuditDifferenceList } from './AuditDifferenceList.tsx';
import { AuditTotals } from './AuditTotals.tsx';

/**
 * Message keys by treatment. The radio options look up each entry of MISSING_TREATMENTS here, so a
 * new treatment needs a label too.
 */
const MISSING_LABELS = { SHORT: 'stockops.audit.missingShort', KEEP: 'stockops.audit.missingKeep' } as const;

/**
 * The count of unknown scans is only a warning and doesn't hold back finishing; scans still
 * waiting in the queue do, as they disable the button. While the review is being read the button
 * is merely dimmed and can still be pressed.
 */
export function AuditReviewTab({ detail: { audit, unknown } }: { detail: StockAuditDetail }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // The key holds the audit id, so two audits handled on one device keep separate choices.
  const [chosen, setMissing] = useStoredChoice(deviceStorage, `mirvo.audit.missing.${audit.id}`);
  // The stored text is checked against the known treatments: 'KEEP' stays 'KEEP', while nothing
  // stored or a word no longer in the list gives 'SHORT'.
  const missing = MISSING_TREATMENTS.find((choice) => choice === chosen) ?? 'SHORT';
  // Turns true only after a refetch without an error, so the dialog never opens on figures that
  // could not be read again.
  const [finishing, setFinishing] = useState(false);
  // Pairs whose scans still wait on this device would be written off as short, so they go first.
  const queue = useScanQueue(audit.id);
  // The choice stays up while its figures are read, and with it the cursor.
  const review = useQuery({ ...reviewQuery(audit.id, missing), placeholderData: keepPreviousData });
  // Built from the same audit and treatment as the review above, and picks the short and excess
  // pairs as the figures to watch while the dialog is up.
  const source = useShownFigures(
    reviewQuery(audit.id, missing),
    ({ totals }) => [totals.shortPairs, totals.excessPairs],
    finishing,
  );

  // The queue notice stands outside Loaded, so it doesn't depend on the review having arrived. In
  // onConfirm the queue is cleared only once finishAudit has resolved; after a failure the scans
  // are still on the device.
  return (
    <>
      <QueueNotice queue={queue} />
      <Loaded query={review}>
        {({ totals, rows }) => (
          <>
            <AuditTotals totals={totals} />
            {totals.uncountedSizes > 0 && (
              <SectionCard title={t('stockops.audit.uncountedTitle', { count: totals.uncountedSizes })}>
                <RadioField
                  value={missing}
                  onChange={setMissing}
                  options={toOptions(MISSING_TREATMENTS, (choice) => t(MISSING_LABELS[choice]))}
                />
              </SectionCard>
            )}
            {unknown.length > 0 && (
              <Alert severity="warning" sx={{ mb: 2 }}>
                {t('stockops.audit.unknownLeft', { count: unknown.length })}
              </Alert>
            )}
            <AuditDifferenceList rows={rows} />
            {can('stock', 'edit') && (
              <Button
                fullWidth
                size="large"
                variant="contained"
                disabled={queue.waiting > 0}
                // Others may have counted since it was read.
                onClick={() => review.refetch().then(({ error }) => setFinishing(!error))}
                sx={{ minHeight: 52, opacity: review.isFetching ? 0.5 : 1 }}
              >
                {t('stockops.audit.finish')}
              </Button>
            )}
            <ConfirmDialog
              open={finishing}
              title={t('stockops.audit.finishTitle')}
              body={t('stockops.audit.finishBody', {
                pairs: totals.adjustPairs,
                short: totals.shortPairs,
                excess: totals.excessPairs,
              })}
              confirmLabel={t('stockops.audit.finish')}
              onConfirm={() => finishAudit(audit.id, missing).then(() => clearAuditScanQueue(audit.id))}
              source={source}
              refresh={[AUDITS, ['article'], ['articles'], ['stock']]}
              onClose={() => setFinishing(false)}
            />
          </>
        )}
      </Loaded>
    </>
  );
}
