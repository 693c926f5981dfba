import Button, { type ButtonProps } from '@mui/material/Button';
import { tellTotalPending } from '#platform/toast.ts';

interface Props extends ButtonProps {
  /** The total is still being worked out. */
  pending: boolean;
}

/** Saves a total. Switched off until that is known, it would take a press without a word. */
export function TotalButton({ pending, disabled, onClick, ...button }: Props) {
  return (
    <Button
      variant="contained"
      {...button}
      disabled={disabled && !pending}
      aria-disabled={pending || undefined}
      style={{ opacity: pending ? 0.5 : undefined }}
      onClick={(event) => {
        if (!pending) return onClick?.(event);
        // Nor is the form sent, also by Enter.
        event.preventDefault();
        tellTotalPending();
      }}
    />
  );
}
