import Alert from '@mui/material/Alert';
import { useStore } from 'zustand';
import { useT } from '#platform/messages.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { auditScanQueue, clearAuditScanQueue } from './scanQueue.ts';

/** Tells of the scans that still waited on this device when somebody finished the count without them. */
export function LeftOutScans({ auditId }: { auditId: string }) {
  const t = useT();
  const waiting = useStore(auditScanQueue(auditId).store).scans.filter((scan) => !scan.sent && !scan.undone);
  if (waiting.length === 0) return null;
  const pairs = waiting.map((scan) => (scan.colour && scan.size ? describePair(scan) : (scan.barcode ?? scan.hint)));
  return (
    <Alert severity="warning" onClose={() => clearAuditScanQueue(auditId)} sx={{ mb: 2 }}>
      {t('stockops.audit.leftOut', { count: waiting.length, pairs: pairs.join(', ') })}
    </Alert>
  );
}
