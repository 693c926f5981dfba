/*
 * Takes down a cheque received from a party. The party comes from the caller or is picked in the
 * dialog, and `cheque` stays null until the needed fields are there, which keeps the submit button
 * off. The cheque's date decides between the post-dated and the ordinary wording.
 */
import type { PartyRow } from '@mirvo/domain/api/wholesale/parties.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { toLatinDigits } from '@mirvo/domain/text.ts';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { wholesaleApi } from '../api.ts';
import { WholesaleDialog } from '../kit/dialogs.tsx';
import { PartyPicker } from '../kit/PartyPicker.tsx';

interface Props {
  /** Without one the dialog asks whose cheque it is. */
  party?: { id: string; name: string };
  onClose: () => void;
}

interface ChequeForm {
  chequeNo: string;
  /**
   * Null while the field is empty.
   */
  amount: number | null;
  bank: string;
  chequeDate: string;
  note: string;
}

export function ChequeEntryDialog({ party, onClose }: Props) {
  const t = useT();
  const [picked, setPicked] = useState<PartyRow | null>(null);
  // The date starts as today, so an untouched form counts as not post-dated.
  const form = useForm<ChequeForm>({ chequeNo: '', amount: null, bank: '', chequeDate: todayIst(), note: '' });
  const { chequeNo, amount, bank, chequeDate, note } = form.values;
  // A party given by the caller goes before a picked one; the picker is not even drawn then.
  const customerId = (party ?? picked)?.id;
  // Compares dates as text, which works while both are written year first. A cheque dated today is
  // not post-dated.
  const postDated = chequeDate > todayIst();
  // Holds the required fields only, and is null if the party or the number is missing or the
  // amount is empty or 0. Bank and note are optional and travel in `texts`.
  const cheque = customerId && chequeNo && amount ? { customerId, chequeNo, amount, chequeDate } : null;
  const texts = { bank: unlessBlank(bank), note: unlessBlank(note) };

  // The cheque number is cleaned in a set order. Digits of other scripts become Latin first, or
  // the filter would drop them; the cut to 20 comes last, so removed signs do not count. "12-34
  // 56" becomes "123456". The first focus goes to the party picker if there is one, otherwise to
  // the number.
  return (
    <WholesaleDialog
      maxWidth="xs"
      title={joinParts(t('wholesale.cheque.add'), party?.name)}
      canSubmit={cheque !== null}
      onSubmit={(id) => cheque && wholesaleApi.chequeAdd({ id, ...cheque, ...texts })}
      success={t(postDated ? 'wholesale.cheque.savedPdc' : 'wholesale.cheque.saved')}
      onClose={onClose}
    >
      {!party && <PartyPicker autoFocus value={picked} onChange={setPicked} />}
      <FieldGrid minWidth={150}>
        <TextInput
          code="keep"
          label={t('wholesale.cheque.no')}
          autoFocus={party !== undefined}
          // Mostly figures, but a draft's may have letters.
          htmlInput={{ inputMode: 'numeric' }}
          value={chequeNo}
          onChange={(typed) =>
            form.set({
              chequeNo: toLatinDigits(typed)
                .replace(/[^0-9A-Za-z]/g, '')
                .slice(0, 20),
            })
          }
        />
        <RupeeField label={t('common.amount')} {...form.field('amount')} />
        <TextInput label={t('wholesale.cheque.bank')} maxLength={80} {...form.field('bank')} />
        <DateField look="around" orToday label={t('wholesale.cheque.date')} {...form.field('chequeDate')} />
      </FieldGrid>
      <TextInput label={t('common.notes')} maxLength={200} {...form.field('note')} />
      <Hint>{t(postDated ? 'wholesale.cheque.pdcHelp' : 'wholesale.cheque.bookedHelp')}</Hint>
    </WholesaleDialog>
  );
}
