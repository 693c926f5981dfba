/*
 * Lets staff add, edit or delete one family member of a customer. The member is turned into form
 * values by memberForm, edited through useForm, and turned back by memberBody when the dialog is
 * submitted. Saving and deleting run separately but refresh the same queries, and each is held
 * back while a delete is running. The size history below the fields is read-only.
 */
import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import { FAMILY_RELATIONS, MEMBER_GENDERS } from '@mirvo/domain/crm.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { ARTICLE_FITS } from '@mirvo/domain/footwear.ts';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { familyQuery } from '#topics/customers/api.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { CheckField } from '#ui/CheckField.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { DateField } from '#ui/DateField.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { deleteFamilyMember, KIDS_DUE, saveFamilyMember } from './api.ts';
import { isNewSize, memberBody, memberForm } from './memberForm.ts';

interface Props {
  /**
   * Needed even when editing: it names the family list to refresh and to read again, while a save
   * of an existing member goes by the member's own id.
   */
  customerId: string;
  /** None for a new member. */
  member?: FamilyMember;
  onClose: () => void;
}

export function FamilyMemberDialog({ customerId, member, onClose }: Props) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Without a member, memberForm gives blank fields, so one dialog serves both adding and editing.
  const form = useForm(() => memberForm(member));
  const { name, relation, isChild, measuredOn } = form.values;
  // The second key is only a prefix, so it covers the kids-due list both with and without the
  // children already reminded.
  const refresh = [['crm', 'family', customerId], KIDS_DUE];
  // The delete has its own busy flag and its own error, which is shown at the bottom of the
  // dialog. While it runs, saving and closing are blocked, so the dialog stays open to show a
  // failure.
  const removal = usePosting(deleteFamilyMember, {
    inline: true,
    success: t('common.deleted'),
    refresh,
    onSuccess: onClose,
  });

  const today = todayIst();
  // A stored relation outside the standard ones is added at the end, so that its chip can still
  // show as chosen. The Set drops it when it is a standard one already, and a new member gets
  // OTHER in its place.
  const relations = [...new Set([...FAMILY_RELATIONS, member?.relation || 'OTHER'])];
  // SON and DAUGHTER tick the child box. Other choices leave it as it is, so a tick made by hand
  // is never undone by picking a relation.
  const chooseRelation = (chosen: string) =>
    form.set({ relation: chosen, isChild: isChild || chosen === 'SON' || chosen === 'DAUGHTER' });

  // The measuring date shows a value that the form may not hold, which is why value comes after
  // the spread field props. A picked date wins; otherwise the stored date shows while the size is
  // unchanged, and today once it is new. For a member saved as 9C on 1 January, typing 10C
  // switches the shown date to today, yet form.measuredOn stays empty and no date is sent until
  // one is picked.
  return (
    <FormDialog
      title={member?.name ?? t('crm.family.add')}
      canSubmit={name.trim() !== '' && !removal.busy}
      onSubmit={() => saveFamilyMember(customerId, member?.id, memberBody(form.values, member))}
      source={
        member &&
        form.record(async () =>
          memberForm(stillThere(await readAgain(familyQuery(customerId)), ({ id }) => id === member.id)),
        )
      }
      success={t('common.saved')}
      refresh={refresh}
      footer={
        member &&
        can('customers', 'edit') && (
          <Button color="error" loading={removal.busy} onClick={() => void removal.run(member.id)}>
            {t('common.delete')}
          </Button>
        )
      }
      onClose={() => !removal.busy && onClose()}
    >
      <TextInput label={t('common.name')} required autoFocus={!member} maxLength={80} {...form.field('name')} />
      <ChoiceChips
        clearable
        label={t('crm.family.relation')}
        options={toOptions(relations, (each) => translateCodeOrWords('crm.relation', each))}
        value={relation}
        onChange={chooseRelation}
      />
      <CheckField label={t('crm.family.isChild')} {...form.field('isChild')} />
      <FieldGrid minWidth={150}>
        <DateField look="back" label={t('crm.family.dob')} clearable max={today} {...form.field('dob')} />
        <OptionSelect
          label={t('crm.family.wears')}
          options={withEmpty(
            '—',
            toOptions(MEMBER_GENDERS, (each) => t(`footwear.gender.${each}`)),
          )}
          {...form.field('gender')}
        />
        <CapitalsInput label={t('crm.family.sizeUk')} maxLength={10} {...form.field('sizeUk')} />
        <DateField
          look="back"
          label={t('crm.family.measuredOn')}
          max={today}
          {...form.field('measuredOn')}
          value={measuredOn || (!isNewSize(form.values, member) && member?.measuredOn) || today}
        />
      </FieldGrid>
      <ChoiceChips
        clearable
        label={t('crm.family.fit')}
        options={toOptions(ARTICLE_FITS, (each) => t(`crm.fit.${each}`))}
        {...form.field('fit')}
      />
      <TextInput
        label={`${t('common.notes')} (${t('common.optional')})`}
        placeholder={t('crm.family.notesPh')}
        maxLength={200}
        {...form.field('notes')}
      />
      {member && member.history.length > 0 && <SizeHistory history={member.history} />}
      <ErrorAlert error={removal.error} />
    </FormDialog>
  );
}

/**
 * The entry recorded last comes out on top in bold. toReversed makes a copy, because the array
 * belongs to the member held in the query cache and must not be reordered in place. Index keys are
 * enough, as the rows keep no state.
 */
function SizeHistory({ history }: Pick<FamilyMember, 'history'>) {
  const t = useT();
  return (
    <Stack spacing={0.5}>
      <Hint>{t('crm.family.history')}</Hint>
      {history.toReversed().map(({ size, measuredOn, by }, index) => (
        <Typography
          key={index}
          variant="body2"
          sx={{ display: 'flex', justifyContent: 'space-between', gap: 2, fontWeight: index === 0 ? 700 : undefined }}
        >
          <span>{t('crm.family.uk', { size })}</span>
          <span>{joinParts(formatDate(measuredOn), by)}</span>
        </Typography>
      ))}
    </Stack>
  );
}
