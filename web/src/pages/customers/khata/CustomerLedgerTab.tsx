/*
 * Shows a customer's ledger as a table with a running balance, filtered by account through chips.
 * The server's entries pass through khataRows, which filters them and works out the balances, and
 * each row is drawn either as table columns or as a compact list row. Both layouts share the same
 * cell functions, so a change to one of them reaches both.
 */
import { CUSTOMER_ACCOUNTS, type CustomerAccount } from '@mirvo/domain/journals.ts';
import { formatRupees, formatSignedMoney } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { formatDate } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import { ledgerQuery } from '../api.ts';
import { KhataParticulars } from './KhataParticulars.tsx';
import { isAgainstCustomer, khataRows, type KhataRow } from './khataRows.ts';

export function CustomerLedgerTab({ customerId }: { customerId: string }) {
  const t = useT();
  const { data, error, isLoading, refetch } = useQuery(ledgerQuery(customerId));
  // The empty string stands for all accounts.
  const [account, setAccount] = useState<CustomerAccount | ''>('');
  // Worked out again only when the data or the chosen account changes. The fallback for missing
  // entries sits inside the callback, so its new empty array does not defeat the memo.
  const rows = useMemo(() => khataRows(data?.entries ?? [], account), [data, account]);
  // True only for a first load with nothing cached. A later refresh keeps the table in view, and a
  // failed load falls through to the alert with its retry above an empty table.
  if (isLoading) return <LoadingBlock />;

  // The chip shows the balance sent by the server, not a sum of the rows, so it stays the same
  // whichever account is chosen. A missing balance counts as 0.
  const accountLabel = (each: CustomerAccount) =>
    `${t(`customers.acc.${each}`)} ${formatRupees(data?.balances?.[each] ?? 0)}`;
  // With one account chosen, its name on each row would only repeat the chip.
  const particulars = (row: KhataRow) => <KhataParticulars row={row} showAccount={account === ''} />;
  // The colour comes from isAgainstCustomer and not from the sign alone, because the same sign can
  // mean opposite things: +900 in UDHAAR is a debt, +500 in ADVANCE is the customer's own money.
  const amount = (row: KhataRow) => (
    <Box
      component="span"
      sx={{ fontWeight: 600, color: isAgainstCustomer(row) ? THEME_COLOURS.alert : THEME_COLOURS.success }}
    >
      {formatSignedMoney(row.amount)}
    </Box>
  );

  return (
    <SectionCard title={t('customers.ledger.title')} flush>
      <Box sx={{ px: 2 }}>
        <ErrorAlert error={error} onRetry={refetch} />
        <FilterChips
          value={account}
          onChange={setAccount}
          options={withEmpty(t('common.all'), toOptions(CUSTOMER_ACCOUNTS, accountLabel))}
        />
      </Box>
      <DataTable
        bare
        label={t('customers.ledger.title')}
        rows={rows}
        rowKey={(row) => row.id}
        empty={t('customers.ledger.empty')}
        columns={[
          { header: t('common.date'), cell: (row) => formatDate(row.date), noWrap: true, width: 120 },
          { header: t('customers.ledger.particulars'), cell: particulars },
          { header: t('common.amount'), cell: amount, align: 'right', noWrap: true },
          { header: t('customers.ledger.balance'), money: (row) => row.balance },
        ]}
        narrowRow={(row) => (
          <ListRow
            title={particulars(row)}
            right={amount(row)}
            rightSub={<TwoLines main={formatRupees(row.balance)} sub={formatDate(row.date)} />}
          />
        )}
      />
      <Typography variant="caption" component="p" color="textSecondary" sx={{ p: 2 }}>
        {t('customers.ledger.signHelp')}
      </Typography>
    </SectionCard>
  );
}
