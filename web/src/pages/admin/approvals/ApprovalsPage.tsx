/*
 * Shows approval requests, either the pending ones or all of them, and lets the viewer approve or
 * reject each one still pending. The chosen filter selects the query, and each request it returns
 * becomes a card. A card holds no state of its own: its buttons call back to the page, which posts
 * the decision and then refreshes everything under "approvals". The page keeps one posting state
 * for all the cards, so they share its busy flag and its error.
 */
import type { ApprovalRequest } from '@mirvo/domain/api/approvals.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { ApprovalNeeds } from '#topics/activity/ApprovalNeeds.tsx';
import { translateCodeOrWords, translateCodeOrUnknown } from '#ui/codeLabels.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { formatDateTime, joinParts } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { Tone } from '#ui/tones.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { approvalsQuery, decideApproval } from '../api.ts';

/**
 * Partial on purpose: a status that is not listed, such as REJECTED, gets the 'error' tone through
 * the fallback in ApprovalCard.
 */
const STATUS_TONES: Partial<Record<string, Tone>> = { PENDING: 'warning', APPROVED: 'success', USED: 'success' };

/** The layout refreshes every query under "approvals" when a request is made or decided elsewhere. */
export function ApprovalsPage() {
  const t = useT();
  const [filter, setFilter] = useState<'PENDING' | 'ALL'>('PENDING');
  const list = useQuery(approvalsQuery(filter));
  // Returns the status code that matches the decision, because the success message is built from
  // this result and not from a server reply.
  const decide = async ({ id, approve }: { id: string; approve: boolean }) => {
    await decideApproval(id, approve);
    return approve ? 'APPROVED' : 'REJECTED';
  };
  // The refresh key is only the first part of a query key, and TanStack Query matches by prefix,
  // so both the pending and the full list are reloaded whichever one is on screen.
  const deciding = usePosting(decide, {
    inline: true,
    success: (status) => translateCodeOrWords('approvals.statuses', status),
    refresh: [['approvals']],
  });

  // The pressed state is given by aria-pressed as well as by the button's look, so assistive
  // technology can tell which filter is on.
  const filterButton = (value: typeof filter, label: string) => (
    <Button
      variant={value === filter ? 'contained' : 'outlined'}
      aria-pressed={value === filter}
      onClick={() => setFilter(value)}
    >
      {label}
    </Button>
  );

  // A failed decision is reported above the list, but only while the list itself has no error, so
  // two alerts do not compete. The empty text depends on the filter: "none" for PENDING, "noneAll"
  // for ALL.
  return (
    <Box sx={{ maxWidth: 820 }}>
      <PageHeader
        title={t('approvals.title')}
        actions={
          <>
            {filterButton('PENDING', t('approvals.pending'))}
            {filterButton('ALL', t('common.all'))}
          </>
        }
      />
      {!list.error && <ErrorAlert error={deciding.error} />}
      <Loaded query={list}>
        {(requests) =>
          requests.length === 0 ? (
            <Card>
              <EmptyState title={t(filter === 'PENDING' ? 'approvals.none' : 'approvals.noneAll')} />
            </Card>
          ) : (
            requests.map((request) => (
              <ApprovalCard
                key={request.id}
                request={request}
                busy={deciding.busy}
                onDecide={(approve) => void deciding.run({ id: request.id, approve })}
              />
            ))
          )
        }
      </Loaded>
    </Box>
  );
}

interface CardProps {
  request: ApprovalRequest;
  busy: boolean;
  onDecide: (approve: boolean) => void;
}

/**
 * Draws one request. The approve and reject buttons exist only while the status is PENDING, so a
 * decided request is read-only here.
 */
function ApprovalCard({ request, busy, onDecide }: CardProps) {
  const t = useT();
  const { kind, status, summary, payload, requestedByName, createdAt } = request;
  // The summary is the asker's own word, and stands in only where a server keeps no payload.
  const isKept = Object.keys(payload ?? {}).length > 0;
  return (
    <SectionCard
      title={translateCodeOrUnknown('approvals.kinds', kind, 'approvals.otherKind')}
      actions={
        <ToneChip tone={STATUS_TONES[status] ?? 'error'} label={translateCodeOrWords('approvals.statuses', status)} />
      }
    >
      <Typography component="div" sx={{ overflowWrap: 'anywhere' }}>
        <TwoLines
          main={isKept ? <ApprovalNeeds kind={kind} details={payload} /> : summary}
          sub={joinParts(t('approvals.requestedBy', { name: requestedByName }), formatDateTime(createdAt))}
        />
      </Typography>
      {status === 'PENDING' && (
        <Box sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 1, mt: 1.5 }}>
          <Button color="error" disabled={busy} onClick={() => onDecide(false)}>
            {t('approvals.reject')}
          </Button>
          <Button color="success" variant="contained" disabled={busy} onClick={() => onDecide(true)}>
            {t('approvals.approve')}
          </Button>
        </Box>
      )}
    </SectionCard>
  );
}
