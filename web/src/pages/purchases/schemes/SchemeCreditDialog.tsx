/*
 * Books a credit received from a supplier against one of its schemes. The form opens with what is
 * still due by the scheme's progress, in rupees, free pairs or both, and the user may change those
 * figures before saving. dueOf works out the opening figures as well as those read again through
 * the dialog's source, so both follow the same rule.
 */
import type { SchemeProgress, SupplierSchemeView } from '@mirvo/domain/api/supplierSchemes.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { bookSchemeCredit, refreshSchemes, schemesQuery } from './api.ts';

/**
 * A positive difference stays as it is; zero or less becomes null, so nothing is proposed for it.
 * With difference 500 and freePairsDifference -2 this gives amount 500 and freePairs null.
 */
const dueOf = ({ difference, freePairsDifference }: SchemeProgress) => ({
  amount: Math.max(0, difference) || null,
  freePairs: Math.max(0, freePairsDifference) || null,
});

export function SchemeCreditDialog({
  view: { scheme, progress, supplierName },
  onClose,
}: {
  view: SupplierSchemeView;
  onClose: () => void;
}) {
  const t = useT();
  const form = useForm({
    ...dueOf(progress),
    creditNoteNo: '',
    date: todayIst(),
    note: '',
  });
  const { amount, freePairs, creditNoteNo, date, note } = form.values;
  // Null and zero figures go out as undefined, so a credit for pairs alone names no amount.
  // canSubmit asks for at least one of the two.
  const credit = {
    amount: amount || undefined,
    freePairs: freePairs || undefined,
    date,
    creditNoteNo: blankToNull(creditNoteNo),
    note: blankToNull(note),
  };
  return (
    <FormDialog
      title={t('purchases.schemes.credit')}
      subtitle={t('purchases.schemes.creditHelp', { name: supplierName })}
      canSubmit={Boolean(amount || freePairs)}
      onSubmit={(id) => bookSchemeCredit(scheme.id, { id, ...credit })}
      source={form.figures(async () => {
        // Asked for by supplier without a status, so the request does not filter out a scheme that
        // was closed in the meantime.
        const schemes = await readAgain(schemesQuery({ supplierId: scheme.supplierId }));
        return dueOf(stillThere(schemes, (view) => view.scheme.id === scheme.id).progress);
      })}
      refresh={refreshSchemes}
      onClose={onClose}
    >
      <FieldGrid>
        <RupeeField autoFocus label={t('purchases.schemes.creditAmount')} {...form.field('amount')} />
        <IntegerField label={t('purchases.schemes.creditPairs')} {...form.field('freePairs')} />
        <TextInput code="keep" label={t('purchases.schemes.creditNo')} maxLength={40} {...form.field('creditNoteNo')} />
        <DateField look="back" orToday label={t('common.date')} {...form.field('date')} />
      </FieldGrid>
      <TextInput label={t('common.notes')} maxLength={200} {...form.field('note')} />
    </FormDialog>
  );
}
