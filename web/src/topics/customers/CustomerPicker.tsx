import type { Customer } from '@mirvo/domain/api/customers.ts';
import PersonAddAltIcon from '@mui/icons-material/PersonAddAlt';
import Autocomplete from '@mui/material/Autocomplete';
import Button from '@mui/material/Button';
import ListItemText from '@mui/material/ListItemText';
import Stack from '@mui/material/Stack';
import TextField from '@mui/material/TextField';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { useTypedName } from '#ui/useTypedName.ts';
import { customerSearchQuery } from './api.ts';
import { CustomerQuickCreate } from './CustomerQuickCreate.tsx';
import { startingValues } from './startingValues.ts';

/** A caller may preset a customer of whom it knows no more than this. */
type Shown = Pick<Customer, 'id' | 'name'> & { phone?: string | null; city?: string | null };

interface Props {
  value: Shown | null;
  onChange: (customer: Customer | null) => void;
  label?: string;
  required?: boolean;
  autoFocus?: boolean;
}

const labelOf = (customer: Shown) => joinParts(customer.name, customer.phone);

export function CustomerPicker({ value, onChange, label, required, autoFocus }: Props) {
  const t = useT();
  const name = useTypedName(value ? labelOf(value) : undefined);
  const [creating, setCreating] = useState(false);
  const { typed } = name;
  const found = useQuery(customerSearchQuery(typed));
  const customers = found.data ?? [];

  return (
    <Stack direction="row" spacing={1}>
      <Autocomplete<Shown>
        fullWidth
        autoHighlight
        options={customers}
        filterOptions={(options) => options}
        value={value}
        onChange={(_, picked) => onChange(customers.find(({ id }) => id === picked?.id) ?? null)}
        {...name.field}
        isOptionEqualToValue={(one, other) => one.id === other.id}
        getOptionKey={(customer) => customer.id}
        getOptionLabel={labelOf}
        loading={found.isFetching}
        loadingText={t('common.loading')}
        noOptionsText={t('customers.noMatch')}
        renderOption={({ key, ...option }, customer) => (
          <li key={key} {...option}>
            <ListItemText
              primary={<strong>{customer.name}</strong>}
              secondary={joinParts(customer.phone, customer.city)}
              sx={{ my: 0 }}
            />
          </li>
        )}
        renderInput={({ slotProps, ...field }) => (
          <TextField
            {...field}
            slotProps={{ ...slotProps, htmlInput: { ...slotProps.htmlInput, ...name.unread } }}
            label={label ?? t('common.customer')}
            placeholder={t('customers.searchHint')}
            required={required}
            autoFocus={autoFocus}
          />
        )}
      />
      <Button
        variant="outlined"
        aria-label={t('customers.new')}
        sx={{ minWidth: 48, px: 0 }}
        onClick={() => setCreating(true)}
      >
        <PersonAddAltIcon />
      </Button>
      {creating && (
        <CustomerQuickCreate
          onClose={() => setCreating(false)}
          onCreated={(customer) => {
            name.forget();
            onChange(customer);
          }}
          {...startingValues(typed)}
        />
      )}
    </Stack>
  );
}
