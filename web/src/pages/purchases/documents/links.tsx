import AddIcon from '@mui/icons-material/Add';
import Button from '@mui/material/Button';
import MuiLink from '@mui/material/Link';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { t } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import type { DefinitionRow } from '#ui/DefinitionList.tsx';

/** A row of a `DefinitionList` whose value opens a record. */
export const linkRow = (label: string, text: string | null | undefined, to: string): DefinitionRow => [
  label,
  <MuiLink key={to} component={Link} to={to}>
    {text}
  </MuiLink>,
];

export const supplierRow = ({
  supplierId,
  supplierName,
}: {
  supplierId: string;
  supplierName: string;
}): DefinitionRow => linkRow(t('purchases.supplier'), supplierName, path`/suppliers/${supplierId}`);

interface StartProps {
  /** Marks the button that adds to a list, as on every other list. */
  adds?: boolean;
  /** The page that it opens, or what it does. */
  to: string | (() => unknown);
  variant?: 'contained' | 'outlined';
  children: ReactNode;
}

/** Starts a new document, for those who may make one. */
export function StartButton({ to, variant = 'contained', adds, children }: StartProps) {
  const { can } = useCurrentStaffRights();
  if (!can('purchases', 'create')) return null;
  const action = typeof to === 'string' ? { component: Link, to } : { onClick: to };
  return (
    <Button variant={variant} startIcon={adds && <AddIcon />} {...action}>
      {children}
    </Button>
  );
}
