/*
 * Lets the user pick a supplier by name from the purchase suppliers, with a button to add one that
 * is not listed. The typed name passes from the picker to SupplierDialog; once saved there, the
 * new supplier becomes the chosen value and the cursor moves on.
 */
import type { SentSupplier } from '@mirvo/domain/api/suppliers.ts';
import Box from '@mui/material/Box';
import { useQuery } from '@tanstack/react-query';
import { type RefObject, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { joinParts } from '#ui/format.ts';
import { RecordPicker } from '#ui/RecordPicker.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { useCursorAfterAdding } from '#ui/useCursorAfterAdding.ts';
import { purchaseSuppliersQuery } from './api.ts';
import { SupplierDialog } from './SupplierDialog.tsx';

/**
 * The members that a sent supplier and a listed one share, so that a value can come from either a
 * stored record or this list.
 */
export type ChosenSupplier = Pick<SentSupplier, 'id' | 'name' | 'city' | 'phone' | 'gstType' | 'gstin'>;

interface Props {
  value: ChosenSupplier | null;
  onChange: (supplier: ChosenSupplier | null) => void;
  onType?: (text: string) => void;
  disabled?: boolean;
  error?: boolean;
  autoFocus?: boolean;
  whenLeft?: boolean;
  allowAdd?: boolean;
  goOnTo?: RefObject<HTMLElement | null>;
}

/** Finds a supplier of goods by name, or adds the one that is missing. */
export function SupplierPicker({ allowAdd = true, ...picker }: Props) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const list = useQuery(purchaseSuppliersQuery);
  // Null means the dialog is closed. An empty text opens it with a blank name, which is why the
  // check below compares with null instead of testing for truth.
  const [newName, setNewName] = useState<string | null>(null);
  const [box, goOn] = useCursorAfterAdding(picker.goOnTo);
  // Adding needs three things: the caller allows it, the picker is enabled, and the user may
  // create purchases. Otherwise the list can still be used to choose.
  const mayAdd = allowAdd && !picker.disabled && can('purchases', 'create');
  return (
    <Box ref={box} sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'flex-start', gap: 1 }}>
      <RecordPicker
        sx={{ flex: '1 1 200px' }}
        required
        {...picker}
        items={list.data?.map((entry): ChosenSupplier => entry.supplier) ?? []}
        loading={list.isLoading}
        failure={list.error}
        text={(supplier) => supplier.name}
        row={({ name, city, phone }) => (
          <div>
            <TwoLines main={name} sub={joinParts(city, phone)} />
          </div>
        )}
        none={t('purchases.suppliers.none')}
        label={t('purchases.supplier')}
        placeholder={t('purchases.suppliers.pick')}
        adder={(name, tabIndex) =>
          mayAdd && (
            <AddButton
              tabIndex={tabIndex}
              label={t('purchases.suppliers.add')}
              variant="outlined"
              onClick={() => setNewName(name)}
            />
          )
        }
      />
      {newName !== null && (
        <SupplierDialog
          startName={newName}
          onSaved={(supplier) => {
            // The supplier returned by the save is chosen directly, without waiting for the
            // refreshed list to contain it. Only then does the cursor move on.
            picker.onChange(supplier);
            goOn();
          }}
          onClose={() => setNewName(null)}
        />
      )}
    </Box>
  );
}
