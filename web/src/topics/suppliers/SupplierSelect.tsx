import type { SupplierKind } from '@mirvo/domain/suppliers.ts';
import { useT } from '#platform/messages.ts';
import { namedOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { useSupplierChoices } from './supplierChoices.ts';

interface Props {
  value: string | null | undefined;
  /** Gets the supplier's id, or the empty text for none. */
  onChange: (id: string) => void;
  label?: string;
  kind?: SupplierKind;
  required?: boolean;
  autoFocus?: boolean;
}

/** A shop without suppliers of the kind is not asked for one, unless nothing goes on without it. */
export function SupplierSelect({ label, kind = 'SUPPLIER', ...field }: Props) {
  const t = useT();
  const suppliers = useSupplierChoices(kind);
  if (suppliers.length === 0 && !field.value && !field.required) return null;
  return (
    <OptionSelect
      {...field}
      label={label ?? t('crm.supplier')}
      options={withEmpty(t('common.none'), namedOptions(suppliers))}
    />
  );
}
