import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { purchaseSuppliersQuery } from '#topics/suppliers/api.ts';
import type { ChosenSupplier } from '#topics/suppliers/SupplierPicker.tsx';

/** The state of a `SupplierPicker`: the supplier of `startId`, once the list holds it, until somebody chooses. */
export function useSupplierChoice(startId: string | null | undefined) {
  const { data: entries } = useQuery(purchaseSuppliersQuery);
  const [chosen, onChange] = useState<ChosenSupplier | null>();
  const first = entries?.find(({ supplier }) => supplier.id === startId)?.supplier ?? null;
  /** Whoever types before the list has come means another one. */
  const onType = (text: string) => {
    if (text && !entries) onChange(null);
  };
  return { value: chosen === undefined ? first : chosen, onChange, onType };
}
