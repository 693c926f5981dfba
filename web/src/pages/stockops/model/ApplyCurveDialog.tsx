/*
 * Applies a size curve to the articles of a brand or category, after showing what would change.
 * The form and the curve's id make up one request, which serves both the preview and the final
 * apply. Submitting stays blocked until a preview has answered with at least one article to
 * change. After applying, the article and reorder queries are refreshed.
 */
import type { CurveApplyPreview, SizeCurve } from '@mirvo/domain/api/stockops.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useT } from '#platform/messages.ts';
import { sizeLabel } from '#topics/footwear/labels.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { useForm } from '#ui/useForm.ts';
import { applyCurve, previewCurve, REORDER } from '../api.ts';
import { ItemHead } from '../kit/cards.tsx';
import { chosenTarget, type Target } from '../kit/filters.ts';
import { usePreview } from '../kit/hooks.ts';
import { articleTitle } from '../kit/texts.ts';
import { CurveTargetFields } from './CurveTargetFields.tsx';

/**
 * Limits the rows drawn in the preview. The apply itself is not bound by it.
 */
const MOST_ROWS_SHOWN = 30;

export function ApplyCurveDialog({ curve, onClose }: { curve: SizeCurve; onClose: () => void }) {
  const t = useT();
  // The target starts as the curve's own, with blanks for a missing brand or category, and the
  // user may change or clear it.
  const form = useForm<Target & { totalMax: number | null; minBp: number | null }>({
    categoryId: curve.categoryId ?? '',
    brandId: curve.brandId ?? '',
    totalMax: 12,
    minBp: 5000,
  });
  const { categoryId, brandId, totalMax, minBp } = form.values;
  // An emptied total becomes 0, which the preview button refuses, while an emptied minimum share
  // goes back to 5000.
  const request = {
    curveId: curve.id,
    ...chosenTarget(form.values),
    totalMax: totalMax ?? 0,
    minBp: minBp ?? 5000,
  };
  // The preview runs when its button is pressed. Its answer also supplies the number on the submit
  // button.
  const { answer, ...preview } = usePreview(request, previewCurve);
  const chosen = Boolean(categoryId || brandId);
  // A curve with a target of its own may be previewed with both fields cleared, under a warning. A
  // curve without one needs a brand or category first, and the preview button stays disabled until
  // then.
  const hasOwn = Boolean(curve.categoryId || curve.brandId);

  return (
    <FormDialog
      title={t('stockops.model.applyTitle', { name: curve.name })}
      submitLabel={answer ? t('stockops.model.applyNow', { count: answer.count }) : t('stockops.model.apply')}
      canSubmit={Boolean(answer?.count)}
      onSubmit={() => applyCurve(request)}
      source={preview.source}
      success={({ count }) => t('stockops.model.applied', { count })}
      refresh={[['article'], REORDER]}
      onClose={onClose}
    >
      <Hint>{t('stockops.model.applyHelp')}</Hint>
      <CurveTargetFields value={form.values} onChange={form.set} />
      <FieldGrid minWidth={140}>
        <IntegerField label={t('stockops.model.totalMax')} min={1} max={999} {...form.field('totalMax')} />
        <PercentField label={t('stockops.model.minShare')} {...form.field('minBp')} />
      </FieldGrid>
      {!chosen && (
        <Alert severity="warning">{t(hasOwn ? 'stockops.model.applyAllWarn' : 'errors.CURVE_TARGET_REQUIRED')}</Alert>
      )}
      <Button
        variant="outlined"
        disabled={!totalMax || !(chosen || hasOwn)}
        loading={preview.busy}
        onClick={preview.run}
      >
        {t('stockops.model.preview')}
      </Button>
      <ErrorAlert error={preview.error} />
      {answer && <PreviewRows {...answer} />}
    </FormDialog>
  );
}

/**
 * Sizes without model stock are skipped, and a row with none at all shows a dash. The sizes are
 * joined by two spaces, which is why the caller sets pre-wrap: otherwise the browser would fold
 * them into one.
 */
function modelStockText({ sizes, modelStock }: CurveApplyPreview['rows'][number]): string {
  return (
    sizes
      .flatMap((size) =>
        modelStock[size] ? `${sizeLabel(size)}: ${modelStock[size].min}–${modelStock[size].max}` : [],
      )
      .join('  ') || '—'
  );
}

/**
 * With 34 rows, 30 are drawn and the hint speaks of 4 more. The count in the alert comes from the
 * answer, not from the rows drawn.
 */
function PreviewRows({ count, rows, skipped }: Awaited<ReturnType<typeof previewCurve>>) {
  const t = useT();
  return (
    <>
      <Alert severity="info">{t('stockops.model.willChange', { count })}</Alert>
      {rows.slice(0, MOST_ROWS_SHOWN).map((row) => (
        <ItemHead
          key={row.articleId}
          title={articleTitle(row)}
          sub={<span style={{ whiteSpace: 'pre-wrap' }}>{modelStockText(row)}</span>}
        />
      ))}
      {rows.length > MOST_ROWS_SHOWN && (
        <Hint>{t('stockops.model.andMore', { count: rows.length - MOST_ROWS_SHOWN })}</Hint>
      )}
      {skipped > 0 && <Hint>{t('stockops.model.skipped', { count: skipped })}</Hint>}
    </>
  );
}
