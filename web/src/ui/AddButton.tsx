import AddIcon from '@mui/icons-material/Add';
import Button, { type ButtonProps } from '@mui/material/Button';
import type { MouseEvent } from 'react';
import { flushSync } from 'react-dom';
import { Link } from 'react-router';
import { textFieldOf } from '#hands/keyTargets.ts';

interface Props extends Omit<ButtonProps, 'children'> {
  label: string;
  /** Makes the button a link. */
  to?: string;
}

const textFieldsBeside = (button: Element) =>
  [...(button.closest('main, .MuiModal-root')?.querySelectorAll('input:not([aria-hidden])') ?? [])].flatMap(
    (each) => textFieldOf(each) ?? [],
  );

/** Starts a new record, or adds a row to a form, which then takes the cursor. */
export function AddButton({ label, to, onClick, ...button }: Props) {
  function add(event: MouseEvent<HTMLButtonElement>) {
    const { currentTarget } = event;
    const before = new Set(textFieldsBeside(currentTarget));
    flushSync(() => onClick?.(event));
    const added = textFieldsBeside(currentTarget).filter((field) => !before.has(field));
    if (!added.some((field) => field === document.activeElement)) added[0]?.focus();
  }

  return (
    <Button startIcon={<AddIcon />} {...(to && { component: Link, to })} {...button} onClick={onClick && add}>
      {label}
    </Button>
  );
}
