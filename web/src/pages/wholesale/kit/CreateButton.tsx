import { AddButton } from '#ui/AddButton.tsx';
import { useWholesaleRights } from '../frame/rights.ts';

/** A page's main action, shown only to staff who may create. */
export function CreateButton(props: { label: string } & ({ to: string } | { onClick: () => void })) {
  return useWholesaleRights().create && <AddButton variant="contained" {...props} />;
}
