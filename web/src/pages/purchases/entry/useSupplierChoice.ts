import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { purchaseSuppliersQuery } from '#topics/suppliers/api.ts';
import type { ChosenSupplier } from '#topics/suppliers/SupplierPicker.tsx';
import { useTypeAhead } from '#ui/typeAhead.ts';

/** The state of a `SupplierPicker`: the supplier of `startId`, once the list holds it, until somebody chooses. */
export function useSupplierChoice(startId: string | null | undefined) {
  const { data: entries, isLoading } = useQuery(purchaseSuppliersQuery);
  // Another one that is typed meanwhile replaces it.
  useTypeAhead(Boolean(startId) && isLoading && 'answer');
  const [chosen, onChange] = useState<ChosenSupplier | null>();
  const first = entries?.find(({ supplier }) => supplier.id === startId)?.supplier ?? null;
  return { value: chosen === undefined ? first : chosen, onChange };
}
