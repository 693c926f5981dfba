/*
 * Offers the moves on a repair job: start, mark ready, tell the customer, deliver and, from a
 * separate button, cancel. The plain moves are posted with usePosting, while delivery and
 * cancellation go through a settling dialog because money may change hands. What useJobOutcome
 * returns is shared by these postings. Marking a job ready can lead straight on to telling the
 * customer, and that message is sent from JobActions, which outlives the small dialog that asks.
 */
import type { RepairJob, RepairJobView } from '@mirvo/domain/api/repair.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { SettleDialog } from '#topics/payments/SettleDialog.tsx';
import { useMakeWhatsAppSender } from '#topics/whatsapp/sending.tsx';
import { WhatsAppButton } from '#topics/whatsapp/WhatsAppButton.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { usePosting } from '#ui/usePosting.ts';
import {
  cancelRepair,
  deliverRepair,
  markRepairReady,
  notifyRepairReady,
  repairJobQuery,
  startRepair,
} from '../api.ts';
import { useJobOutcome } from './useJobOutcome.ts';

/** The next steps of an open job. */
export function JobActions({ job }: { job: RepairJob }) {
  const t = useT();
  const outcome = useJobOutcome();
  const whatsApp = useMakeWhatsAppSender();
  // One state for both dialogs, so at most one of them is open.
  const [dialog, setDialog] = useState<'tell' | 'deliver' | null>(null);
  const { id, status, balance, customerPhone } = job;
  const close = () => setDialog(null);

  // Takes the place of the outcome's own onSuccess for the ready posting, so it has to call that
  // one itself or its work would be lost.
  function offerToTell(view: RepairJobView) {
    outcome.onSuccess(view);
    // Without message parameters in the answer, or without a phone on the job, there is nothing to
    // offer and no dialog opens.
    if (view.messageParams && customerPhone) setDialog('tell');
  }

  const start = usePosting(() => startRepair(id), { ...outcome, success: t('repair.msg.started') });
  // The order matters: onSuccess stands after the spread so that offerToTell overrides the handler
  // from outcome.
  const ready = usePosting(() => markRepairReady(id), {
    ...outcome,
    success: t('repair.msg.ready'),
    onSuccess: offerToTell,
  });
  // The server is told first because its answer supplies the message parameters; if that call
  // fails, nothing is handed to WhatsApp. Only the refresh is taken from outcome, so its onSuccess
  // does not run here.
  const tell = usePosting(async () => whatsApp.send((await notifyRepairReady(id)).messageParams), {
    refresh: outcome.refresh,
  });
  // One flag for all three postings, so a second move cannot be started from these buttons while
  // another is still running.
  const busy = start.busy || ready.busy || tell.busy;

  // The ready button appears for a status other than READY, so a RECEIVED job can skip the start
  // step; it is outlined there because starting is the main move, and filled once the job is
  // IN_WORK. The deliver button names an amount only when the balance is above zero.
  return (
    <div>
      <ButtonRow>
        {status === 'RECEIVED' && (
          <Button variant="contained" disabled={busy} onClick={() => void start.run()}>
            {t('repair.act.start')}
          </Button>
        )}
        {status === 'READY' ? (
          <Button variant="contained" disabled={busy} onClick={() => setDialog('deliver')}>
            {balance > 0
              ? t('repair.act.deliverCollect', { amount: formatRupees(balance, 0) })
              : t('repair.act.deliver')}
          </Button>
        ) : (
          <Button
            variant={status === 'IN_WORK' ? 'contained' : 'outlined'}
            disabled={busy}
            onClick={() => void ready.run()}
          >
            {t('repair.act.ready')}
          </Button>
        )}
        {status === 'READY' && customerPhone && (
          <WhatsAppButton label={t('repair.act.tellReady')} disabled={busy} onClick={() => tell.run()} />
        )}
      </ButtonRow>
      {status === 'READY' && job.notifiedOn && (
        <Hint sx={{ mt: 1 }}>{t('repair.notifiedOn', { date: formatDate(job.notifiedOn) })}</Hint>
      )}
      {dialog === 'tell' && (
        <TellDialog name={job.customerName ?? t('repair.walkIn')} onTell={() => void tell.run()} onClose={close} />
      )}
      {dialog === 'deliver' && <DeliverDialog job={job} onClose={close} />}
      {whatsApp.dialog}
    </div>
  );
}

