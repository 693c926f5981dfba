/*
 * Sends the chosen claims to a supplier as one batch, with optional courier details and a note.
 * The supplier comes from the claims where they have one and must otherwise be picked here.
 * ClaimActionDialog makes the call on submit, and printList is handed to it as the success
 * handler, so printing follows only a batch that was made.
 */
import type { Claim } from '@mirvo/domain/api/claims.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { SupplierSelect } from '#topics/suppliers/SupplierSelect.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { sendToSupplier } from '../api.ts';
import { ClaimActionDialog } from '../ClaimActionDialog.tsx';
import { usePrintClaimList } from './usePrintClaimList.ts';

interface Props {
  /** All of one supplier, or all without one. */
  claims: readonly Claim[];
  onClose: () => void;
}

/** Makes the list that goes into the parcel, and prints it. */
export function SendToSupplierDialog({ claims, onClose }: Props) {
  const t = useT();
  const printList = usePrintClaimList();
  // Since the claims share one supplier or have none, the first speaks for all. An empty list
  // gives undefined, hence the optional chaining, and cannot be submitted.
  const [first] = claims;
  // An empty supplierId stands for none and keeps submitting blocked until one is picked.
  const form = useForm({ supplierId: first?.supplierId ?? '', courier: '', lrNo: '', note: '' });
  const { supplierId, courier, lrNo, note } = form.values;
  // Without the seeCost right the value is 0, and the subtitle leaves it out. A claim with no cost
  // counts as 0: costs of 500, none and 300 show as 800.
  const value = useCurrentStaffRights().special('seeCost') ? sumOf(claims, (claim) => claim.cost ?? 0) : 0;
  const request = { supplierId, courier: unlessBlank(courier), lrNo: unlessBlank(lrNo), note: unlessBlank(note) };

  // The focus starts on the first field that needs the user: the supplier select when there is no
  // supplier yet, otherwise the courier.
  return (
    <ClaimActionDialog
      title={t('claims.send.title')}
      subtitle={joinParts(
        first?.supplierName,
        t('claims.send.pairs', { count: claims.length }),
        value > 0 && formatRupees(value),
      )}
      submitLabel={t('claims.send.confirm')}
      canSubmit={supplierId !== '' && claims.length > 0}
      onSubmit={() =>
        sendToSupplier(
          claims.map(({ id }) => id),
          request,
        )
      }
      success={({ batch }) => t('claims.msg.sent', { number: batch.number })}
      onSuccess={printList}
      onClose={onClose}
    >
      {!first?.supplierId && <SupplierSelect autoFocus required {...form.field('supplierId')} />}
      <FieldGrid>
        <TextInput
          autoFocus={Boolean(first?.supplierId)}
          label={t('claims.send.courier')}
          maxLength={60}
          {...form.field('courier')}
        />
        <TextInput code="keep" label={t('claims.send.lrNo')} maxLength={40} {...form.field('lrNo')} />
      </FieldGrid>
      <TextInput label={`${t('common.notes')} (${t('common.optional')})`} maxLength={200} {...form.field('note')} />
    </ClaimActionDialog>
  );
}
