/*
 * Collects where, what and with which note to count, and starts a stock audit from it. All choices
 * sit in one form held by the dialog, where each narrowing kind of scope has its own field.
 * scopeOf reduces that form to the lists of the current kind, and as long as it gives null the
 * start button stays disabled and a submit does nothing. A successful post hands the new audit's
 * id to onOpen. If the answer is that an audit is already open, a warning offers to open that one
 * through the same callback.
 */
import type { Article } from '@mirvo/domain/api/articles.ts';
import type { AuditScope } from '@mirvo/domain/api/stockAudits.ts';
import { AUDIT_SCOPES, type AuditScopeKind } from '@mirvo/domain/stockops.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import { isApiErrorCode } from '#platform/apiError.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { LocationSelect } from '#topics/footwear/LocationSelect.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { useFailedSaveInView } from '#ui/failedSaves.ts';
import { Hint } from '#ui/Hint.tsx';
import { LeaveButton } from '#ui/LeaveButton.tsx';
import { toOptions } from '#ui/options.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm, type Form } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { pillStyle } from '../kit/StockToolChips.tsx';
import { articleTitle } from '../kit/texts.ts';
import { AUDITS, startAudit } from './api.ts';

/**
 * The form's state rather than the request: racks stays raw text until scopeOf splits it, and
 * articles are kept whole because their chips need a title, though just their ids are sent.
 */
interface Choices {
  locationId: string;
  kind: AuditScopeKind;
  racks: string;
  brandIds: string[];
  categoryIds: string[];
  articles: Article[];
  note: string;
}

/** Null until something is chosen for the kind. */
function scopeOf({ kind, racks, brandIds, categoryIds, articles }: Choices): AuditScope | null {
  // Each key must match the field name AuditScope expects for that kind, since the chosen entry is
  // spread into the result as it stands. Racks may be parted by commas or new lines, and blanks
  // are dropped: "A1, A2,," gives ['A1', 'A2'], while " , " gives an empty list.
  const lists = {
    ALL: {},
    RACK: {
      racks: racks
        .split(/[,\n]/)
        .map((rack) => rack.trim())
        .filter(Boolean),
    },
    BRAND: { brandIds },
    CATEGORY: { categoryIds },
    ARTICLES: { articleIds: articles.map((article) => article.id) },
  };
  // ALL has no lists, and every() on an empty array is true, so it passes at once as { kind: 'ALL'
  // }. BRAND with no ids has one empty list and gives null; with ['b1'] it gives { kind: 'BRAND',
  // brandIds: ['b1'] }.
  const chosen: Record<string, string[]> = lists[kind];
  return Object.values(chosen).every((list) => list.length > 0) ? { kind, ...chosen } : null;
}

/**
 * Closing the dialog goes through start.leave(), and onClose runs only if that returns a truthy
 * value.
 */
export function StartAuditDialog({ onOpen, onClose }: { onOpen: (auditId: string) => unknown; onClose: () => void }) {
  const t = useT();
  const { defaultLocation } = useLookupMasters();
  const form = useForm<Choices>({
    locationId: '',
    kind: 'ALL',
    racks: '',
    brandIds: [],
    categoryIds: [],
    articles: [],
    note: '',
  });
  // An empty string means that no location was picked, so || is needed here; ?? would keep the
  // empty string. The same value is shown in the select and sent, so the person sees the default
  // that will be used.
  const locationId = form.values.locationId || defaultLocation?.id;
  const scope = scopeOf(form.values);
  // The scope comes in as an argument, already checked for null by onSubmit, while location and
  // note are read from the form. The id in the request is supplied by usePosting.
  const start = usePosting(
    (chosen: AuditScope, id) => startAudit({ id, locationId, scope: chosen, note: blankToNull(form.values.note) }),
    {
      inline: true,
      endsForm: true,
      refresh: [AUDITS],
      onSuccess: ({ audit }) => onOpen(audit.id),
    },
  );
  const alert = useFailedSaveInView(start.error);
  // The details are read under this one error code. For another error, or none, this stays
  // undefined and ErrorAlert takes the place of the warning.
  const running = isApiErrorCode(start.error, 'AUDIT_OPEN_EXISTS') ? start.error.details : undefined;

  return (
    <AppDialog
      title={t('stockops.audit.start')}
      onClose={() => start.leave() && onClose()}
      onSubmit={() => scope && void start.run(scope)}
      actions={
        <>
          <LeaveButton posting={start} onLeave={onClose} />
          <Button type="submit" variant="contained" disabled={!scope} loading={start.busy}>
            {t('stockops.audit.startNow')}
          </Button>
        </>
      }
    >
      <LocationSelect {...form.field('locationId')} value={locationId} />
      <ChoiceChips
        label={t('stockops.audit.whatToCount')}
        options={toOptions(AUDIT_SCOPES, (kind) => t(`stockops.audit.scope.${kind}`))}
        {...form.field('kind')}
      />
      <ScopeFields form={form} />
      <TextInput label={t('common.notes')} maxLength={300} {...form.field('note')} />
      <Hint>{t('stockops.audit.startHelp')}</Hint>
      {running ? (
        <Alert
          ref={alert}
          severity="warning"
          action={
            <Button color="inherit" onClick={() => onOpen(String(running.id))}>
              {t('common.open')}
            </Button>
          }
        >
          {t('stockops.audit.alreadyOpen', { number: String(running.number) })}
        </Alert>
      ) : (
        <ErrorAlert error={start.error} />
      )}
    </AppDialog>
  );
}

