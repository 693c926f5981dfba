import type { SentSupplier } from '@mirvo/domain/api/suppliers.ts';
import Autocomplete from '@mui/material/Autocomplete';
import Box from '@mui/material/Box';
import TextField from '@mui/material/TextField';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { errorMessage, useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { joinParts } from '#ui/format.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import { useTypedName } from '#ui/useTypedName.ts';
import { purchaseSuppliersQuery } from './api.ts';
import { SupplierDialog } from './SupplierDialog.tsx';

export type ChosenSupplier = Pick<SentSupplier, 'id' | 'name' | 'city' | 'phone' | 'gstType'>;

interface Props {
  value: ChosenSupplier | null;
  onChange: (supplier: ChosenSupplier | null) => void;
  label?: string;
  disabled?: boolean;
  error?: boolean;
  autoFocus?: boolean;
  allowAdd?: boolean;
}

/** Finds a supplier of goods by name, or adds the one that is missing. */
export function SupplierPicker({ value, onChange, label, disabled, error, autoFocus, allowAdd = true }: Props) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const list = useQuery(purchaseSuppliersQuery);
  const name = useTypedName(value?.name);
  const [adding, setAdding] = useState(false);
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'flex-start', gap: 1 }}>
      <Autocomplete<ChosenSupplier>
        autoHighlight
        sx={{ flex: '1 1 200px' }}
        disabled={disabled}
        options={list.data?.map((entry) => entry.supplier) ?? []}
        value={value}
        onChange={(_, supplier) => onChange(supplier)}
        {...name.field}
        getOptionKey={(supplier) => supplier.id}
        getOptionLabel={(supplier) => supplier.name}
        isOptionEqualToValue={(one, other) => one.id === other.id}
        loading={list.isLoading}
        loadingText={t('common.loading')}
        noOptionsText={list.error ? errorMessage(list.error) : t('purchases.suppliers.none')}
        renderOption={({ key, ...item }, { name, city, phone }) => (
          <li key={key} {...item}>
            <div>
              <TwoLines main={name} sub={joinParts(city, phone)} />
            </div>
          </li>
        )}
        renderInput={({ slotProps, ...params }) => (
          <TextField
            {...params}
            slotProps={{ ...slotProps, htmlInput: { ...slotProps.htmlInput, ...name.unread } }}
            required
            size="small"
            label={label ?? t('purchases.supplier')}
            placeholder={t('purchases.suppliers.pick')}
            error={error}
            autoFocus={autoFocus}
          />
        )}
      />
      {allowAdd && !disabled && can('purchases', 'create') && (
        <AddButton label={t('purchases.suppliers.add')} variant="outlined" onClick={() => setAdding(true)} />
      )}
      {adding && (
        <SupplierDialog
          startName={name.typed}
          onSaved={(supplier) => {
            name.forget();
            onChange(supplier);
          }}
          onClose={() => setAdding(false)}
        />
      )}
    </Box>
  );
}
