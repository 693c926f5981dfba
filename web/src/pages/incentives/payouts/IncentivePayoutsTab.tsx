/*
 * Lists incentive payouts, for one salesman or for all, and lets those with the right cancel one.
 * The chosen staff id is part of the query, so each choice loads its own list. A row only reports
 * the click on its cancel button; the tab then holds that payout and opens a confirmation which
 * asks for a reason. Confirming sends the cancellation and refreshes the incentive queries, among
 * them this list.
 */
import type { IncentivePayout } from '@mirvo/domain/api/incentives.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { namedOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { exactRupees } from '#ui/rupees.ts';
import { cancelPayout, INCENTIVE_QUERIES, payoutsQuery, useActiveStaff } from '../api.ts';

export function IncentivePayoutsTab() {
  const t = useT();
  // Only active members come back, so someone inactive has no entry of their own in the filter.
  const staff = useActiveStaff();
  // Empty stands for the "all" entry, and `payoutsQuery` sends it as null.
  const [staffId, setStaffId] = useState('');
  const payouts = useQuery(payoutsQuery(staffId));
  // Keeps the whole payout and not just its id, because the question names the amount and the
  // person. It goes on showing them even if the list reloads while the dialog is open. Null means
  // that no dialog is open.
  const [cancelling, setCancelling] = useState<IncentivePayout | null>(null);
  return (
    <>
      <FilterBar>
        <OptionSelect
          label={t('incentives.salesman')}
          options={withEmpty(t('common.all'), namedOptions(staff))}
          value={staffId}
          onChange={setStaffId}
          sx={{ minWidth: 200 }}
        />
      </FilterBar>
      <Loaded query={payouts}>
        {(list) => (
          <ListCard empty={<EmptyState title={t('incentives.noPayouts')} sub={t('incentives.noPayoutsHelp')} />}>
            {list.map((payout) => (
              <PayoutRow key={payout.id} payout={payout} onCancel={() => setCancelling(payout)} />
            ))}
          </ListCard>
        )}
      </Loaded>
      {cancelling && (
        <ConfirmDialog
          danger
          requireReason
          title={t('incentives.cancelPayoutTitle')}
          body={t('incentives.cancelPayoutBody', {
            amount: exactRupees(cancelling.amount),
            name: cancelling.staffName,
          })}
          confirmLabel={t('incentives.cancelPayout')}
          onConfirm={(reason) => cancelPayout(cancelling.id, reason)}
          refresh={INCENTIVE_QUERIES}
          onClose={() => setCancelling(null)}
        />
      )}
    </>
  );
}

/**
 * The last row drops its line, as nothing follows for it to divide.
 */
const DIVIDED_ROW_STYLE = { borderBottom: 1, borderColor: 'divider', '&:last-child': { borderBottom: 0 } };

/**
 * The button needs both a payout that is not cancelled and the right to edit staff. Without
 * either, the right-hand side shows the amount alone.
 */
function PayoutRow({ payout, onCancel }: { payout: IncentivePayout; onCancel: () => void }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Where `cancelReason` is missing, the filter below leaves the word for cancelled without a
  // dangling dash.
  const { staffName, date, mode, txnRef, fromDate, toDate, amount, cancelReason } = payout;
  // Decides three things together: the row fades, the line with the reason appears and the cancel
  // button goes.
  const cancelled = payout.status === 'CANCELLED';
  return (
    <Box sx={{ ...DIVIDED_ROW_STYLE, opacity: cancelled ? 0.6 : 1 }}>
      <ListRow
        title={staffName}
        sub={
          <>
            <div>{joinParts(formatDate(date), t(`common.payModes.${mode}`), txnRef)}</div>
            <div>{t('incentives.forPeriod', { from: formatDate(fromDate), to: formatDate(toDate) })}</div>
            {cancelled && <div>{[t('incentives.cancelled'), cancelReason].filter(Boolean).join(' — ')}</div>}
          </>
        }
        right={<MoneyText value={amount} bold />}
        rightSub={
          !cancelled &&
          can('staff', 'edit') && (
            <Button color="error" size="small" onClick={onCancel} sx={{ mr: -0.5 }}>
              {t('incentives.cancelPayout')}
            </Button>
          )
        }
      />
    </Box>
  );
}
