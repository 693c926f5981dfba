import type { StageRate } from '@mirvo/domain/api/production/boms.ts';
import type { Karigar } from '@mirvo/domain/api/production/karigars.ts';
import { WORKER_KINDS, type WorkerKind } from '@mirvo/domain/production.ts';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { optionalLabel, stageName, useShopProductionStages } from '#topics/print/production/texts.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { karigarQuery, saveKarigar } from '../api.ts';
import { NotesField } from '../kit/fields.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { SAVING, useInvalidateProduction } from '../kit/saving.tsx';

interface Props {
  /** The worker to edit; without one, a new one is added. */
  karigar?: Karigar;
  startName?: string;
  rates?: readonly StageRate[] | null;
  defaultKind?: WorkerKind;
  onSaved?: (karigar: Karigar) => unknown;
  onClose: () => void;
}

const formOf = (
  defaultKind: WorkerKind,
  startName: string,
  karigar?: Karigar,
  rates?: readonly StageRate[] | null,
) => ({
  name: karigar?.name ?? startName,
  phone: karigar?.phone ?? '',
  kind: WORKER_KINDS.find((kind) => kind === karigar?.kind) ?? defaultKind,
  address: karigar?.address ?? '',
  notes: karigar?.notes ?? '',
  card: Object.fromEntries((rates ?? []).map(({ stage, ratePaise }): [string, number | null] => [stage, ratePaise])),
});

export function KarigarDialog({ karigar, startName = '', rates, defaultKind = 'KARIGAR', onSaved, onClose }: Props) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  const { stages } = useShopProductionStages();
  const invalidateProduction = useInvalidateProduction();
  const form = useForm(() => formOf(defaultKind, startName, karigar, rates));
  const { name, phone, kind, address, notes, card } = form.values;

  async function save() {
    const ownRates = stages.flatMap(({ code }) => {
      const ratePaise = card[code];
      return ratePaise == null ? [] : { stage: code, ratePaise };
    });
    const saved = await saveKarigar({
      id: karigar?.id,
      name: name.trim(),
      kind,
      phone: phone || null,
      address: blankToNull(address),
      notes: blankToNull(notes),
      rates: canSeeProductionCost ? ownRates : undefined,
    });
    // The picker that they were added in finds them in its list.
    await invalidateProduction();
    return saved;
  }

  return (
    <FormDialog
      {...SAVING}
      title={t(karigar ? 'production.karigars.edit' : 'production.karigars.add')}
      canSubmit={name.trim() !== ''}
      onSubmit={save}
      source={
        karigar &&
        form.record(async () => {
          const now = await readAgain(karigarQuery(karigar.id));
          return formOf(defaultKind, startName, now.karigar, now.rates);
        })
      }
      success={t('common.saved')}
      onSuccess={(answer) => onSaved?.(answer.karigar)}
      onClose={onClose}
    >
      <TextInput
        required
        autoFocus={!karigar && !startName}
        label={t('common.name')}
        maxLength={120}
        {...form.field('name')}
      />
      <FieldGrid>
        <PhoneInput mobileOnly autoFocus={startName !== ''} label={t('common.mobile')} {...form.field('phone')} />
        <OptionSelect
          label={t('production.karigars.kind')}
          options={toOptions(WORKER_KINDS, (one) => t(`production.workerKind.${one}`))}
          {...form.field('kind')}
        />
      </FieldGrid>
      <TextInput label={optionalLabel(t('common.address'))} maxLength={300} {...form.field('address')} />
      {canSeeProductionCost && (
        <>
          <div>
            <TwoLines main={<b>{t('production.karigars.rateCard')}</b>} sub={t('production.karigars.rateCardHelp')} />
          </div>
          <FieldGrid columns={3} minWidth={140}>
            {stages.map((stage) => (
              <RupeeField
                key={stage.code}
                label={stageName(stage.code, stage.name)}
                placeholder={stage.ratePaise ? String(stage.ratePaise / 100) : undefined}
                value={card[stage.code]}
                onChange={(rate) => form.set({ card: { ...card, [stage.code]: rate } })}
              />
            ))}
          </FieldGrid>
        </>
      )}
      <NotesField {...form.field('notes')} />
    </FormDialog>
  );
}
