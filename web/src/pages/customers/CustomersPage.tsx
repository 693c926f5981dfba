/*
 * Lists customers by search text and, in shops with a wholesale line, by kind, and lets staff with
 * the right add a new one. Search text and kind live in the page address, so they last when the
 * list is left and returned to by its address. The list query follows the text with a delay, while
 * the rest of the page uses it as typed. A customer created here leads straight on to its own
 * page.
 */
import type { Customer } from '@mirvo/domain/api/customers.ts';
import { CUSTOMER_KINDS, type CustomerKind } from '@mirvo/domain/customers.ts';
import AccountBalanceWalletOutlinedIcon from '@mui/icons-material/AccountBalanceWalletOutlined';
import PersonAddAltIcon from '@mui/icons-material/PersonAddAlt';
import Avatar from '@mui/material/Avatar';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Link, useNavigate } from 'react-router';
import { useDebounceValue } from '#platform/debounce.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { CustomerQuickCreate } from '#topics/customers/CustomerQuickCreate.tsx';
import { startingValues } from '#topics/customers/startingValues.ts';
import { useAddressFilter } from '#ui/address.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { joinParts } from '#ui/format.ts';
import { initialOf } from '#ui/initial.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SearchBox } from '#ui/SearchBox.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { customerListQuery } from './api.ts';

export function CustomersPage() {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const navigate = useNavigate();
  const { can } = useCurrentStaffRights();
  const wholesale = useCurrentShopLines()?.wholesale;
  // Both filters start empty, and an empty kind stands for all customers. CUSTOMER_KINDS is passed
  // along as the set of values for kind in the address.
  const [{ q, kind: chosenKind }, setFilter] = useAddressFilter<{ q: string; kind: CustomerKind | '' }>(
    { q: '', kind: '' },
    { kind: CUSTOMER_KINDS },
  );
  const [creating, setCreating] = useState(false);
  // Without a wholesale line the kind chips are not shown, so a kind left in the address is
  // ignored here. Otherwise the list would be narrowed by a filter nobody could see or clear.
  const kind = wholesale ? chosenKind : '';
  // Only the query waits for the debounced text. The search box keeps the immediate value, so
  // typing stays smooth and doesn't cause a request per key.
  const list = useQuery(customerListQuery(useDebounceValue(q), kind));

  // Used twice, in the page header and in the empty list. Without the create right it is false, so
  // both places show no button.
  const newCustomer = can('customers', 'create') && (
    <Button variant="contained" startIcon={<PersonAddAltIcon />} onClick={() => setCreating(true)}>
      {t('customers.new')}
    </Button>
  );
  // Marks wholesale customers only where the list mixes kinds. Once a kind is chosen, each row
  // would carry the same information as the chip above, so the mark is dropped. In the other cases
  // the result is a falsy value, which is handed to joinParts with the phone and city.
  const wholesaleMark = (customer: Customer) =>
    wholesale && !kind && customer.kind === 'WHOLESALE' && t('customers.kind.WHOLESALE');

  // The empty list has two wordings: no match when a text or kind is set, and no customers yet
  // when neither is. The create dialog is mounted only while creating is true, so each opening
  // begins anew, filled from the current search text and the chosen kind. An empty kind is passed
  // as undefined, which leaves the dialog without a preset one.
  return (
    <>
      <PageHeader
        title={t('customers.title')}
        subtitle={t('customers.listHint')}
        actions={
          <>
            {can('udhaar') && (
              <Button variant="outlined" startIcon={<AccountBalanceWalletOutlinedIcon />} component={Link} to="/udhaar">
                {t('customers.udhaar.title')}
              </Button>
            )}
            {newCustomer}
          </>
        }
      />
      <FilterBar>
        <SearchBox
          autoFocus={!narrow}
          delay={0}
          placeholder={t('customers.searchHint')}
          value={q}
          onChange={(text) => setFilter({ q: text })}
        />
        {wholesale && (
          <FilterChips
            dense
            value={kind}
            onChange={(chosen) => setFilter({ kind: chosen })}
            options={withEmpty(
              t('common.all'),
              toOptions(CUSTOMER_KINDS, (each) => t(`customers.kind.${each}`)),
            )}
          />
        )}
      </FilterBar>
      <Loaded query={list}>
        {(customers) => (
          <ListCard
            empty={<EmptyState title={t(q || kind ? 'customers.noMatch' : 'customers.empty')} action={newCustomer} />}
          >
            {customers.map((customer) => (
              <ListRow
                key={customer.id}
                to={path`/customers/${customer.id}`}
                leading={
                  <Avatar aria-hidden sx={{ bgcolor: THEME_COLOURS.chipFill, color: 'primary.main', fontWeight: 700 }}>
                    {initialOf(customer.name)}
                  </Avatar>
                }
                title={customer.name}
                sub={joinParts(customer.phone, customer.city, wholesaleMark(customer))}
              />
            ))}
          </ListCard>
        )}
      </Loaded>
      {creating && (
        <CustomerQuickCreate
          {...startingValues(q)}
          initialKind={kind || undefined}
          onCreated={({ id }) => void navigate(path`/customers/${id}`)}
          onClose={() => setCreating(false)}
        />
      )}
    </>
  );
}
