import type { OutsideParty } from '@mirvo/domain/api/wholesale/documents.ts';
import { t } from '#platform/messages.ts';
import { countColumn, partyColumn, rupeesColumn, type WholesaleColumns } from '../kit/columns.tsx';

/** The goods that lie with each party, as the challans page and the on-approval report list them. */
export const outsideColumns = ({ total }: { total: boolean }): WholesaleColumns<OutsideParty> => [
  partyColumn(({ party, city }) => ({ name: party, city })),
  countColumn(t('common.pairs'), (row) => row.pairs, { bold: true, total }),
  rupeesColumn(t('wholesale.col.value'), (row) => row.value, { total }),
  countColumn(t('wholesale.nav.challans'), (row) => row.challans, { total }),
  { label: t('wholesale.challan.oldest'), text: (row) => t('wholesale.daysN', { count: row.oldestDays }), num: true },
];
