import type { AutocompleteInputChangeReason } from '@mui/material/Autocomplete';
import { useState } from 'react';

/**
 * For an `Autocomplete` that finds one record by its name. A word that has found none stays in the field, for the save to
 * point at: emptied as the field is left, it would be missed by nobody.
 */
export function useTypedName(chosenName: string | undefined) {
  /** None while the field shows what was chosen. */
  const [typed, setTyped] = useState<string | null>(null);
  return {
    typed: typed?.trim() ?? '',
    forget: () => setTyped(null),
    unread: { 'data-unread': typed?.trim() ? true : undefined },
    field: {
      inputValue: typed ?? chosenName ?? '',
      onInputChange(_event: unknown, text: string, reason: AutocompleteInputChangeReason) {
        if (reason === 'input') setTyped(text);
        if (reason === 'selectOption' || reason === 'clear') setTyped(null);
      },
    },
  };
}
