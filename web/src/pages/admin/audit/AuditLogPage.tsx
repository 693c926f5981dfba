/*
 * Shows the audit log as a paged table, filtered by period and, for viewers with staff rights, by
 * staff member. The filter feeds the log query, and clicking a row stores that entry, which opens
 * a dialog with its sentence and details. The table, the narrow layout and the dialog share the
 * small helpers at the top, so an entry is worded the same in each place. Approval entries are
 * described from the request's own data and are shown without a field-by-field table.
 */
import type { AuditEntry } from '@mirvo/domain/api/staff.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { tOr, useT } from '#platform/messages.ts';
import { isRecord } from '#platform/record.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { composeActivityText } from '#topics/activity/activityText.ts';
import { approvalSummary } from '#topics/activity/approvalSummary.ts';
import { useAddressFilter } from '#ui/address.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { translateCodeOrUnknown } from '#ui/codeLabels.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDateTime, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { namedOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { Pager } from '#ui/Pager.tsx';
import { PeriodFilter } from '#ui/PeriodFilter.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { AUDIT_PAGE_SIZE, auditQuery, staffListQuery } from '../api.ts';
import { auditArea } from './auditArea.ts';
import { AuditDiffTable } from './AuditDiffTable.tsx';

/**
 * Falls back in steps: the label of the action itself, then the label of its area, then a general
 * "other action".
 */
const actionOf = ({ action }: AuditEntry) =>
  translateCodeOrUnknown('audit.actions', action, auditArea(action) ?? 'audit.otherAction');

/**
 * An unknown or absent device kind gives an empty string, not a raw message key.
 */
const deviceOf = ({ deviceKind }: AuditEntry) => tOr(`common.deviceKinds.${deviceKind}`, '');

/** What an approval grants, told from the request itself and not in the words of whoever asked. */
function grantIn({ action, after }: AuditEntry): string | null {
  // Only actions starting with APPROVAL_ whose after snapshot is a record count as approvals.
  // Anything else becomes an empty object, so the check on kind below fails and the result is
  // null.
  const asked = action.startsWith('APPROVAL_') && isRecord(after) ? after : {};
  return typeof asked.kind === 'string' ? approvalSummary(asked.kind, asked) : null;
}

/**
 * The approval's own data wins. The stored summary code, parameters and text are used only when
 * grantIn gives null.
 */
const sentenceOf = (entry: AuditEntry) =>
  grantIn(entry) ?? composeActivityText('audit', entry.summaryCode, entry.summaryParams, entry.summary);

export function AuditLogPage() {
  const t = useT();
  // Decides both whether the staff list is fetched and whether its filter is shown.
  const seesStaff = useCurrentStaffRights().can('staff');
  // The controls below pass only the fields they change, for instance just the page from the
  // pager.
  const [filter, setFilter] = useAddressFilter({ from: '', to: '', staffId: '', page: 1 });
  const log = useQuery(auditQuery(filter));
  // A disabled query has no data, so a viewer without staff rights gets an empty list and no
  // request is sent for it.
  const staff = useQuery({ ...staffListQuery, enabled: seesStaff }).data ?? [];
  // Holds the whole entry and not its id, so the open dialog does not depend on the row still
  // being on the current page after a reload.
  const [opened, setOpened] = useState<AuditEntry | null>(null);

  // The before and after table is left out when grantIn describes the entry, since the sentence
  // already tells what was asked.
  return (
    <>
      <PageHeader title={t('audit.title')} subtitle={t('audit.sub')} />
      <FilterBar>
        <PeriodFilter value={filter} onChange={setFilter} />
        {seesStaff && (
          <OptionSelect
            label={t('common.staff')}
            options={withEmpty(t('common.all'), namedOptions(staff))}
            value={filter.staffId}
            onChange={(staffId) => setFilter({ staffId })}
          />
        )}
      </FilterBar>
      <Loaded query={log}>
        {({ rows, total }) => (
          <>
            <AuditTable entries={rows} onOpen={setOpened} />
            <Pager
              page={filter.page}
              pageSize={AUDIT_PAGE_SIZE}
              total={total}
              onChange={(page) => setFilter({ page })}
            />
          </>
        )}
      </Loaded>
      {opened && (
        <AppDialog title={actionOf(opened)} onClose={() => setOpened(null)}>
          <Typography component="div" sx={{ overflowWrap: 'anywhere' }}>
            <TwoLines main={sentenceOf(opened)} sub={joinParts(opened.staffName, formatDateTime(opened.at))} />
          </Typography>
          {grantIn(opened) === null && <AuditDiffTable entry={opened} />}
        </AppDialog>
      )}
    </>
  );
}

/**
 * Gives DataTable two forms of the same entry: separate columns, and a single ListRow for narrow
 * screens. Both open the entry through onOpen.
 */
function AuditTable({ entries, onOpen }: { entries: AuditEntry[]; onOpen: (entry: AuditEntry) => void }) {
  const t = useT();
  return (
    <DataTable
      label={t('audit.title')}
      rows={entries}
      onRowClick={onOpen}
      columns={[
        { header: t('common.time'), noWrap: true, cell: (entry) => formatDateTime(entry.at) },
        {
          header: t('common.staff'),
          noWrap: true,
          // Uses || and not ??, so an empty staff name also shows as a dash.
          cell: (entry) => <TwoLines main={entry.staffName || '—'} sub={deviceOf(entry)} />,
        },
        { header: t('audit.action'), cell: actionOf },
        {
          header: t('common.details'),
          // Long unbroken text may wrap at any point, while the minimum width keeps the column
          // from shrinking to a few letters.
          cell: (entry) => <Box sx={{ minWidth: 160, overflowWrap: 'anywhere' }}>{sentenceOf(entry)}</Box>,
        },
      ]}
      narrowRow={(entry) => (
        <ListRow
          title={actionOf(entry)}
          sub={
            <TwoLines
              main={sentenceOf(entry)}
              sub={joinParts(formatDateTime(entry.at), entry.staffName, deviceOf(entry))}
            />
          }
          onClick={() => onOpen(entry)}
        />
      )}
    />
  );
}
