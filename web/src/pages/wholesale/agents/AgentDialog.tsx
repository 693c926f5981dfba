/*
 * Creates or edits a wholesale agent, with one general commission and optional rates by brand.
 * formOf turns an agent, or none, into form values, and save turns those back into a request. For
 * an existing agent the dialog also gets a source that reads the agent list again and puts the
 * record through the same formOf, so both have one shape. Brand rates are an ordered array while
 * edited and become an object only on saving.
 */
import type { WholesaleAgent } from '@mirvo/domain/api/wholesale/money.ts';
import Box from '@mui/material/Box';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import type { NumberFieldProps } from '#ui/DecimalField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { RecordPicker } from '#ui/RecordPicker.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useCursorAfterList } from '#ui/useCursorAfterList.ts';
import { useForm } from '#ui/useForm.ts';
import { wholesaleApi, wholesaleQueries } from '../api.ts';
import { WholesaleDialog } from '../kit/dialogs.tsx';
import { DeleteButton, ShareField } from '../kit/fields.tsx';
import { Wrap } from '../kit/text.tsx';

/**
 * The rate is null from the moment a brand is picked until a number is typed.
 */
type BrandRate = [brandId: string, commissionBp: number | null];

/**
 * `??` keeps a stored commission of 0 or an active of false as it is. With no agent, active starts
 * as true, and since the switch is rendered only for an existing agent, a new one is saved as
 * active.
 */
const formOf = (agent?: WholesaleAgent) => ({
  name: agent?.name ?? '',
  phone: agent?.phone ?? '',
  city: agent?.city ?? '',
  commissionBp: agent?.commissionBp ?? null,
  active: agent?.active ?? true,
  notes: agent?.notes ?? '',
  brandRates: Object.entries(agent?.brandCommission ?? {}).map((rate): BrandRate => rate),
});

export function AgentDialog({ agent, onClose }: { agent?: WholesaleAgent; onClose: () => void }) {
  const t = useT();
  const form = useForm(() => formOf(agent));

  function save() {
    const { name, phone, city, commissionBp, active, notes } = form.values;
    // Rows without a number are left out: [['b1', 250], ['b2', null]] is sent as { b1: 250 }. Only
    // null is tested, so a typed 0 survives as a real rate.
    const rated = form.values.brandRates.filter((rate): rate is [string, number] => rate[1] !== null);
    // The id decides between updating and creating. An empty general commission is sent as 0,
    // unlike an empty brand rate, which is not sent.
    return wholesaleApi.agentSave(agent?.id, {
      name: name.trim(),
      phone: phone || null,
      city: blankToNull(city),
      commissionBp: commissionBp ?? 0,
      brandCommission: Object.fromEntries(rated),
      active,
      notes: blankToNull(notes),
    });
  }

  return (
    <WholesaleDialog
      maxWidth="xs"
      title={t(agent ? 'wholesale.agent.edit' : 'wholesale.agent.add')}
      canSubmit={form.values.name.trim() !== ''}
      onSubmit={save}
      source={
        agent &&
        form.record(async () =>
          formOf(stillThere(await readAgain(wholesaleQueries.agents()), ({ id }) => id === agent.id)),
        )
      }
      success={t('common.saved')}
      onClose={onClose}
    >
      <TextInput autoFocus required label={t('common.name')} maxLength={120} {...form.field('name')} />
      <FieldGrid minWidth={140}>
        <PhoneInput label={t('common.mobile')} {...form.field('phone')} />
        <TextInput label={t('wholesale.party.city')} maxLength={80} {...form.field('city')} />
      </FieldGrid>
      <ShareField
        label={t('wholesale.agent.commission')}
        helperText={t('wholesale.agent.commissionHelp')}
        {...form.field('commissionBp')}
      />
      <BrandRates {...form.field('brandRates')} />
      {agent && <SwitchField label={t('wholesale.agent.active')} {...form.field('active')} />}
      <TextInput label={t('common.notes')} maxLength={300} {...form.field('notes')} />
    </WholesaleDialog>
  );
}

/**
 * A component of its own because it calls a hook, and hooks may not run inside the map callback of
 * BrandRates, where the number of rows changes.
 */
function BrandShare(field: NumberFieldProps) {
  return <ShareField inputRef={useCursorAfterList(field.value === null)} {...field} sx={{ width: 110 }} />;
}

/**
 * The parent form owns the rates; `with`, `toSpliced` and the spread each build a new array, so
 * the old value is never changed in place. The picker is keyed by the number of rates, so adding
 * or deleting a row mounts it afresh, without what was typed in it.
 */
function BrandRates({ value: rates, onChange }: { value: BrandRate[]; onChange: (rates: BrandRate[]) => void }) {
  const t = useT();
  const { brands, brandName } = useLookupMasters();
  // Only brands without a row are offered. That keeps each brand unique, which the row key and the
  // object built in save depend on: a second entry for a brand would overwrite the first.
  const others = brands.filter(({ id }) => rates.every(([brandId]) => brandId !== id));
  if (rates.length === 0 && others.length === 0) return null;
  return (
    <>
      <b>{t('wholesale.agent.brandRates')}</b>
      {rates.map(([brandId, bp], index) => (
        <Wrap key={brandId}>
          <Box sx={{ flex: 1 }}>{brandName(brandId) || '—'}</Box>
          <BrandShare
            aria-label={brandName(brandId)}
            value={bp}
            onChange={(typed) => onChange(rates.with(index, [brandId, typed]))}
          />
          <DeleteButton onClick={() => onChange(rates.toSpliced(index, 1))} />
        </Wrap>
      ))}
      {others.length > 0 && (
        <RecordPicker
          key={rates.length}
          whenLeft
          label={t('wholesale.agent.addBrand')}
          items={others}
          text={(brand) => brand.name}
          none={t('common.none')}
          value={null}
          onChange={(brand) => brand && onChange([...rates, [brand.id, null]])}
        />
      )}
    </>
  );
}
