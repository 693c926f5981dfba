/*
 * Lists gift vouchers as cards under a search box and an open-only switch, and opens the dialogs
 * for issuing a voucher and for looking at one. The filter values go straight into the query, so a
 * changed filter asks for its own list. Both dialogs are steered from here: a click on a card and
 * a successful issue set the same openId, so a new voucher is shown right after it has been
 * issued.
 */
import CardGiftcardIcon from '@mui/icons-material/CardGiftcard';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { BillingStatusChip } from '#topics/billing/BillingStatusChip.tsx';
import { CardGrid, RecordCard } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { exactRupees } from '#ui/rupees.ts';
import { SearchBox } from '#ui/SearchBox.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { useForm } from '#ui/useForm.ts';
import { voucherListQuery } from '../api.ts';
import { giftVoucherState, voucherHolderText } from './giftVoucher.ts';
import { IssueVoucherDialog } from './IssueVoucherDialog.tsx';
import { VoucherDialog } from './VoucherDialog.tsx';

export function GiftVouchersTab() {
  const t = useT();
  // Only the issue button depends on a right here. The list and the voucher dialog are drawn
  // without such a check.
  const { can } = useCurrentStaffRights();
  // The switch starts on, so the first request asks for open vouchers only.
  const filter = useForm({ search: '', openOnly: true });
  const list = useQuery(voucherListQuery(filter.values.search, filter.values.openOnly));
  // The dialog is mounted only while this is true, so each opening starts from a blank form.
  const [issuing, setIssuing] = useState(false);
  // Keeps the id and not the voucher itself. The dialog can therefore show a voucher that the
  // current filter leaves out of the list, as may happen with one just issued.
  const [openId, setOpenId] = useState<string | null>(null);

  return (
    <>
      <FilterBar>
        <SearchBox
          delay={0}
          label={t('common.search')}
          placeholder={t('offers.voucher.searchHint')}
          {...filter.field('search')}
        />
        <Box sx={{ flexGrow: 1, pl: 1 }}>
          <SwitchField label={t('offers.voucher.openOnly')} {...filter.field('openOnly')} />
        </Box>
        {can('billing', 'create') && (
          <Button variant="contained" startIcon={<CardGiftcardIcon />} onClick={() => setIssuing(true)}>
            {t('offers.voucher.issue')}
          </Button>
        )}
      </FilterBar>
      <Loaded query={list} errorText={billingErrorText}>
        {(vouchers) => (
          <CardGrid empty={<EmptyState title={t('offers.voucher.none')} />}>
            {vouchers.map((voucher) => (
              <RecordCard
                key={voucher.id}
                title={voucher.code}
                chip={<BillingStatusChip status={giftVoucherState(voucher)} />}
                caption={voucherHolderText(t, voucher)}
                onClick={() => setOpenId(voucher.id)}
              >
                <Hint>
                  {t('offers.voucher.balance')}{' '}
                  <Typography component="span" color="primary" sx={{ fontWeight: 700 }}>
                    {exactRupees(voucher.balance)}
                  </Typography>{' '}
                  / {exactRupees(voucher.amount)}
                </Hint>
              </RecordCard>
            ))}
          </CardGrid>
        )}
      </Loaded>
      {issuing && <IssueVoucherDialog onIssued={({ id }) => setOpenId(id)} onClose={() => setIssuing(false)} />}
      {openId && <VoucherDialog id={openId} onClose={() => setOpenId(null)} />}
    </>
  );
}
