/*
 * Previews a size curve drawn from past sales, then saves it under a name. The form values become
 * one request, which runs first with save off to fill the bars and goes out again with save on at
 * submit. The name field and the submit button wait for a preview answer, so a curve can't be
 * stored from here before one has arrived.
 */
import { formatCount } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { CURVES, learnCurve } from '../api.ts';
import { ItemHead } from '../kit/cards.tsx';
import { chosenTarget, NO_TARGET, type Target } from '../kit/filters.ts';
import { usePreview } from '../kit/hooks.ts';
import { CurveTargetFields } from './CurveTargetFields.tsx';
import { SizeShareBars } from './SizeShareBars.tsx';

export function LearnCurveDialog({ onClose }: { onClose: () => void }) {
  const t = useT();
  const { categoryName, brandName } = useLookupMasters();
  const form = useForm<Target & { months: number | null; name: string }>({ ...NO_TARGET, months: 6, name: '' });
  const { categoryId, brandId, months, name } = form.values;
  // An emptied months field counts as 0. The preview button is disabled for null and for 0, so a
  // press never sends that 0.
  const request = { ...chosenTarget(form.values), months: months ?? 0, save: false };
  const { answer: learnt, ...preview } = usePreview(request, learnCurve);
  // Trimming removes the stray space when only one of the two names has text, and the cut keeps to
  // the 60 characters the name field allows. If both are blank, the general footwear text steps
  // in. The result is the placeholder and also the stored name when the typed one is blank.
  const defaultName =
    `${categoryName(categoryId)} ${brandName(brandId)}`.trim().slice(0, 60) || t('stockops.model.allFootwear');

  return (
    <FormDialog
      title={t('stockops.model.learn')}
      submitLabel={t('stockops.model.saveCurve')}
      canSubmit={learnt !== undefined}
      onSubmit={() => learnCurve({ ...request, save: true, name: name.trim() || defaultName })}
      refresh={[CURVES]}
      onClose={onClose}
    >
      <Hint>{t('stockops.model.learnHelp')}</Hint>
      <CurveTargetFields value={form.values} onChange={form.set} />
      <IntegerField label={t('stockops.model.months')} min={1} max={36} {...form.field('months')} />
      <Button variant="outlined" disabled={!months} loading={preview.busy} onClick={preview.run}>
        {t('stockops.model.seeSales')}
      </Button>
      <ErrorAlert error={preview.error} />
      {learnt && (
        <>
          <ItemHead title={t('stockops.model.soldLine', { pairs: formatCount(learnt.pairs), months: learnt.months })} />
          <SizeShareBars shares={learnt.shares} sold={learnt.sold} />
          <TextInput
            label={t('stockops.model.curveName')}
            floatLabel
            placeholder={defaultName}
            maxLength={60}
            {...form.field('name')}
          />
        </>
      )}
    </FormDialog>
  );
}
