/*
 * Shows the unsent bills of ended pairings as a warning, and lets them be sent or dropped.
 * `useLeftBills` supplies the list, and each bill's `booked` and `request` decide which buttons it
 * gets. One button sends all bills that are ready, while a bill that may have been typed in
 * already needs a click of its own. Dropping an unbooked bill goes through a confirmation.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { ApiError } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { useSession } from '#platform/session.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { formatDateTime, joinParts } from '#ui/format.ts';
import { usePosting } from '#ui/usePosting.ts';
import { EntryContents } from './EntryContents.tsx';
import { forgetLeftBill, LEFT_BILLS, sendLeftBills, useLeftBills, type LeftBill } from './leftBills.ts';

/**
 * `useLeftBills` appends the online flag to this key, so as a prefix it covers the lists for both
 * states.
 */
const LISTS = [LEFT_BILLS];

/**
 * `shopName` is undefined when the stored name equals the present shop's. `toISOString` throws on
 * an invalid date, so `createdAt` has to be one that `Date` can read.
 */
const headingOf = ({ shopName, entry: { number, createdAt, amount } }: LeftBill) =>
  joinParts(shopName, number, formatDateTime(new Date(createdAt).toISOString()), formatRupees(amount));

/** Tells of bills that an earlier pairing of this device could not send. Only who is signed in can send or drop them. */
export function LeftBills() {
  const t = useT();
  const bills = useLeftBills();
  const signedIn = useSession(({ tokens }) => tokens !== null);
  // The bill whose confirmation is open, or null. A booked bill skips this step, since the server
  // already holds it.
  const [dropping, setDropping] = useState<LeftBill | null>(null);
  const forget = usePosting(forgetLeftBill, { refresh: LISTS });
  // The count covers booked bills only: of three sent with one refused, it is 2. An unknown
  // outcome ends the run early, and the bills after it stay untried.
  const send = usePosting(sendLeftBills, { refresh: LISTS, success: (count) => t('offline.synced', { count }) });
  // Stands below the hooks, which must run in the same order on every render, also while the list
  // is still undefined.
  if (!bills?.length) return null;
  // Of these, only a person can tell.
  const mayBeTypedIn = ({ request }: LeftBill) => request?.isAnother;
  // A booked bill has no `request`, nor has one whose shop the server doesn't take.
  const ready = bills.filter((bill) => bill.request && !mayBeTypedIn(bill));
  const number = dropping?.entry.number;
  return (
    <Alert severity="warning" sx={{ mb: 2, textAlign: 'start', '& .MuiAlert-message': { flexGrow: 1, minWidth: 0 } }}>
      <b>{t('offline.leftTitle')}</b>
      <br />
      {t('offline.leftHelp')}
      {ready.length > 0 && (
        <Button
          variant="contained"
          disabled={send.busy}
          sx={{ display: 'block', mt: 1 }}
          onClick={() => void send.run(ready)}
        >
          {t('offline.leftSend')}
        </Button>
      )}
      {bills.map((bill) => (
        <Box key={bill.entry.id} component="section" aria-label={bill.entry.number} sx={{ mt: 1.5 }}>
          <b>{headingOf(bill)}</b>
          <EntryContents entry={bill.entry} />
          {bill.booked && <div>{t('offline.booked')}</div>}
          {bill.entry.error && (
            <div>
              <b>{billingErrorText(new ApiError(bill.entry.error, 0, bill.entry.errorDetails ?? undefined))}</b>
            </div>
          )}
          {mayBeTypedIn(bill) && (
            <Button
              size="small"
              color="inherit"
              variant="outlined"
              disabled={send.busy}
              sx={{ mt: 0.5, mr: 1 }}
              onClick={() => void send.run([bill])}
            >
              {t('offline.leftAnother')}
            </Button>
          )}
          {signedIn && (
            <Button
              size="small"
              color="inherit"
              variant="outlined"
              sx={{ mt: 0.5 }}
              onClick={() => (bill.booked ? void forget.run(bill) : setDropping(bill))}
            >
              {t(bill.booked ? 'offline.seen' : 'offline.leftDone')}
            </Button>
          )}
        </Box>
      ))}
      {dropping && (
        <ConfirmDialog
          danger
          title={t('offline.leftDone')}
          body={t('offline.leftDoneBody', { number })}
          onConfirm={() => forgetLeftBill(dropping)}
          refresh={LISTS}
          onClose={() => setDropping(null)}
        />
      )}
    </Alert>
  );
}