function TellDialog({ name, onTell, onClose }: { name: string; onTell: () => void; onClose: () => void }) {
  const t = useT();
  // Closes before sending, so the question is gone while the posting runs. The posting belongs to
  // JobActions and is not cut short when this dialog unmounts.
  function tell() {
    onClose();
    onTell();
  }
  return (
    <AppDialog
      compact
      maxWidth="xs"
      title={t('repair.tell.title')}
      onClose={onClose}
      actions={
        <>
          <Button onClick={onClose}>{t('repair.tell.later')}</Button>
          <WhatsAppButton variant="contained" onClick={tell} />
        </>
      }
    >
      <Typography>{t('repair.tell.body', { name })}</Typography>
    </AppDialog>
  );
}

/**
 * The settling dialog gets a positive amount, and the sign of the balance picks the label and the
 * field to send. A balance of 300 posts the rows as payments, -200 is shown as 200 to return and
 * posts them as refund, and 0 posts neither.
 */
function DeliverDialog({ job, onClose }: { job: RepairJob; onClose: () => void }) {
  const t = useT();
  const { id, balance, total, advanceTotal } = job;
  const charges = t('repair.deliverInfo', { total: formatRupees(total), advance: formatRupees(advanceTotal) });
  // amountNow applies the same Math.abs to the job read again. Without it, a job with 200 to
  // return would give 200 as the shown amount and -200 as the current one.
  return (
    <SettleDialog
      {...useJobOutcome()}
      title={t('repair.act.deliver')}
      subtitle={joinParts(job.number, job.customerName)}
      amount={Math.abs(balance)}
      amountNow={async () => Math.abs((await readAgain(repairJobQuery(id))).job.balance)}
      amountLabel={t(balance < 0 ? 'repair.toReturn' : 'repair.balance')}
      info={advanceTotal > 0 && <Typography variant="body2">{charges}</Typography>}
      confirmLabel={t('repair.act.deliverDone')}
      onSubmit={({ payments }) =>
        deliverRepair(id, { ...(balance > 0 && { payments }), ...(balance < 0 && { refund: payments }) })
      }
      success={t('repair.msg.delivered')}
      onClose={onClose}
    />
  );
}

/**
 * Settles against the whole advance held, not the balance. The reason is passed on in either case,
 * while an empty payments list becomes undefined, so a cancellation with no money returned carries
 * no refund rows.
 */
export function CancelJobButton({ job }: { job: RepairJob }) {
  const t = useT();
  const [open, setOpen] = useState(false);
  // The dialog stays mounted and is shown through its open prop, unlike DeliverDialog, which is
  // mounted only while needed.
  return (
    <>
      <Button color="error" onClick={() => setOpen(true)}>
        {t('repair.act.cancel')}
      </Button>
      <SettleDialog
        {...useJobOutcome()}
        open={open}
        danger
        reason
        upTo
        title={t('repair.act.cancel')}
        subtitle={job.number}
        amount={job.advanceTotal}
        amountNow={async () => (await readAgain(repairJobQuery(job.id))).job.advanceTotal}
        amountLabel={t('repair.advanceHeld')}
        info={job.advanceTotal > 0 && <Typography variant="body2">{t('repair.cancelInfo')}</Typography>}
        confirmLabel={t('repair.act.cancelDone')}
        onSubmit={({ payments, reason }) =>
          cancelRepair(job.id, { reason, refund: payments.length > 0 ? payments : undefined })
        }
        success={t('repair.msg.cancelled')}
        onClose={() => setOpen(false)}
      />
    </>
  );
}
