/*
 * Shows an audit that is over. A cancelled one gets a note with its reason; one with any other
 * status gets its left-out scans, totals and differences, with a button to print them. The details
 * card below is common to both. The result is fetched in a component of its own, which hands the
 * loaded review to the screen and to the printed sheet alike.
 */
import type { StockAudit } from '@mirvo/domain/api/stockAudits.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { showErrorToast } from '#platform/toast.ts';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { formatDateTime, joinParts } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { reviewQuery } from '../api.ts';
import { LeftOutScans } from '../queue/LeftOutScans.tsx';
import { AuditDifferenceList } from './AuditDifferenceList.tsx';
import { printAuditSheet } from './auditSheet.ts';
import { AuditTotals } from './AuditTotals.tsx';

/**
 * Because AuditResult isn't mounted for a cancelled audit, no result is asked for there.
 */
export function FinishedAuditView({ audit }: { audit: StockAudit }) {
  const t = useT();
  // Rows without content come out as a falsy value instead of a pair, which DefinitionList has to
  // accept. Counters are run together with their pairs, as in 'Asha (12), Ravi (7)'.
  return (
    <>
      {audit.status === 'CANCELLED' ? (
        <Alert severity="info" sx={{ mb: 2 }}>
          {t('stockops.audit.cancelledNote', { reason: audit.cancelReason ?? '' })}
        </Alert>
      ) : (
        <>
          <LeftOutScans auditId={audit.id} />
          <AuditResult audit={audit} />
        </>
      )}
      <SectionCard title={t('common.details')}>
        <DefinitionList
          rows={[
            [t('stockops.audit.startedBy'), joinParts(audit.staffName, formatDateTime(audit.startedAt))],
            audit.finishedAt && [
              t('stockops.audit.finishedOn'),
              joinParts(audit.finishedByName, formatDateTime(audit.finishedAt)),
            ],
            audit.counters.length > 0 && [
              t('stockops.audit.countedBy'),
              audit.counters.map(({ staffName, pairs }) => `${staffName} (${pairs})`).join(', '),
            ],
            audit.note && [t('common.notes'), audit.note],
          ]}
        />
      </SectionCard>
    </>
  );
}

/**
 * Kept apart from the view above since a hook can't be called conditionally: the query runs only
 * where this is rendered.
 */
function AuditResult({ audit }: { audit: StockAudit }) {
  const t = useT();
  // Falls back to an empty text while the shop has no data, as the sheet needs a string.
  const shopName = useCurrentShop().data?.name ?? '';
  // Only the printed sheet is steered by this; the cards on screen word their costs through
  // AuditTotals.
  const showValues = useCurrentStaffRights().special('seeCost');
  // 'result' stands where the review of a running audit passes its treatment, so this is cached
  // apart from that review.
  const result = useQuery(reviewQuery(audit.id, 'result'));
  // Printing uses the review that was just drawn and reads nothing anew, so paper and screen
  // agree. A rejected print ends in a toast.
  return (
    <Loaded query={result}>
      {(review) => (
        <>
          <AuditTotals totals={review.totals} />
          <AuditDifferenceList
            rows={review.rows}
            actions={
              <Button
                variant="outlined"
                startIcon={<PrintOutlinedIcon />}
                onClick={() => printAuditSheet({ shopName, audit, review, showValues }).catch(showErrorToast)}
              >
                {t('common.print')}
              </Button>
            }
          />
        </>
      )}
    </Loaded>
  );
}
