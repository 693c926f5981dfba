/*
 * Shows one audit, found by the id in the route. The detail query feeds everything below it: an
 * OPEN audit gets the working tabs, and any other status, a cancelled one included, gets the
 * finished view. Socket events mark the queries of this audit as stale, so changes made on other
 * devices come in. If the audit cannot be loaded for want of a network, the page still shows the
 * scan queue held for it.
 */
import type { StockAudit, StockAuditDetail } from '@mirvo/domain/api/stockAudits.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { isNetworkError } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { queryClient } from '#platform/queryClient.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useRouteId } from '#platform/routes.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { CancelForReason } from '#ui/CancelForReason.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { auditQuery, AUDITS, cancelAudit } from './api.ts';
import { AuditStatusChip } from './auditMarks.tsx';
import { AuditProgressTab } from './AuditProgressTab.tsx';
import { AuditUnknownTab } from './AuditUnknownTab.tsx';
import { AuditCountTab } from './count/AuditCountTab.tsx';
import { QueueNotice } from './queue/QueueNotice.tsx';
import { clearAuditScanQueue } from './queue/scanQueue.ts';
import { useScanQueue } from './queue/useScanQueue.ts';
import { AuditReviewTab } from './review/AuditReviewTab.tsx';
import { FinishedAuditView } from './review/FinishedAuditView.tsx';

export function StockAuditPage() {
  const t = useT();
  const id = useRouteId();
  const detail = useQuery(auditQuery(id));
  // As a key prefix this covers the detail and the reviews of this audit, but not the list or
  // other audits.
  const own = [[...AUDITS, id]];
  useInvalidateOnSocketEvents({ 'stockAudit.changed': own, 'stockAudit.counted': own });

  // Counting goes on without a network, so a refresh that finds none is no failure to show.
  const error = detail.data && isNetworkError(detail.error) ? null : detail.error;
  // Without data a network error is still passed on, and the error header then adds the queue
  // notice. Other errors are passed on even when older data is there.
  return (
    <Loaded
      query={{ data: detail.data, error, refetch: detail.refetch }}
      errorHeader={
        <>
          <PageHeader title={t('stockops.audit.title')} back="/stock/audit" />
          {isNetworkError(error) && <WaitingScans auditId={id} />}
        </>
      }
    >
      {(view) => (
        <>
          <AuditHeader audit={view.audit} />
          {view.audit.status === 'OPEN' ? <OpenAuditTabs detail={view} /> : <FinishedAuditView audit={view.audit} />}
        </>
      )}
    </Loaded>
  );
}

/**
 * A component of its own because hooks cannot be called conditionally: the queue is read here only
 * when the error header is really drawn.
 */
function WaitingScans({ auditId }: { auditId: string }) {
  return <QueueNotice queue={useScanQueue(auditId)} />;
}

/**
 * Cancelling is offered while the audit is OPEN and the person may edit stock. The scan queue is
 * cleared only after the server has accepted the cancellation; if the call fails, the scans still
 * waiting are kept.
 */
function AuditHeader({ audit }: { audit: StockAudit }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  return (
    <PageHeader
      title={joinParts(audit.number, audit.locationName)}
      subtitle={joinParts(t(`stockops.audit.scope.${audit.scope.kind}`), formatDate(audit.date))}
      back="/stock/audit"
      actions={
        <>
          <AuditStatusChip status={audit.status} />
          <CancelForReason
            offered={audit.status === 'OPEN' && can('stock', 'edit')}
            label={t('stockops.audit.cancel')}
            title={t('stockops.audit.cancelTitle')}
            body={t('stockops.audit.cancelBody')}
            onConfirm={(reason) => cancelAudit(audit.id, reason).then(() => clearAuditScanQueue(audit.id))}
            refresh={[AUDITS]}
          />
        </>
      }
    />
  );
}

/**
 * Only the chosen tab is mounted, so state held inside a tab component is gone after switching
 * away. Every tab reads the same detail, and the unknown tab's label counts its entries.
 */
function OpenAuditTabs({ detail }: { detail: StockAuditDetail }) {
  const t = useT();
  const [tab, setTab] = useState<'count' | 'progress' | 'unknown' | 'review'>('count');
  // The tab changes at once and shows the detail at hand; the refetch runs alongside and is not
  // waited for.
  function open(next: typeof tab) {
    setTab(next);
    // While others scan, the count is read again only now and then.
    void queryClient.invalidateQueries(auditQuery(detail.audit.id));
  }
  return (
    <>
      <TabBar
        value={tab}
        onChange={open}
        options={[
          { value: 'count', label: t('stockops.audit.tabCount') },
          { value: 'progress', label: t('stockops.audit.tabProgress') },
          { value: 'unknown', label: t('stockops.audit.tabUnknown', { count: detail.unknown.length }) },
          { value: 'review', label: t('stockops.audit.tabReview') },
        ]}
      />
      {tab === 'count' && <AuditCountTab detail={detail} />}
      {tab === 'progress' && <AuditProgressTab detail={detail} />}
      {tab === 'unknown' && <AuditUnknownTab detail={detail} />}
      {tab === 'review' && <AuditReviewTab detail={detail} />}
    </>
  );
}
