/*
 * Edits what an offer applies to: a scope type and, for brands, categories, seasons or articles,
 * the list of chosen ids. It is a controlled editor: the scope comes in as value, and each change
 * goes out as a whole new scope through onChange. The type select decides which of the pickers is
 * shown, and all of them write to the same ids field.
 */
import { OFFER_SCOPES, type OfferScope } from '@mirvo/domain/offerTerms.ts';
import Autocomplete from '@mui/material/Autocomplete';
import Chip from '@mui/material/Chip';
import TextField from '@mui/material/TextField';
import { useQuery } from '@tanstack/react-query';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { articleRunQuery } from '#topics/footwear/api.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { joinParts } from '#ui/format.ts';
import { ManySelect } from '#ui/ManySelect.tsx';
import { namedIn } from '#ui/names.ts';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';

interface Props {
  label: string;
  value: OfferScope;
  onChange: (scope: OfferScope) => void;
}

/** Edits the type and the ids. A stored scope's exclusions stay for as long as its type does. */
export function OfferScopeEditor({ label, value, onChange }: Props) {
  const t = useT();
  const masters = useLookupMasters();
  const { type } = value;
  const ids = value.ids ?? [];
  // Spreads the current scope first, so a change of ids keeps its other fields. The season and
  // article pickers use this handler, and choiceOf passes it on to the brand and category selects.
  const choice = { ids, onChange: (chosen: string[]) => onChange({ ...value, ids: chosen }) };
  /** Also its own, which may have been switched off since. */
  const choiceOf = (masters: { id: string }[]) => ({
    value: ids,
    onChange: choice.onChange,
    options: [...new Set([...masters.map(({ id }) => id), ...ids])],
  });
  // Prefers the season as the masters hold it and otherwise keeps the typed text, trimmed, so a
  // season unknown to the masters can still be entered.
  const seasonOf = (typed: string) => namedIn(masters.seasons, typed, (name) => [name]) ?? typed.trim();
  // A new type starts a fresh scope with no ids, because brand ids would mean nothing under
  // CATEGORY. For seasons the entries are first normalised, then blanks are dropped and repeats
  // merged: if the masters know no match, "Monsoon" and " Monsoon " end up as one entry.
  return (
    <>
      <OptionSelect
        label={label}
        value={type}
        onChange={(chosen) => onChange({ type: chosen, ids: [] })}
        options={toOptions(OFFER_SCOPES, (each) => t(`offers.scope.${each}`))}
      />
      {type === 'BRAND' && (
        <ManySelect label={t('offers.form.brands')} nameOf={masters.brandName} {...choiceOf(masters.brands)} />
      )}
      {type === 'CATEGORY' && (
        <ManySelect
          label={t('offers.form.categories')}
          nameOf={masters.categoryName}
          {...choiceOf(masters.categories)}
        />
      )}
      {type === 'SEASON' && (
        <Autocomplete
          multiple
          freeSolo
          autoSelect
          options={masters.seasons}
          value={ids}
          onChange={(_, names) => choice.onChange([...new Set(names.map(seasonOf).filter(Boolean))])}
          renderInput={(field) => <TextField {...field} label={t('offers.form.seasons')} />}
        />
      )}
      {type === 'ARTICLE' && <ArticleChoice {...choice} />}
    </>
  );
}

interface ChoiceProps {
  ids: string[];
  onChange: (ids: string[]) => void;
}

/**
 * Articles are picked one at a time and added at the end. The check in onPick keeps an id from
 * entering twice, which would also give two chips the same key.
 */
function ArticleChoice({ ids, onChange }: ChoiceProps) {
  const t = useT();
  return (
    <>
      <ArticlePicker
        label={t('offers.form.addArticle')}
        exclude={ids}
        onPick={({ id }) => !ids.includes(id) && onChange([...ids, id])}
      />
      <ButtonRow>
        {ids.map((id) => (
          <ArticleChip key={id} id={id} onDelete={() => onChange(ids.filter((other) => other !== id))} />
        ))}
      </ButtonRow>
    </>
  );
}

/**
 * A scope stores only article ids, so each chip fetches its own article for the label.
 */
function ArticleChip({ id, onDelete }: { id: string; onDelete: () => void }) {
  const { data, isError } = useQuery(articleRunQuery(id));
  // Stands in for the label until there is data: a dash after a failed request, dots while it
  // runs. The chip can be deleted in either case.
  const waiting = isError ? '—' : '…';
  return <Chip label={data ? joinParts(data.article.articleNo, data.article.name) : waiting} onDelete={onDelete} />;
}
