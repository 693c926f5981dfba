/*
 * Shows recent logins in a card, from the loginsQuery result that Loaded unwraps into rows.
 * DataTable gets two renderings of the same record, columns and narrowRow, which share deviceOf
 * and LoginStatus so that both say the same.
 */
import type { LoginRecord } from '@mirvo/domain/api/staff.ts';
import Box from '@mui/material/Box';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import type { Columns } from '#ui/columns.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { formatDateTime, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { loginsQuery } from '../api.ts';

/**
 * The cut is made after loading and nothing is sorted here, so the query must deliver the wanted
 * records first. Of 45 records, the last 15 are not shown.
 */
const ROWS_SHOWN = 30;

export function LoginHistory() {
  const t = useT();
  const logins = useQuery(loginsQuery);
  // A login without a device kind returns that empty value as it is, so no message is looked up
  // for a missing kind.
  const deviceOf = ({ deviceKind }: LoginRecord) => deviceKind && t(`common.deviceKinds.${deviceKind}`);
  const columns: Columns<LoginRecord> = [
    { header: t('common.time'), noWrap: true, cell: ({ at }) => formatDateTime(at) },
    { header: t('common.staff'), cell: ({ staffName }) => staffName ?? '—' },
    { header: t('common.device'), cell: deviceOf },
    { header: t('common.status'), cell: (login) => <LoginStatus {...login} /> },
  ];
  const narrowRow = (login: LoginRecord) => (
    <ListRow
      title={login.staffName ?? '—'}
      sub={joinParts(formatDateTime(login.at), deviceOf(login))}
      right={<LoginStatus {...login} />}
    />
  );
  return (
    <SectionCard title={t('staff.loginHistory')} flush>
      <Loaded query={logins}>
        {(rows) => <DataTable bare rows={rows.slice(0, ROWS_SHOWN)} columns={columns} narrowRow={narrowRow} />}
      </Loaded>
    </SectionCard>
  );
}

/**
 * The suspicious mark is independent of success: a successful but suspicious login gets a success
 * chip and an error chip side by side. A failed one shows its reason, in the error tone if
 * suspicious and otherwise as a warning, and a failure without a reason falls back to FAILED.
 */
function LoginStatus({ success, reason, suspicious }: LoginRecord) {
  const t = useT();
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.5 }}>
      {success ? (
        <ToneChip tone="success" label={t('staff.loginOk')} />
      ) : (
        <ToneChip tone={suspicious ? 'error' : 'warning'} label={t(`audit.loginReasons.${reason ?? 'FAILED'}`)} />
      )}
      {suspicious && <ToneChip tone="error" label={t('staff.suspicious')} />}
    </Box>
  );
}
