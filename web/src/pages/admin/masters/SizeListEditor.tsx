import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import { useState, type KeyboardEvent } from 'react';
import { useT } from '#platform/messages.ts';
import { SettingsHeading } from '#topics/settings/SettingsHint.tsx';
import type { Binding } from '#ui/bindings.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { addSizes } from './sizeLists.ts';

export function SizeListEditor({ value: sizes, onChange, readOnly }: Binding<string[]> & { readOnly?: boolean }) {
  const t = useT();
  const [typed, setTyped] = useState('');
  const [repeated, setRepeated] = useState(false);

  function add() {
    const added = addSizes(sizes, typed);
    onChange(added.sizes);
    setRepeated(added.repeated);
    setTyped('');
  }

  function addOnKey(event: KeyboardEvent) {
    if (event.key !== 'Enter' && event.key !== ',') return;
    event.preventDefault();
    add();
  }

  function type(text: string) {
    setTyped(text);
    setRepeated(false);
  }

  return (
    <Stack sx={{ gap: 1.5 }}>
      <SettingsHeading title={t('masters.scale.sizes')} />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, '&:empty': { display: 'none' } }}>
        {sizes.map((size) => (
          <Chip
            key={size}
            label={size}
            onDelete={readOnly ? undefined : () => onChange(sizes.filter((other) => other !== size))}
          />
        ))}
      </Box>
      {!readOnly && (
        <Box sx={{ display: 'flex', alignItems: 'flex-start', gap: 1 }}>
          <TextInput
            label={t('masters.scale.addSize')}
            error={repeated}
            helperText={t(repeated ? 'masters.scale.duplicate' : 'masters.scale.addSizeHelp')}
            value={typed}
            onChange={type}
            onKeyDown={addOnKey}
          />
          <Button variant="outlined" disabled={typed.trim() === ''} onClick={add} sx={{ flexShrink: 0 }}>
            {t('common.add')}
          </Button>
        </Box>
      )}
    </Stack>
  );
}
