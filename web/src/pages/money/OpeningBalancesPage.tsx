/*
 * Lets staff enter the cash and bank money that a shop starts from on one date. The saved rows are
 * folded into form values by valuesOf, edited in OpeningForm, and turned back into rows by rowsOf
 * once the person has confirmed the save. The page waits for both the saved balances and the shop
 * before it draws the form, since the starting values come from the first and the list of bank
 * fields from the second.
 */
import type { OpeningBalanceRow, SentOpeningBalance } from '@mirvo/domain/api/accounts.ts';
import type { BankAccount } from '@mirvo/domain/api/shop.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { type FormEvent, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { bankAccountLabel } from '#topics/payments/paymentRows.ts';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { DateField } from '#ui/DateField.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useStoredForm } from '#ui/useStoredForm.ts';
import { openingBalancesQuery, saveOpeningBalances } from './api.ts';

interface Values {
  /**
   * One date serves the whole form: rowsOf writes it on the cash row and on each bank row.
   */
  date: string;
  /**
   * Null means that nothing was typed and gives no row, whereas 0 is an amount and does give one.
   */
  cash: number | null;
  /** By account id; the empty key is the bank money of a shop that lists no accounts. */
  banks: Record<string, number | null>;
}

/**
 * Adds up rows that share a kind and an account, so two CASH rows of 500 and 200 fill the cash
 * field with 700. A field without a saved row stays null or absent instead of turning into 0. The
 * date comes from the first row alone, or is today when nothing has been saved.
 */
function valuesOf(rows: readonly SentOpeningBalance[]): Values {
  const values: Values = { date: rows[0]?.date ?? todayIst(), cash: null, banks: {} };
  for (const { kind, amount, bankAccountId } of rows) {
    // A bank row without an account id goes under the empty key, the same one that the form uses
    // for its single general bank field.
    const key = bankAccountId ?? '';
    if (kind === 'CASH') values.cash = (values.cash ?? 0) + amount;
    else values.banks[key] = (values.banks[key] ?? 0) + amount;
  }
  return values;
}

/**
 * Goes by the keys of the bank fields on screen, not by those in banks, so money kept under
 * another key is not sent. With the keys a and b, cash 500, a at 0 and b empty, the result is a
 * CASH row of 500 and a BANK row of 0 for a.
 */
function rowsOf({ date, cash, banks }: Values, bankKeys: readonly string[]): OpeningBalanceRow[] {
  const rows = [
    { kind: 'CASH' as const, amount: cash, date },
    ...bankKeys.map((key) => ({
      kind: 'BANK' as const,
      amount: banks[key] ?? null,
      date,
      bankAccountId: key || undefined,
    })),
  ];
  // For flatMap an empty array removes the row, while a plain object is kept as it is. Testing the
  // amount here also narrows its type from number or null to number.
  return rows.flatMap(({ amount, ...row }) => (amount === null ? [] : { ...row, amount }));
}

function OpeningForm({ saved, accounts }: { saved: SentOpeningBalance[]; accounts: readonly BankAccount[] }) {
  const t = useT();
  // Without this right the fields are disabled and the save button is not drawn, yet the balances
  // can still be read.
  const readOnly = !useCurrentStaffRights().can('settings', 'edit');
  const queryClient = useQueryClient();
  const narrow = useIsNarrowScreen();
  const form = useStoredForm(valuesOf(saved));
  const [confirming, setConfirming] = useState(false);
  const { banks } = form.values;
  // The keys must match those that valuesOf produces: account ids, or the empty key when the shop
  // lists no accounts.
  const bankRows =
    accounts.length > 0
      ? accounts.map((account) => ({ key: account.id, label: bankAccountLabel(account) }))
      : [{ key: '', label: t('money.opening.bank') }];
  const bankKeys = bankRows.map(({ key }) => key);
  // Finds bank money under a key that has no field, such as the id of an account that the shop
  // does not list. Null and 0 do not count, as leaving them out loses no money.
  const hasOrphan = Object.entries(banks).some(([key, amount]) => amount && !bankKeys.includes(key));

  // Sends nothing yet. It keeps the browser from submitting the form itself and opens the dialog,
  // whose confirmation runs save.
  function submit(event: FormEvent) {
    event.preventDefault();
    setConfirming(true);
  }

  // The order matters: a failed request throws at the first step, so the form is not settled while
  // its values are still unsaved. The saved balances are marked stale before the form settles.
  async function save() {
    await saveOpeningBalances(rowsOf(form.values, bankKeys));
    await queryClient.invalidateQueries(openingBalancesQuery);
    form.settle();
  }

  return (
    <Box sx={{ maxWidth: 560 }}>
      {saved.length > 0 && (
        <Alert severity="info" sx={{ mb: 2 }}>
          {t('money.opening.already')}
        </Alert>
      )}
      <SectionCard>
        <Box component="form" noValidate onSubmit={submit} sx={{ display: 'grid', gap: 2.5, pt: 1 }}>
          <DateField
            look="back"
            orToday={saved.length === 0}
            label={t('money.opening.asAt')}
            helperText={t('money.opening.asAtHelp')}
            disabled={readOnly}
            {...form.field('date')}
          />
          <RupeeField autoFocus={!narrow} label={t('money.opening.cash')} disabled={readOnly} {...form.field('cash')} />
          {bankRows.map(({ key, label }) => (
            <RupeeField
              key={key}
              label={label}
              helperText={key === '' && t('money.opening.bankHelp')}
              disabled={readOnly}
              value={banks[key] ?? null}
              onChange={(amount) => form.set({ banks: { ...banks, [key]: amount } })}
            />
          ))}
          {hasOrphan && <Alert severity="warning">{t('money.opening.orphan')}</Alert>}
          {!readOnly && (
            <Button type="submit" variant="contained" sx={{ justifySelf: 'start' }}>
              {t('money.opening.save')}
            </Button>
          )}
        </Box>
      </SectionCard>
      <ConfirmDialog
        open={confirming}
        title={t('money.opening.confirmTitle')}
        body={t('money.opening.confirmBody')}
        onConfirm={save}
        source={form.record(async () => valuesOf(await readAgain(openingBalancesQuery)))}
        success={t('common.saved')}
        refresh={[['opening'], ['daybook']]}
        onClose={() => setConfirming(false)}
      />
    </Box>
  );
}

export function OpeningBalancesPage() {
  const t = useT();
  const opening = useQuery(openingBalancesQuery);
  const shop = useCurrentShop();
  return (
    <>
      <PageHeader back="/daybook" title={t('money.opening.title')} subtitle={t('money.opening.subtitle')} />
      <Loaded query={opening}>
        {(saved) => (
          <Loaded query={shop}>
            {({ settings }) => <OpeningForm saved={saved} accounts={settings.bankAccounts} />}
          </Loaded>
        )}
      </Loaded>
    </>
  );
}