/**
 * Draws the input that belongs to the current kind and writes to the dialog's own form, so scopeOf
 * sees each change on the next render.
 */
function ScopeFields({ form }: { form: Form<Choices> }) {
  const t = useT();
  const { brands, categories, categoryLabel } = useLookupMasters();
  const { kind, articles } = form.values;
  // Picked articles are excluded from the picker and checked once more in onPick. A double entry
  // would give two chips the same key and send the id twice.
  const listed = articles.map((article) => article.id);

  if (kind === 'ALL') return null;
  if (kind === 'RACK')
    return (
      <TextInput
        autoFocus
        multiline
        label={t('stockops.audit.racks')}
        helperText={t('stockops.audit.racksHelp')}
        {...form.field('racks')}
      />
    );
  if (kind === 'CATEGORY')
    return (
      <TogglingChips
        entries={categories.map((category) => ({ id: category.id, name: categoryLabel(category) }))}
        {...form.field('categoryIds')}
      />
    );
  // Without any brands there is nothing to tick, so brandIds stays as it is; if it is empty, the
  // scope is null and the audit cannot be started with this kind.
  if (kind === 'BRAND')
    return brands.length > 0 ? (
      <TogglingChips entries={brands} {...form.field('brandIds')} />
    ) : (
      <Hint>{t('stockops.audit.noBrands')}</Hint>
    );
  // ARTICLES is the kind left over. Removing a chip compares by object, which works because the
  // chips are drawn from the same array that is filtered.
  return (
    <div>
      <ArticlePicker
        autoFocus
        exclude={listed}
        onPick={(article) => !listed.includes(article.id) && form.set({ articles: [...articles, article] })}
      />
      <ButtonRow sx={{ mt: 1 }}>
        {articles.map((article) => (
          <Chip
            key={article.id}
            label={articleTitle(article)}
            onDelete={() => form.set({ articles: articles.filter((other) => other !== article) })}
          />
        ))}
      </ButtonRow>
    </div>
  );
}

/**
 * Holds no state of its own: value and onChange come from form.field, so the form stays the one
 * place where the ids are kept.
 */
function TogglingChips({
  entries,
  value,
  onChange,
}: {
  entries: { id: string; name: string }[];
  value: string[];
  onChange: (ids: string[]) => void;
}) {
  return (
    <ButtonRow sx={{ mt: 1 }}>
      {entries.map(({ id, name }) => {
        // A click toggles and hands over a new array: with ['a', 'b'], clicking a gives ['b'] and
        // clicking c gives ['a', 'b', 'c'].
        const chosen = value.includes(id);
        return (
          <Chip
            key={id}
            label={name}
            variant="outlined"
            aria-pressed={chosen}
            sx={pillStyle(chosen)}
            onClick={() => onChange(chosen ? value.filter((other) => other !== id) : [...value, id])}
          />
        );
      })}
    </ButtonRow>
  );
}
