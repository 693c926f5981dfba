/*
 * Draws a button that either leads to a page or runs a callback, whichever the caller passes.
 */
import AddIcon from '@mui/icons-material/Add';
import Button from '@mui/material/Button';
import { Link } from 'react-router';
import { useWholesaleRights } from '../frame/rights.ts';

/**
 * The `'to' in action` test tells the two apart, so a callback must come without `to`.
 */
type Props = { label: string } & ({ to: string } | { onClick: () => void });

/** A page's main action, shown only to staff who may create. */
export function AddButton({ label, ...action }: Props) {
  const { create } = useWholesaleRights();
  return (
    create && (
      <Button
        variant="contained"
        startIcon={<AddIcon />}
        {...('to' in action ? { component: Link, ...action } : action)}
      >
        {label}
      </Button>
    )
  );
}
