import Link from '@mui/material/Link';
import { useState, type ReactNode } from 'react';

/** A small link that opens and closes something most people never need. */
export function FoldOut({ label, children }: { label: string; children: ReactNode }) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <Link
        component="button"
        type="button"
        variant="body2"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
        sx={{ alignSelf: 'center', py: 0.5 }}
      >
        {label}
      </Link>
      {open && children}
    </>
  );
}
