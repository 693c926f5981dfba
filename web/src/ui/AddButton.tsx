import AddIcon from '@mui/icons-material/Add';
import Button, { type ButtonProps } from '@mui/material/Button';
import { Link } from 'react-router';

interface Props extends Omit<ButtonProps, 'children'> {
  label: string;
  /** Makes the button a link. */
  to?: string;
}

/** Starts a new record, or adds a row to a form. */
export function AddButton({ label, to, ...button }: Props) {
  return (
    <Button startIcon={<AddIcon />} {...(to && { component: Link, to })} {...button}>
      {label}
    </Button>
  );
}
