/*
 * Asks for the name of a new brand, stores it and hands its id to the caller, so that the article
 * form need not be left.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { mastersQuery } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { addBrand } from '../api.ts';

export function QuickBrandDialog({ onAdded, onClose }: { onAdded: (brandId: string) => void; onClose: () => void }) {
  const t = useT();
  const queryClient = useQueryClient();
  const [name, setName] = useState('');

  async function save() {
    const brand = await addBrand(name.trim());
    // Waits for the masters in use to reload before the id is returned, so that the brand list can
    // already name the brand when the form selects it.
    await queryClient.invalidateQueries(mastersQuery);
    return brand.id;
  }

  return (
    <FormDialog
      compact
      maxWidth="xs"
      title={t('stock.wizard.newBrand')}
      canSubmit={name.trim() !== ''}
      onSubmit={save}
      refresh={[mastersQuery.queryKey]}
      onSuccess={onAdded}
      onClose={onClose}
    >
      <TextInput autoFocus label={t('stock.wizard.brandName')} maxLength={80} value={name} onChange={setName} />
    </FormDialog>
  );
}
