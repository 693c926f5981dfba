import Autocomplete from '@mui/material/Autocomplete';
import Chip from '@mui/material/Chip';
import TextField from '@mui/material/TextField';
import { useEffect, useRef, useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ColourDot } from '#topics/footwear/ColourDot.tsx';
import { colourLabel } from '#topics/footwear/labels.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { Hint } from '#ui/Hint.tsx';
import { isSameColour, type PurchaseEntryBlock } from './entryBlocks.ts';

interface Props {
  block: PurchaseEntryBlock;
  autoFocus?: boolean;
  onAdd: (colour: string) => void;
}

export function ColourAdder({ block, autoFocus, onAdd }: Props) {
  const t = useT();
  const { colours, colourHex } = useLookupMasters();
  const [typed, setTyped] = useState('');
  const input = useRef<HTMLInputElement>(null);
  // Later than the attribute would, since the dialog that made the block hands the cursor back as it closes.
  useEffect(() => {
    if (autoFocus) input.current?.focus();
  }, [autoFocus]);

  const isUsed = (name: string) => block.rows.some((row) => isSameColour(row.colour, name));
  const isKnown = (name: string) => block.known.some((known) => isSameColour(known.name, name));
  const chips = block.known.filter(({ name }) => !isUsed(name));

  function add(colour: string) {
    setTyped('');
    onAdd(colour);
  }

  return (
    <ButtonRow>
      <Hint>{t(block.rows.length > 0 ? 'purchases.entry.addColour' : 'purchases.entry.pickColour')}</Hint>
      {chips.map(({ name, hex }) => (
        <Chip
          key={name}
          variant="outlined"
          icon={<ColourDot hex={hex ?? colourHex(name)} />}
          label={colourLabel(name)}
          onClick={() => add(name)}
          sx={{ pl: 0.5 }}
        />
      ))}
      <Autocomplete
        freeSolo
        disableClearable
        sx={{ flex: '1 1 160px', maxWidth: 240 }}
        options={colours.map(({ name }) => name).filter((name) => !isUsed(name) && !isKnown(name))}
        getOptionLabel={colourLabel}
        value=""
        onChange={(_, colour) => add(colour)}
        inputValue={typed}
        onInputChange={(_, text, reason) => reason === 'input' && setTyped(text)}
        onBlur={() => add(typed)}
        renderInput={(params) => (
          <TextField
            {...params}
            size="small"
            inputRef={input}
            label={t(chips.length > 0 ? 'purchases.entry.otherColour' : 'purchases.entry.colourName')}
          />
        )}
      />
    </ButtonRow>
  );
}
