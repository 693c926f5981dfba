/*
 * Renders what auditDiff finds between the two snapshots of an audit entry as a table of field,
 * old value and new value. All comparing and formatting happens in auditDiff, and this component
 * only lays out the strings.
 */
import type { AuditEntry } from '@mirvo/domain/api/staff.ts';
import Card from '@mui/material/Card';
import Table from '@mui/material/Table';
import TableBody from '@mui/material/TableBody';
import TableCell from '@mui/material/TableCell';
import TableHead from '@mui/material/TableHead';
import TableRow from '@mui/material/TableRow';
import { useT } from '#platform/messages.ts';
import { auditDiff } from './auditDiff.ts';

export function AuditDiffTable({ entry }: { entry: AuditEntry }) {
  const t = useT();
  // Changed fields without a label are not named: they are folded into a single last row that says
  // only that something else changed.
  const { changes, otherChange } = auditDiff(entry);
  // Renders nothing rather than an empty table, for example when only hidden fields such as
  // version differ.
  if (changes.length === 0 && !otherChange) return null;
  // The index is a sufficient key because the rows hold no state and are not reordered within an
  // entry.
  return (
    <Card>
      <Table
        size="small"
        sx={{ tableLayout: 'fixed', overflowWrap: 'anywhere', '& tbody tr:last-child > *': { border: 0 } }}
      >
        <TableHead>
          <TableRow>
            <TableCell component="td" />
            <TableCell>{t('audit.before')}</TableCell>
            <TableCell>{t('audit.after')}</TableCell>
          </TableRow>
        </TableHead>
        <TableBody sx={{ '& th': { fontWeight: 600 } }}>
          {changes.map(({ label, before, after }, index) => (
            <TableRow key={index}>
              <TableCell component="th">{label}</TableCell>
              <TableCell>{before}</TableCell>
              <TableCell>{after}</TableCell>
            </TableRow>
          ))}
          {otherChange && (
            <TableRow>
              <TableCell component="th">{t('audit.otherField')}</TableCell>
              <TableCell colSpan={2}>{t('audit.changed')}</TableCell>
            </TableRow>
          )}
        </TableBody>
      </Table>
    </Card>
  );
}
