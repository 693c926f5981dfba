/*
 * Shows one customer, found by the id in the route: a header with actions, balance cards, the
 * profile and ledger tabs, and the panels that other topics register. A single query supplies the
 * customer and the balances, and they are handed down as props, so header and cards agree with
 * each other. The money and reminder buttons open dialogs that come from hooks and are rendered
 * beside the header. Which buttons appear depends on the person's rights and on the balances.
 */
import type { Customer, CustomerBalances } from '@mirvo/domain/api/customers.ts';
import type { MoneyVoucherKind } from '@mirvo/domain/customers.ts';
import { CUSTOMER_ACCOUNTS } from '@mirvo/domain/journals.ts';
import CallOutlinedIcon from '@mui/icons-material/CallOutlined';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { Suspense } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useRouteId } from '#platform/routes.ts';
import { customerQuery } from '#topics/customers/api.ts';
import { listCustomerPanels } from '#topics/customers/panelRegistry.ts';
import { WhatsAppButton } from '#topics/whatsapp/WhatsAppButton.tsx';
import { useAddressChoice } from '#ui/address.ts';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { KeptTab } from '#ui/KeptTab.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { CustomerLedgerTab } from '../khata/CustomerLedgerTab.tsx';
import { useMakeCustomerMoneyActions } from '../money/useMakeCustomerMoneyActions.tsx';
import { useMakeUdhaarReminder } from '../money/useMakeUdhaarReminder.ts';
import { CustomerProfileCard } from './CustomerProfileCard.tsx';

/**
 * Each value is also the end of a message key under customers.tabs, so a new tab needs its text as
 * well as its content below.
 */
const TABS = ['profile', 'ledger'] as const;

export function CustomerPage() {
  const t = useT();
  const id = useRouteId();
  const view = useQuery(customerQuery(id));
  // The choice lives above Loaded, so the balance cards can switch to the ledger through the same
  // setter as the tab bar.
  const [tab, setTab] = useAddressChoice('tab', TABS, 'profile');

  // The ledger is mounted only while its tab is chosen: its query waits until then, and its
  // account filter starts over at each opening. The registered panels stand below both tabs. Each
  // has its own Suspense, so one that is still loading shows a hint in its own card and leaves the
  // rest of the page visible.
  return (
    <Loaded query={view}>
      {({ customer, balances }) => (
        <>
          <CustomerHeader customer={customer} balances={balances} />
          <BalanceCards balances={balances} onOpen={() => setTab('ledger')} />
          <TabBar value={tab} onChange={setTab} options={toOptions(TABS, (each) => t(`customers.tabs.${each}`))} />
          <KeptTab shown={tab === 'profile'}>
            <CustomerProfileCard customer={customer} />
          </KeptTab>
          {tab === 'ledger' && <CustomerLedgerTab customerId={id} />}
          {listCustomerPanels().map(({ key, title, render }) => (
            <SectionCard key={key} title={t(title)}>
              <Suspense fallback={<Hint>{t('common.loading')}</Hint>}>{render(id)}</Suspense>
            </SectionCard>
          ))}
        </>
      )}
    </Loaded>
  );
}

function CustomerHeader({ customer, balances }: { customer: Customer; balances: CustomerBalances }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const money = useMakeCustomerMoneyActions();
  const reminder = useMakeUdhaarReminder();
  // A positive UDHAAR balance is what the customer owes. At zero or below, neither the receipt
  // button nor the reminder is offered.
  const owes = balances.UDHAAR > 0;
  // Returns a click handler instead of starting at once, so start('RECEIPT') can be given straight
  // to onClick. The dialog gets the balances this header was rendered with.
  const start = (kind: MoneyVoucherKind) => () => money.start(kind, customer, balances);

  // Receipts and advances need the right to create, refunds the right to approve. With UDHAAR 0
  // and ADVANCE 500, a person holding both rights sees the advance and refund buttons but no
  // receipt button. The reminder and the call button also need a phone number.
  const actions = (
    <>
      {can('udhaar', 'create') && owes && (
        <Button variant="contained" onClick={start('RECEIPT')}>
          {t('customers.money.receiveUdhaar')}
        </Button>
      )}
      {can('udhaar', 'create') && (
        <Button variant="outlined" onClick={start('ADVANCE')}>
          {t('customers.money.takeAdvance')}
        </Button>
      )}
      {can('udhaar', 'approve') && (balances.ADVANCE > 0 || balances.CREDIT_NOTE > 0) && (
        <Button variant="outlined" onClick={start('REFUND')}>
          {t('customers.money.refund')}
        </Button>
      )}
      {reminder.canRemind && owes && customer.phone && (
        <WhatsAppButton
          label={t('customers.udhaar.remindShort')}
          onClick={() => reminder.remind(customer, balances.UDHAAR)}
        />
      )}
      {customer.phone && (
        <Button href={`tel:${customer.phone}`} startIcon={<CallOutlinedIcon />}>
          {t('customers.call')}
        </Button>
      )}
    </>
  );
  // The dialogs must stay in the tree here, as the hooks only return them and do not place them on
  // the page.
  return (
    <>
      <PageHeader
        title={customer.name}
        subtitle={joinParts(customer.phone, customer.city)}
        back="/customers"
        actions={actions}
      />
      {money.dialogs}
      {reminder.dialog}
    </>
  );
}

/**
 * Applied only to balances above zero; a card at zero or below takes the default tone.
 */
const BALANCE_TONES = { UDHAAR: 'error', ADVANCE: 'success', CREDIT_NOTE: 'accent' } as const;

/**
 * The credit note card is left out at exactly 0, while the other accounts keep theirs. UDHAAR 900
 * with ADVANCE 0 and CREDIT_NOTE 0 gives an error-toned card, a default one and no third. A click
 * on any card opens the ledger without choosing that card's account.
 */
function BalanceCards({ balances, onOpen }: { balances: CustomerBalances; onOpen: () => void }) {
  const t = useT();
  return (
    <StatGrid>
      {CUSTOMER_ACCOUNTS.filter((account) => account !== 'CREDIT_NOTE' || balances[account] !== 0).map((account) => (
        <StatCard
          key={account}
          label={t(`customers.acc.${account}`)}
          value={<MoneyText value={balances[account]} />}
          tone={balances[account] > 0 ? BALANCE_TONES[account] : 'default'}
          onClick={onOpen}
        />
      ))}
    </StatGrid>
  );
}
