/*
 * Offers what can be done with a day already closed: printing it on two paper formats, recounting
 * it and reopening it. Each print click requests the print data anew and passes it to the printer
 * helper. Reopening takes two steps, since the button only opens a dialog and the dialog's
 * confirmation sends the request. Where the user goes afterwards is left to the parent's
 * callbacks.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { currentLanguage, useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { printDayClose } from '#topics/print/printSlips.ts';
import { ReportPrintButton } from '#topics/reports/ReportPrintButton.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { formatDate } from '#ui/format.ts';
import { DAY_CLOSE_KEYS, fetchDayClosePrint, reopenDay } from './api.ts';

interface Props {
  date: string;
  /**
   * Doubles as the switch for the recount button: when it is left out no button is drawn, so the
   * parent decides who may recount.
   */
  onRecount?: () => unknown;
  onReopened?: () => unknown;
}

export function ClosedDayActions({ date, onRecount, onReopened }: Props) {
  const t = useT();
  const queryClient = useQueryClient();
  const { can, isOwner } = useCurrentStaffRights();
  // Only the latest closed day can be reopened here. Until the shop has loaded the left side is
  // undefined, which never equals the date, so the button stays hidden.
  const isLastClosed = useCurrentShop().data?.lastDayClosed === date;
  const [asking, setAsking] = useState(false);

  const print = async (paper: 'A4' | 'THERMAL80') =>
    printDayClose(await fetchDayClosePrint(date), { paper, lang: currentLanguage() });

  // The cache is invalidated only after the server has accepted the reopening. A failed request
  // rejects before that step and leaves the cached day as it was.
  async function reopen() {
    await reopenDay(date);
    await Promise.all(DAY_CLOSE_KEYS.map((queryKey) => queryClient.invalidateQueries({ queryKey })));
  }

  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, mt: 2 }}>
      <ReportPrintButton label={t('dayclose.printA4')} onPrint={() => print('A4')} />
      <ReportPrintButton label={t('dayclose.print80')} onPrint={() => print('THERMAL80')} />
      {onRecount && (
        <Button variant="outlined" color="warning" onClick={() => onRecount()}>
          {t('dayclose.recount')}
        </Button>
      )}
      {isOwner && can('daybook', 'edit') && isLastClosed && (
        <Button variant="outlined" color="error" onClick={() => setAsking(true)}>
          {t('dayclose.reopen')}
        </Button>
      )}
      <ConfirmDialog
        danger
        open={asking}
        title={t('dayclose.reopenTitle', { date: formatDate(date) })}
        body={t('dayclose.reopenBody')}
        confirmLabel={t('dayclose.reopen')}
        onConfirm={reopen}
        success={t('dayclose.reopened')}
        refresh={DAY_CLOSE_KEYS}
        onSuccess={onReopened}
        onClose={() => setAsking(false)}
      />
    </Box>
  );
}
