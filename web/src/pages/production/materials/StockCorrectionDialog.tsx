/*
 * Corrects the stock of one raw material, either by a fresh count or by adding or removing a
 * quantity. The form keeps the stock figure it works from beside the typed values, so the expected
 * result can be shown before saving and the figure can be read again from the server. On saving,
 * the chosen mode decides whether a total or a difference is sent.
 */
import type { RawMaterial } from '@mirvo/domain/api/production/materials.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { MATERIAL_ADJUST_REASONS, type MaterialAdjustReason } from '@mirvo/domain/production.ts';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { milliQtyText } from '#topics/print/production/texts.ts';
import { DateField } from '#ui/DateField.tsx';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { useForm } from '#ui/useForm.ts';
import { adjustMaterial, materialQuery } from '../api.ts';
import { MilliQtyField, NotesField } from '../kit/fields.tsx';
import { dateAndNote, SAVING } from '../kit/saving.tsx';

const MODES = ['count', 'add', 'remove'] as const;
/**
 * Choosing a mode sets its usual reason and replaces one picked earlier; the user can still change
 * it afterwards.
 */
const USUAL_REASONS = { count: 'COUNT', add: 'OTHER', remove: 'DAMAGE' } as const;

interface Correction {
  mode: (typeof MODES)[number];
  /**
   * Null means nothing typed yet. That differs from 0, which is a valid count for an empty shelf.
   */
  qty: number | null;
  reason: MaterialAdjustReason;
  note: string;
  date: string;
  /**
   * The stock that the result is worked out from. It is a form value, not read from the prop, so
   * that a newer reading can replace it while the dialog is open.
   */
  stock: number;
}

export function StockCorrectionDialog({ material, onClose }: { material: RawMaterial; onClose: () => void }) {
  const t = useT();
  const form = useForm<Correction>({
    mode: 'count',
    qty: null,
    reason: 'COUNT',
    note: '',
    date: todayIst(),
    stock: material.qtyMilli,
  });
  const { mode, qty, reason, stock } = form.values;
  const { unit } = material;
  // With 10000 in stock and 2500 typed, "count" gives 2500, "add" 12500 and "remove" 7500. Nothing
  // typed gives null, which hides the preview and blocks saving.
  const after = qty === null ? null : { count: qty, add: stock + qty, remove: stock - qty }[mode];

  function save(id: string) {
    const typed = qty ?? 0;
    // A count is sent as the total found, so the difference is not worked out here. The other
    // modes send a signed difference: removing 2500 becomes −2500.
    const change = mode === 'count' ? { countedMilli: typed } : { diffMilli: mode === 'add' ? typed : -typed };
    return adjustMaterial(material.id, { id, ...change, reason, ...dateAndNote(form.values) });
  }

  // Saving is blocked while the result equals the present stock, as there would be nothing to
  // correct. The quantity field is keyed by mode, so a switch mounts it anew and it takes the
  // focus again, while the typed quantity stays in the form.
  return (
    <FormDialog
      {...SAVING}
      maxWidth="xs"
      title={t('production.adjust.title')}
      subtitle={joinParts(material.name, t('production.adjust.inStore', { qty: milliQtyText(stock, unit) }))}
      canSubmit={after !== null && after !== stock}
      onSubmit={save}
      source={form.figures(async () => ({ stock: (await readAgain(materialQuery(material.id))).material.qtyMilli }))}
      success={t('production.adjust.done')}
      onClose={onClose}
    >
      <ToggleChoice
        options={toOptions(MODES, (one) => t(`production.adjust.mode.${one}`))}
        value={mode}
        onChange={(chosen) => form.set({ mode: chosen, reason: USUAL_REASONS[chosen] })}
      />
      <MilliQtyField
        key={mode}
        autoFocus
        label={t(`production.adjust.qty.${mode}`)}
        unit={unit}
        error={after !== null && after < 0}
        helperText={after !== null && t('production.adjust.after', { qty: milliQtyText(after, unit) })}
        {...form.field('qty')}
      />
      <OptionSelect
        label={t('common.reason')}
        options={toOptions(MATERIAL_ADJUST_REASONS, (one) => t(`production.adjust.reason.${one}`))}
        {...form.field('reason')}
      />
      <NotesField maxLength={200} {...form.field('note')} />
      <DateField look="back" orToday label={t('common.date')} max={todayIst()} {...form.field('date')} />
    </FormDialog>
  );
}
