import Autocomplete from '@mui/material/Autocomplete';
import Chip from '@mui/material/Chip';
import TextField from '@mui/material/TextField';
import { type KeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { stopTypist } from '#hands/typeAhead.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ColourDot } from '#topics/footwear/ColourDot.tsx';
import { colourLabel } from '#topics/footwear/labels.ts';
import { afterPress } from '#ui/afterPress.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { Hint } from '#ui/Hint.tsx';
import { isPartOf, isSameName, namedIn } from '#ui/names.ts';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { useStable } from '#ui/useStable.ts';
import type { PurchaseEntryBlock } from './entryBlocks.ts';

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
  const firstChip = useRef<HTMLDivElement>(null);
  // By the arrow keys: the mouse may just rest where the list has opened.
  const marked = useRef<string | null>(null);
  const isUsed = (name: string) => block.rows.some((row) => isSameName(row.colour, name));
  const isKnown = (name: string) => block.known.some((known) => isSameName(known.name, name));
  const chips = block.known.filter(({ name }) => !isUsed(name));

  // The pairs that were typed for the article have no row yet.
  const isAsked = autoFocus && chips.length > 0;
  useLayoutEffect(() => {
    if (isAsked) stopTypist();
  }, [isAsked]);
  const narrow = useIsNarrowScreen();
  // Later than the attribute would, since the dialog that made the block hands the cursor back as it closes.
  useEffect(() => {
    // Under a finger, a colour that has the cursor would pass for the chosen one.
    const chip = narrow ? null : firstChip.current;
    if (autoFocus) (isAsked ? chip : input.current)?.focus();
  }, [autoFocus, isAsked, narrow]);

  function add(colour: string) {
    const namesOf = ({ name }: { name: string }) => [name, colourLabel(name)];
    const meant = namedIn(block.known, colour, namesOf) ?? namedIn(colours, colour, namesOf);
    setTyped('');
    onAdd(meant?.name ?? colour);
  }
  const addTyped = useStable(() => add(typed));

  /** The row that comes with the colour takes the cursor, and the pairs that are typed next. */
  function onKeyDown(event: KeyboardEvent) {
    const colour = marked.current ?? typed;
    if (event.key !== 'Tab' || event.shiftKey || !colour.trim()) return;
    event.preventDefault();
    add(colour);
  }

  function press(colour: string) {
    // "Bl" was on the way to Blue. Anything else is added too, as its field was left.
    if (isPartOf(typed, [colour, colourLabel(colour)])) setTyped('');
    onAdd(colour);
  }

  return (
    <ButtonRow>
      <Hint>{t(block.rows.length > 0 ? 'purchases.entry.addColour' : 'purchases.entry.pickColour')}</Hint>
      {chips.map(({ name, hex }, index) => (
        <Chip
          key={name}
          ref={index === 0 ? firstChip : undefined}
          variant="outlined"
          icon={<ColourDot hex={hex ?? colourHex(name)} />}
          label={colourLabel(name)}
          onClick={() => press(name)}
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
        onHighlightChange={(_, colour, reason) => {
          marked.current = reason === 'keyboard' ? colour : null;
        }}
        onClose={() => {
          marked.current = null;
        }}
        onKeyDown={onKeyDown}
        onBlur={() => afterPress(addTyped)}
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
