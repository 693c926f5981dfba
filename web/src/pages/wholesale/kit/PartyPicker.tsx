/*
 * Searches wholesale parties as the user types and hands the chosen one to the caller. The typed
 * text is trimmed and debounced, then goes as `q` to the parties query, whose rows fill a
 * `RecordPicker`. The caller owns the choice: `value`, `onChange` and the flags pass straight
 * through.
 */
import type { PartyRow } from '@mirvo/domain/api/wholesale/parties.ts';
import Box from '@mui/material/Box';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useDebounceValue } from '#platform/debounce.ts';
import { useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { MoneyText } from '#ui/MoneyText.tsx';
import { RecordPicker } from '#ui/RecordPicker.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import { wholesaleQueries } from '../api.ts';

interface Props {
  value: PartyRow | null;
  onChange: (party: PartyRow | null) => void;
  autoFocus?: boolean;
  whenLeft?: boolean;
}

export function PartyPicker(picker: Props) {
  const t = useT();
  // Kept as typed, and trimmed only for the search, so a space at either end starts no new query.
  const [typed, setTyped] = useState('');
  const text = typed.trim();
  const q = useDebounceValue(text, 250);
  const found = useQuery(wholesaleQueries.parties({ q }));
  // Those of an earlier search are not on offer, nor what a party owed then.
  const isCurrent = q === text && !found.isFetching;

  // Until the rows belong to the text now in the box, the list is empty and marked as loading. A
  // debt is printed only above 0, in the alert colour if part of it is overdue.
  return (
    <RecordPicker
      {...picker}
      items={(isCurrent && found.data?.rows) || []}
      loading={!isCurrent || found.isLoading}
      failure={found.error}
      searched
      onType={setTyped}
      text={(party) => party.name}
      names={({ phone }) => [phone]}
      row={({ name, city, phone, outstanding, overdue }) => (
        <Box sx={{ display: 'flex', alignItems: 'center', gap: 1.5, width: '100%', minHeight: 40 }}>
          <Box sx={{ flex: 1 }}>
            <TwoLines main={<b>{name}</b>} sub={joinParts(city, phone)} />
          </Box>
          {outstanding > 0 && (
            <MoneyText value={outstanding} decimals={0} color={overdue > 0 ? THEME_COLOURS.alert : undefined} />
          )}
        </Box>
      )}
      none={t('wholesale.party.noMatch')}
      label={t('wholesale.party.one')}
      placeholder={t('wholesale.party.searchHint')}
    />
  );
}
