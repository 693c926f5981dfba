/*
 * Lists the stock audits and lets a person with the right to create stock records start a new one.
 * One query brings both the audits and the figures per staff member, and AuditSections splits them
 * into open audits, history and staff lines. Cards link to the page of a single audit, and the
 * start dialog navigates to the same address. Socket events refresh the list, so progress on other
 * devices shows up here.
 */
import type { StockAudit, StockAuditList } from '@mirvo/domain/api/stockAudits.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CardGrid } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { ItemCard, ItemHead, Toned } from '../kit/cards.tsx';
import { StockToolChips } from '../kit/StockToolChips.tsx';
import { formatBpOneDecimal, useCostText } from '../kit/texts.ts';
import { AUDITS, auditsQuery } from './api.ts';
import { AuditStatusChip, CountedBar } from './auditMarks.tsx';
import { StartAuditDialog } from './StartAuditDialog.tsx';

/**
 * Shared by the cards and by the navigation after starting, so that both lead to the same route.
 */
const auditLink = (id: string) => path`/stock/audit/${id}`;

export function StockAuditsPage() {
  const t = useT();
  const navigate = useNavigate();
  const { can } = useCurrentStaffRights();
  // The dialog is mounted only while this is true. Its onOpen leaves for the audit's page, whether
  // that audit was just created or was already running, so nothing resets the flag on that way.
  const [starting, setStarting] = useState(false);
  const list = useQuery(auditsQuery);
  // The bare AUDITS key is a prefix of every audit query, so the list is covered along with any
  // detail or review in the cache.
  useInvalidateOnSocketEvents({ 'stockAudit.changed': [AUDITS], 'stockAudit.counted': [AUDITS] });

  return (
    <>
      <PageHeader
        title={t('stockops.audit.title')}
        subtitle={t('stockops.audit.subtitle')}
        actions={
          can('stock', 'create') && (
            <AddButton label={t('stockops.audit.start')} variant="contained" onClick={() => setStarting(true)} />
          )
        }
      />
      <StockToolChips here="audit" />
      <Loaded query={list}>{(answer) => <AuditSections {...answer} />}</Loaded>
      {starting && <StartAuditDialog onOpen={(id) => navigate(auditLink(id))} onClose={() => setStarting(false)} />}
    </>
  );
}

/**
 * Splits the rows by status and keeps the order in which they came. The open and staff sections
 * vanish when empty, while the history always stays and shows an empty state instead. The staff
 * figures come ready from the answer and are not worked out from the rows here.
 */
function AuditSections({ rows, byStaff }: StockAuditList) {
  const t = useT();
  const open = rows.filter((audit) => audit.status === 'OPEN');
  // Everything that is not OPEN counts as history, cancelled audits too. With one OPEN, one
  // FINISHED and one CANCELLED row, open gets one and earlier gets two. If both are empty, the
  // history adds its help text; with an audit open it shows the title alone.
  const earlier = rows.filter((audit) => audit.status !== 'OPEN');
  return (
    <>
      {open.length > 0 && (
        <SectionCard title={t('stockops.audit.openNow')}>
          <CardGrid columns={{ md: 2 }}>
            {open.map((audit) => (
              <OpenAuditCard key={audit.id} audit={audit} />
            ))}
          </CardGrid>
        </SectionCard>
      )}
      <SectionCard title={t('stockops.audit.history')}>
        {earlier.length > 0 ? (
          <CardGrid columns={{ md: 2 }}>
            {earlier.map((audit) => (
              <AuditHistoryRow key={audit.id} audit={audit} />
            ))}
          </CardGrid>
        ) : (
          <EmptyState
            title={t('stockops.audit.noHistory')}
            sub={open.length === 0 && t('stockops.audit.noHistoryHelp')}
          />
        )}
      </SectionCard>
      {byStaff.length > 0 && (
        <SectionCard title={t('stockops.audit.byStaff')} flush>
          {byStaff.map(({ staffId, staffName, audits, pairs, shrinkBp }) => (
            <ListRow
              key={staffId}
              title={staffName}
              sub={t('stockops.audit.staffLine', { audits, pairs: formatCount(pairs) })}
              right={
                <Toned tone={shrinkBp > 0 ? 'error' : 'accent'}>
                  {t('stockops.audit.shrink', { pct: formatBpOneDecimal(shrinkBp) })}
                </Toned>
              }
            />
          ))}
        </SectionCard>
      )}
    </>
  );
}

/**
 * Shows progress instead of results, since the differences of an open audit are not final. The bar
 * sets the pairs counted so far against the expected ones.
 */
function OpenAuditCard({ audit }: { audit: StockAudit }) {
  const t = useT();
  return (
    <ItemCard to={auditLink(audit.id)}>
      <ItemHead
        title={joinParts(audit.number, audit.locationName)}
        sub={joinParts(t(`stockops.audit.scope.${audit.scope.kind}`), formatDate(audit.date))}
        right={<AuditStatusChip status={audit.status} />}
      />
      <CountedBar counted={audit.countedPairs} expected={audit.expectedPairs} />
    </ItemCard>
  );
}

/**
 * A cancelled audit gets the heading alone; shrinkage, short and excess pairs and the cost are
 * drawn for FINISHED ones. A shrinkBp above 0 turns the chip to the error tone, while 0 or less
 * shows as success. A shortValue of 0 is turned into null before it reaches costText, so zero is
 * handled there like a missing value.
 */
function AuditHistoryRow({ audit }: { audit: StockAudit }) {
  const t = useT();
  // Called at the top although only finished audits use it, because a hook has to run on every
  // render, whatever the status.
  const costText = useCostText();
  return (
    <ItemCard to={auditLink(audit.id)}>
      <ItemHead
        title={joinParts(audit.number, audit.locationName)}
        sub={joinParts(formatDate(audit.date), t(`stockops.audit.scope.${audit.scope.kind}`))}
        right={<AuditStatusChip status={audit.status} />}
      />
      {audit.status === 'FINISHED' && (
        <ButtonRow sx={{ mt: 1 }}>
          <ToneChip
            tone={audit.shrinkBp > 0 ? 'error' : 'success'}
            label={t('stockops.audit.shrink', { pct: formatBpOneDecimal(audit.shrinkBp) })}
          />
          <Toned>{t('stockops.audit.shortN', { count: audit.shortPairs })}</Toned>
          <Toned tone="warning">{t('stockops.audit.excessN', { count: audit.excessPairs })}</Toned>
          {costText(audit.shortValue || null)}
        </ButtonRow>
      )}
    </ItemCard>
  );
}
