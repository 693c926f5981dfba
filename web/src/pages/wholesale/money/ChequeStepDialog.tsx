/*
 * Carries out one step in the life of a cheque. Cancelling asks for a reason in a confirm dialog;
 * the other steps share a form with a date, to which a bounce adds a charge and a note. Every path
 * ends in `wholesaleApi.chequeStep` with the cheque's id, the step and the details that suit it.
 */
import type { ChequeRow } from '@mirvo/domain/api/wholesale/money.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import type { ChequeStep } from '@mirvo/domain/wholesale.ts';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { DateField } from '#ui/DateField.tsx';
import { Hint } from '#ui/Hint.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { wholesaleApi } from '../api.ts';
import { DangerDialog, WholesaleDialog } from '../kit/dialogs.tsx';

interface Props {
  cheque: ChequeRow;
  /**
   * Also forms part of the message keys, so a new step needs its title, its button label and its
   * `done` text.
   */
  step: ChequeStep;
  onClose: () => void;
}

interface StepForm {
  date: string;
  /**
   * Null while the field is empty, which a bounce sends as 0.
   */
  charge: number | null;
  note: string;
}

export function ChequeStepDialog({ cheque, step, onClose }: Props) {
  const t = useT();
  // Must stay above the early return for `cancel`, though that branch does not use it: React needs
  // the same hooks to run at every render.
  const form = useForm<StepForm>({ date: todayIst(), charge: null, note: '' });
  const { date, charge, note } = form.values;

  // Sends the reason alone, with no date.
  if (step === 'cancel')
    return (
      <DangerDialog
        requireReason
        title={t('wholesale.cheque.removeTitle', { number: cheque.chequeNo })}
        body={t('wholesale.cheque.removeBody')}
        confirmLabel={t('wholesale.cheque.remove')}
        onConfirm={(reason) => wholesaleApi.chequeStep(cheque.id, step, { reason })}
        success={t('common.saved')}
        onClose={onClose}
      />
    );

  const bounce = step === 'bounce';
  // Charge and note go along only for a bounce; any other step sends `{ date }`. A note left blank
  // passes through `unlessBlank`.
  const request = bounce ? { date, charge: charge ?? 0, note: unlessBlank(note) } : { date };
  // The date field has today as its `max`, since the step is something that has already happened.
  // The deposit hint depends on the cheque's status, not on the step.
  return (
    <WholesaleDialog
      compact
      maxWidth="xs"
      danger={bounce}
      title={t(`wholesale.cheque.${step}Title`)}
      submitLabel={t(`wholesale.cheque.${step}`)}
      onSubmit={() => wholesaleApi.chequeStep(cheque.id, step, request)}
      success={t(`wholesale.cheque.done.${step}`)}
      onClose={onClose}
    >
      <Typography>
        <b>{cheque.chequeNo}</b> · {cheque.customerName} · <b>{formatRupees(cheque.amount)}</b>
      </Typography>
      <DateField look="back" orToday label={t('common.date')} max={todayIst()} {...form.field('date')} />
      {bounce && (
        <>
          <RupeeField
            autoFocus
            label={t('wholesale.cheque.charge')}
            helperText={t('wholesale.cheque.chargeHelp')}
            {...form.field('charge')}
          />
          <TextInput label={t('common.reason')} maxLength={150} {...form.field('note')} />
          <Hint>{t('wholesale.cheque.bounceHelp')}</Hint>
        </>
      )}
      {cheque.status === 'PDC' && <Hint>{t('wholesale.cheque.depositHelp')}</Hint>}
    </WholesaleDialog>
  );
}
