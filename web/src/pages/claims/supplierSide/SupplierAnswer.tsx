/*
 * Records what the supplier answered on a claim. Two buttons open a dialog for acceptance or
 * refusal, and each dialog gathers its own fields and passes the API call to ClaimActionDialog.
 * Acceptance needs an amount only when it is settled by credit; refusal needs a reason and a
 * decision on what becomes of the pair. A dialog is mounted only while it is open, so each opening
 * starts with fresh fields.
 */
import type { Claim } from '@mirvo/domain/api/claims.ts';
import {
  CLAIM_DISPOSALS,
  SUPPLIER_SETTLEMENTS,
  type ClaimDisposal,
  type SupplierSettlement,
} from '@mirvo/domain/claims.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { toOptions } from '#ui/options.ts';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { acceptClaim, rejectClaim } from '../api.ts';
import { ClaimActionDialog } from '../ClaimActionDialog.tsx';

/** For a claim whose pair is with the supplier. */
export function SupplierAnswerButtons({ claim }: { claim: Claim }) {
  const t = useT();
  // One value for both dialogs, so they cannot be open together; null means neither is.
  const [answer, setAnswer] = useState<'accepted' | 'refused' | null>(null);
  const close = () => setAnswer(null);
  return (
    <>
      <Button variant="outlined" color="success" onClick={() => setAnswer('accepted')}>
        {t('claims.act.accepted')}
      </Button>
      <Button variant="outlined" color="error" onClick={() => setAnswer('refused')}>
        {t('claims.act.rejected')}
      </Button>
      {answer === 'accepted' && <SupplierAcceptDialog claim={claim} onClose={close} />}
      {answer === 'refused' && <SupplierRejectDialog claim={claim} onClose={close} />}
    </>
  );
}

interface Props {
  claim: Claim;
  onClose: () => void;
}

function SupplierAcceptDialog({ claim, onClose }: Props) {
  const t = useT();
  // Kept apart from the form, so credit details typed before switching to another settlement are
  // still there on switching back.
  const [mode, setMode] = useState<SupplierSettlement>('CREDIT');
  // The claim's cost is the suggested credit. A null and an undefined cost both start as an empty
  // field; isUnknown below tells the two apart.
  const form = useForm({ amount: claim.cost ?? null, creditNoteNo: '', note: '' });
  const { amount, creditNoteNo, note } = form.values;
  // Where the cost is only hidden from this person, the server knows what an empty amount stands for.
  const isUnknown = claim.cost === null;
  // False for the other settlements, and spreading false adds nothing, so amount and credit note
  // number are then not sent even if they were typed. An emptied amount goes out as undefined.
  const credit = mode === 'CREDIT' && { creditAmount: amount ?? undefined, creditNoteNo: unlessBlank(creditNoteNo) };
  // For a credit the amount decides whether submitting is allowed. With a cost of 800 the field
  // starts at 800 and can be sent, changed or emptied, but 0 is refused. With a cost of null an
  // empty amount is refused as well, and the field is marked as required. Other settlements can be
  // submitted at once.
  return (
    <ClaimActionDialog
      title={t('claims.accept.title')}
      subtitle={joinParts(claim.number, claim.supplierName)}
      canSubmit={!credit || (amount !== 0 && !(isUnknown && amount === null))}
      about={mode}
      onSubmit={() => acceptClaim(claim.id, { mode, ...credit, note: unlessBlank(note) })}
      success={t('common.saved')}
      onClose={onClose}
    >
      <ChoiceChips
        aria-label={t('claims.accept.title')}
        options={toOptions(SUPPLIER_SETTLEMENTS, (way) => t(`claims.accept.${way}`))}
        value={mode}
        onChange={setMode}
      />
      {credit ? (
        <FieldGrid>
          <RupeeField
            autoFocus
            required={isUnknown}
            label={t('claims.accept.amount')}
            error={amount === 0}
            {...form.field('amount')}
          />
          <TextInput code="keep" label={t('claims.accept.cnNo')} maxLength={40} {...form.field('creditNoteNo')} />
        </FieldGrid>
      ) : (
        claim.variantId && (
          <Alert severity="info">{t('claims.accept.replacementHelp', { pair: describePair(claim) })}</Alert>
        )
      )}
      <TextInput label={`${t('common.notes')} (${t('common.optional')})`} maxLength={200} {...form.field('note')} />
    </ClaimActionDialog>
  );
}

/**
 * The reason is tested and sent trimmed, so blanks alone do not enable submitting.
 */
function SupplierRejectDialog({ claim, onClose }: Props) {
  const t = useT();
  const [reason, setReason] = useState('');
  // There is a choice from the start, so the disposal does not hold back submitting; if the chips
  // are left alone, WRITE_OFF is sent.
  const [disposal, setDisposal] = useState<ClaimDisposal>('WRITE_OFF');
  return (
    <ClaimActionDialog
      danger
      title={t('claims.reject.title')}
      subtitle={joinParts(claim.number, claim.supplierName)}
      canSubmit={reason.trim() !== ''}
      onSubmit={() => rejectClaim(claim.id, { reason: reason.trim(), disposal })}
      success={t('common.saved')}
      onClose={onClose}
    >
      <TextInput
        autoFocus
        required
        label={t('claims.reject.reason')}
        maxLength={200}
        value={reason}
        onChange={setReason}
      />
      <ChoiceChips
        label={t('claims.reject.whatNow')}
        options={toOptions(CLAIM_DISPOSALS, (way) => t(`claims.disposal.${way}`))}
        value={disposal}
        onChange={setDisposal}
      />
    </ClaimActionDialog>
  );
}
