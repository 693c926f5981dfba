import type { PartyRow } from '@mirvo/domain/api/wholesale/parties.ts';
import Autocomplete from '@mui/material/Autocomplete';
import ListItemText from '@mui/material/ListItemText';
import TextField from '@mui/material/TextField';
import { useQuery } from '@tanstack/react-query';
import { useDebounceValue } from '#platform/debounce.ts';
import { useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { MoneyText } from '#ui/MoneyText.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { useTypedName } from '#ui/useTypedName.ts';
import { wholesaleQueries } from '../api.ts';

interface Props {
  value: PartyRow | null;
  onChange: (party: PartyRow | null) => void;
  autoFocus?: boolean;
}

export function PartyPicker({ value, onChange, autoFocus }: Props) {
  const t = useT();
  const name = useTypedName(value?.name);
  const { typed } = name;
  const q = useDebounceValue(typed, 250);
  const found = useQuery({ ...wholesaleQueries.parties({ q }), staleTime: 15_000 });
  // Enter must not choose the first party of an earlier search.
  const current = q === typed && !found.isPlaceholderData;

  return (
    <Autocomplete
      autoHighlight
      options={(current && found.data?.rows) || []}
      filterOptions={(parties) => parties}
      value={value}
      onChange={(_, party) => onChange(party)}
      {...name.field}
      isOptionEqualToValue={(one, other) => one.id === other.id}
      getOptionKey={(party) => party.id}
      getOptionLabel={(party) => party.name}
      loading={!current || found.isFetching}
      loadingText={t('common.loading')}
      noOptionsText={t('wholesale.party.noMatch')}
      renderInput={({ slotProps, ...field }) => (
        <TextField
          {...field}
          slotProps={{ ...slotProps, htmlInput: { ...slotProps.htmlInput, ...name.unread } }}
          autoFocus={autoFocus}
          label={t('wholesale.party.one')}
          placeholder={t('wholesale.party.searchHint')}
        />
      )}
      renderOption={({ key, ...option }, { name, city, phone, outstanding, overdue }) => (
        <li key={key} {...option} style={{ minHeight: 52, gap: 12 }}>
          <ListItemText primary={<b>{name}</b>} secondary={joinParts(city, phone)} sx={{ my: 0 }} />
          {outstanding > 0 && (
            <MoneyText value={outstanding} decimals={0} color={overdue > 0 ? THEME_COLOURS.alert : undefined} />
          )}
        </li>
      )}
    />
  );
}
