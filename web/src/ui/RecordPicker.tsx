import Autocomplete from '@mui/material/Autocomplete';
import type { OutlinedTextFieldProps } from '@mui/material/TextField';
import { type KeyboardEvent, type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useT } from '#platform/messages.ts';
import type { Binding } from './bindings.ts';
import { FinderInput } from './FinderInput.tsx';
import { layerOf } from './keyTargets.ts';
import { isPartOf, namedIn } from './names.ts';
import { goToNextField } from './pressKey.ts';
import { useTypeAhead } from './typeAhead.ts';

type FieldProps = Pick<OutlinedTextFieldProps, 'label' | 'placeholder' | 'required' | 'error' | 'autoFocus'>;

interface Props<Item> extends Binding<Item | null>, FieldProps {
  /** The records on offer. The chosen one stays visible, though it may have left them. */
  items: readonly Item[];
  /** Set while the items are still to come, or are those of an earlier text. */
  loading?: boolean;
  /** Whether `items` are what the server has found for the text. */
  searched?: boolean;
  onType?: (text: string) => void;
  /** What the field shows of a record. */
  text: (item: Item) => string;
  /** What else people type for it. */
  names?: (item: Item) => readonly (string | null | undefined)[];
  row?: (item: Item) => ReactNode;
  none: string;
  /**
   * For a form that opens or clears something with the choice: typing chooses only once the field is left, because
   * "Sona India" passes through "Sona".
   */
  whenLeft?: boolean;
  disabled?: boolean;
}

/**
 * The field that stands for a record. A text that names exactly one chooses it, also when the list comes later; Enter
 * takes that one, or else the first.
 */
export function RecordPicker<Item extends { id: string }>({
  value,
  onChange,
  items,
  loading = false,
  searched = false,
  onType,
  text,
  names = () => [],
  row = text,
  none,
  whenLeft = false,
  disabled,
  ...field
}: Props<Item>) {
  const t = useT();
  /** Null while the field shows the choice. */
  const [typed, setTyped] = useState<string | null>(null);
  const [focused, setFocused] = useState(false);
  const [open, setOpen] = useState(false);
  /** Whether Enter waits for the list. */
  const [entered, setEntered] = useState(false);
  // By the arrow keys: the mouse may just rest where the list has opened.
  const marked = useRef<Item | null>(null);

  const namesOf = (item: Item) => [text(item), ...names(item)];
  const isChoice = typed !== null && value !== null && namedIn([value], typed, namesOf) !== undefined;
  const leftover = typed !== null && typed.trim() !== '' && !isChoice;
  const offered = typed === null || searched ? items : items.filter((item) => isPartOf(typed, namesOf(item)));

  const named = leftover && !loading ? namedIn(items, typed, namesOf) : undefined;
  const first = entered && !loading ? offered[0] : undefined;
  const meant = entered || !whenLeft || !focused ? (named ?? first) : undefined;
  useTypeAhead(loading && leftover && (entered || !focused) && 'answer');
  const take = useEffectEvent(() => {
    if (meant) onChange(meant);
  });
  useEffect(() => take(), [meant?.id]);

  const [shownId, setShownId] = useState(value?.id);
  const isChosenAgain = meant !== undefined && meant.id === value?.id && (entered || !focused);
  if (shownId !== value?.id || isChosenAgain) {
    setShownId(value?.id);
    if (entered || !isChoice || !focused) setTyped(null);
    if (entered) setOpen(false);
    setEntered(false);
  }

  function type(next: string | null) {
    setTyped(next);
    setEntered(false);
    marked.current = null;
    onType?.(next ?? '');
  }

  function choose(item: Item | null) {
    // The text may name it already, which the kit takes for no change.
    if (item) type(null);
    onChange(item);
  }

  function leave(event: KeyboardEvent) {
    const item = marked.current;
    const isFound = item ?? (leftover ? loading || offered.length > 0 : value);
    if (item) flushSync(() => choose(item));
    // To what the choice has brought along, and not beyond it.
    const hasLeft = document.activeElement !== event.target;
    if (!hasLeft && (event.shiftKey || !isFound)) return;
    event.preventDefault();
    if (!hasLeft) goToNextField(true);
  }

  function onKeyDown(event: KeyboardEvent & { defaultMuiPrevented?: boolean }) {
    if (event.key === 'Tab') leave(event);
    if (event.key !== 'Enter' || marked.current || !(leftover || (isChoice && open))) return;
    event.defaultMuiPrevented = true;
    event.preventDefault();
    if (leftover) setEntered(true);
    else setOpen(false);
  }

  return (
    <Autocomplete<Item>
      fullWidth
      autoHighlight
      size="small"
      disabled={disabled}
      options={offered}
      filterOptions={(options) => options}
      value={value}
      onChange={(_, item) => choose(item)}
      inputValue={typed ?? (value ? text(value) : '')}
      onInputChange={(_, next, reason) => {
        if (reason === 'input' || reason === 'clear') type(next);
        // The kit reports no change when the choice is chosen once more.
        if (reason === 'selectOption') type(null);
      }}
      open={open}
      onOpen={() => setOpen(true)}
      onClose={() => {
        marked.current = null;
        setOpen(false);
      }}
      onHighlightChange={(_, item, reason) => {
        marked.current = reason === 'keyboard' ? item : null;
      }}
      onKeyDown={onKeyDown}
      isOptionEqualToValue={(one, other) => one.id === other.id}
      getOptionKey={(item) => item.id}
      getOptionLabel={text}
      loading={loading}
      loadingText={t('common.loading')}
      noOptionsText={none}
      renderOption={({ key, ...option }, item) => (
        <li key={key} {...option}>
          {row(item)}
        </li>
      )}
      renderInput={(params) => (
        <FinderInput
          {...params}
          {...field}
          leftover={leftover}
          awaited={loading}
          onFocus={() => {
            setFocused(true);
            if (!leftover) type(null);
          }}
          onBlur={({ target, relatedTarget }) => {
            // A dialog that opens over the field gives the cursor back.
            if (relatedTarget && layerOf(relatedTarget) !== layerOf(target)) return;
            setFocused(false);
            // Somebody may rename the choice, which the text would then no longer name.
            if (isChoice) setTyped(null);
            if (!loading) setEntered(false);
          }}
        />
      )}
    />
  );
}
