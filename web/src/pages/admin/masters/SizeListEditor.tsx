/*
 * Shows a list of sizes as chips and, unless read-only, a box for typing more. The text in the box
 * and the listed sizes are kept by `useTypedItems`, while `addSizes` decides how typed text splits
 * into sizes and whether one is repeated. Enter, a comma and the button all lead to `add`.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import { useState, type KeyboardEvent } from 'react';
import { useT } from '#platform/messages.ts';
import { SettingsHeading } from '#topics/settings/SettingsHint.tsx';
import type { Binding } from '#ui/bindings.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { useTypedItems } from '#ui/useTypedItems.ts';
import { addSizes } from './sizeLists.ts';

export function SizeListEditor({ readOnly, ...field }: Binding<string[]> & { readOnly?: boolean }) {
  const t = useT();
  const entry = useTypedItems(field);
  const { text, listed } = entry;
  const [repeated, setRepeated] = useState(false);

  function add() {
    setRepeated(addSizes(listed, text).repeated);
    entry.add();
  }

  // Cancelling the key keeps the comma out of the box and stops Enter from submitting a form
  // around it.
  function addOnKey(event: KeyboardEvent) {
    if (event.key !== 'Enter' && event.key !== ',') return;
    event.preventDefault();
    add();
  }

  // `addSizes` puts the listed sizes first, so cutting off that many leaves the new ones: 7 listed
  // and "7 8" typed gives 7, 8 and then just 8. The warning about a repeat goes away with the next
  // typing.
  function type(typed: string) {
    entry.type(typed, addSizes(listed, typed).sizes.slice(listed.length));
    setRepeated(false);
  }

  return (
    <Stack sx={{ gap: 1.5 }}>
      <SettingsHeading title={t('masters.scale.sizes')} />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, '&:empty': { display: 'none' } }}>
        {listed.map((size) => (
          <Chip
            key={size}
            label={size}
            onDelete={readOnly ? undefined : () => entry.change(listed.filter((other) => other !== size))}
          />
        ))}
      </Box>
      {!readOnly && (
        <Box sx={{ display: 'flex', alignItems: 'flex-start', gap: 1 }}>
          <TextInput
            label={t('masters.scale.addSize')}
            error={repeated}
            helperText={t(repeated ? 'masters.scale.duplicate' : 'masters.scale.addSizeHelp')}
            value={text}
            onChange={type}
            onKeyDown={addOnKey}
          />
          <Button variant="outlined" disabled={text.trim() === ''} onClick={add} sx={{ flexShrink: 0 }}>
            {t('common.add')}
          </Button>
        </Box>
      )}
    </Stack>
  );
}
