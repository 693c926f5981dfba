import type { CreditNoteView } from '@mirvo/domain/api/creditNotes.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useRouteId } from '#platform/routes.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { formatDate, formatDateTime, joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { cancelCreditNote, CHANGED_BY_CREDIT_NOTES, creditNoteQuery } from '../api.ts';
import { exchangeErrorText } from '../exchangeError.ts';
import { ExchangePrintDialog } from '../print/ExchangePrintDialog.tsx';
import { printCreditNote } from '../print/printCreditNote.ts';
import { CreditUseCard, NoteFactsCard, ReturnedPairsCard } from './CreditNoteCards.tsx';

const LIST = '/exchange/credit-notes';

export function CreditNoteDetailPage() {
  const t = useT();
  const options = creditNoteQuery(useRouteId());
  const view = useQuery(options);
  useInvalidateOnSocketEvents({ 'creditNote.cancelled': [options.queryKey], 'creditNote.changed': [options.queryKey] });
  return (
    <Loaded
      query={view}
      errorText={exchangeErrorText}
      errorHeader={<PageHeader title={t('exchange.cn.one')} back={LIST} />}
    >
      {(loaded) => <CreditNoteDetail view={loaded} />}
    </Loaded>
  );
}

function CreditNoteDetail({ view }: { view: CreditNoteView }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [dialog, setDialog] = useState<'print' | 'cancel' | null>(null);
  const [reason, setReason] = useState('');
  const { creditNote: note, exchangeInvoice } = view;
  const { id, number } = note;
  const active = note.status !== 'CANCELLED';
  const mayCancel = active && can('returns', 'create');
  const isSpentOnBill = exchangeInvoice?.status === 'ACTIVE';
  const close = () => setDialog(null);

  return (
    <>
      <PageHeader
        back={LIST}
        title={
          <TitleWithChips title={number}>
            <ToneChip
              tone={active ? 'success' : 'error'}
              label={t(active ? 'exchange.cn.active' : 'exchange.cn.cancelled')}
            />
          </TitleWithChips>
        }
        subtitle={joinParts(t('exchange.cn.one'), formatDate(note.date))}
        actions={
          <>
            <Button variant="contained" startIcon={<PrintOutlinedIcon />} onClick={() => setDialog('print')}>
              {t('common.print')}
            </Button>
            {mayCancel && (
              <Button variant="outlined" color="error" disabled={isSpentOnBill} onClick={() => setDialog('cancel')}>
                {t('exchange.cn.cancel')}
              </Button>
            )}
          </>
        }
      />
      <Stack spacing={1} sx={{ mb: 2, '&:empty': { display: 'none' } }}>
        {!active && (
          <Alert severity="error">
            {t('exchange.cn.cancelledBy', {
              name: note.cancelledByName ?? '—',
              when: formatDateTime(note.cancelledAt),
              reason: note.cancelReason ?? '—',
            })}
          </Alert>
        )}
        {mayCancel && isSpentOnBill && (
          <Alert severity="info">{t('exchange.cn.cancelFirst', { number: exchangeInvoice.number })}</Alert>
        )}
        {active && note.unsettled > 0 && (
          <Alert severity="warning">{t('exchange.cn.unsettled', { amount: formatRupees(note.unsettled) })}</Alert>
        )}
      </Stack>
      <DetailColumns
        aside={
          <>
            <CreditUseCard {...view} />
            <NoteFactsCard {...view} />
          </>
        }
      >
        <ReturnedPairsCard {...view} />
      </DetailColumns>

      {dialog === 'print' && (
        <ExchangePrintDialog
          title={t('exchange.done.printCn')}
          print={(paper, asPdf) => printCreditNote(id, paper, asPdf)}
          onClose={close}
        />
      )}
      <FormDialog
        open={dialog === 'cancel'}
        compact
        danger
        maxWidth="xs"
        title={t('exchange.cn.cancelTitle', { number })}
        submitLabel={t('exchange.cn.cancel')}
        canSubmit={reason.trim() !== ''}
        onSubmit={() => cancelCreditNote(id, reason.trim())}
        success={t('exchange.cn.cancelDone')}
        refresh={CHANGED_BY_CREDIT_NOTES}
        errorText={exchangeErrorText}
        onClose={close}
      >
        <Typography>{t('exchange.cn.cancelBody')}</Typography>
        <TextInput
          autoFocus
          multiline
          minRows={2}
          maxLength={300}
          label={t('common.reason')}
          value={reason}
          onChange={setReason}
        />
      </FormDialog>
    </>
  );
}
