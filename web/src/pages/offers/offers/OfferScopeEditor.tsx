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
  const { type, ids = [] } = value;
  const choice = { ids, onChange: (chosen: string[]) => onChange({ ...value, ids: chosen }) };
  return (
    <>
      <OptionSelect
        label={label}
        value={type}
        onChange={(chosen) => onChange({ type: chosen, ids: [] })}
        options={toOptions(OFFER_SCOPES, (each) => t(`offers.scope.${each}`))}
      />
      {type === 'BRAND' && (
        <MasterChoice label={t('offers.form.brands')} among={masters.brands} nameOf={masters.brandName} {...choice} />
      )}
      {type === 'CATEGORY' && (
        <MasterChoice
          label={t('offers.form.categories')}
          among={masters.categories}
          nameOf={masters.categoryName}
          {...choice}
        />
      )}
      {type === 'SEASON' && (
        <Autocomplete
          multiple
          freeSolo
          autoSelect
          options={masters.seasons}
          value={ids}
          onChange={(_, names) => choice.onChange([...new Set(names.map((name) => name.trim()).filter(Boolean))])}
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

interface MasterChoiceProps extends ChoiceProps {
  label: string;
  among: readonly { id: string }[];
  nameOf: (id: string) => string;
}

function MasterChoice({ label, among, nameOf, ids, onChange }: MasterChoiceProps) {
  const t = useT();
  const options = among.map(({ id }) => id);
  return (
    <Autocomplete
      multiple
      options={options}
      getOptionKey={(id) => id}
      getOptionLabel={nameOf}
      noOptionsText={t('common.noData')}
      value={ids.filter((id) => options.includes(id))}
      onChange={(_, chosen) => onChange(chosen)}
      renderInput={(field) => <TextField {...field} label={label} />}
    />
  );
}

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

function ArticleChip({ id, onDelete }: { id: string; onDelete: () => void }) {
  const { data, isError } = useQuery(articleRunQuery(id));
  const waiting = isError ? '—' : '…';
  return <Chip label={data ? joinParts(data.article.articleNo, data.article.name) : waiting} onDelete={onDelete} />;
}
