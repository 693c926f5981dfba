/*
 * Lets the user find a customer by typing, or add one on the spot. What is typed drives a search,
 * whose results feed the RecordPicker. The button beside it opens CustomerQuickCreate, started
 * from the typed text, and a customer made there goes to the caller just as a picked one does.
 */
import type { Customer } from '@mirvo/domain/api/customers.ts';
import { mobileDigits } from '@mirvo/domain/identifiers.ts';
import PersonAddAltIcon from '@mui/icons-material/PersonAddAlt';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { RecordPicker } from '#ui/RecordPicker.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { useCursorAfterAdding } from '#ui/useCursorAfterAdding.ts';
import { customerSearchQuery } from './api.ts';
import { CustomerQuickCreate } from './CustomerQuickCreate.tsx';
import { startingValues } from './startingValues.ts';

/** A caller may preset a customer of whom it knows no more than this. */
type Shown = Pick<Customer, 'id' | 'name'> & Partial<Pick<Customer, 'phone' | 'altPhone' | 'city'>>;

interface Props {
  value: Shown | null;
  /**
   * Gets the full record from the current search results, or null when the choice is cleared or
   * its id is not among them.
   */
  onChange: (customer: Customer | null) => void;
  label?: string;
  required?: boolean;
  autoFocus?: boolean;
  whenLeft?: boolean;
}

/**
 * The props not named here go to RecordPicker unchanged.
 */
export function CustomerPicker({ value, onChange, label, ...picker }: Props) {
  const t = useT();
  const [typed, setTyped] = useState('');
  // Null means that the dialog is closed. An empty string opens it with nothing typed, so the
  // check below must compare with null and not test for truth.
  const [newName, setNewName] = useState<string | null>(null);
  const [box, goOn] = useCursorAfterAdding();
  // Spaces at either end do not change the search.
  const found = useQuery(customerSearchQuery(typed.trim()));
  const customers = found.data ?? [];
  // The main numbers of all customers found. Where one customer's second number is another's main
  // number, it is not offered as a name of the former, so that the number points to the one whose
  // main number it is.
  const firstNumbers = customers.map(({ phone }) => phone && mobileDigits(phone));

  return (
    <Stack ref={box} direction="row" spacing={1}>
      <RecordPicker<Shown>
        {...picker}
        value={value}
        onChange={(picked) => onChange(customers.find(({ id }) => id === picked?.id) ?? null)}
        items={customers}
        loading={found.isLoading}
        failure={found.error}
        searched
        onType={setTyped}
        text={(customer) => joinParts(customer.name, customer.phone)}
        names={({ name, phone, altPhone }) => [name, phone, firstNumbers.includes(altPhone) ? null : altPhone]}
        row={({ name, phone, city }) => (
          <div>
            <TwoLines main={<strong>{name}</strong>} sub={joinParts(phone, city)} />
          </div>
        )}
        none={t('customers.noMatch')}
        label={label ?? t('common.customer')}
        placeholder={t('customers.searchHint')}
        adder={(name, tabIndex) => (
          <Button
            tabIndex={tabIndex}
            variant="outlined"
            aria-label={t('customers.new')}
            sx={{ minWidth: 48, px: 0 }}
            // Whoever adds a customer has not left the field, which would choose one of the same name.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => setNewName(name)}
          >
            <PersonAddAltIcon />
          </Button>
        )}
      />
      {newName !== null && (
        <CustomerQuickCreate
          {...startingValues(newName)}
          onCreated={(customer) => {
            // The new customer is handed over directly, since the search results need not hold the
            // record yet.
            onChange(customer);
            goOn();
          }}
          onClose={() => setNewName(null)}
        />
      )}
    </Stack>
  );
}
