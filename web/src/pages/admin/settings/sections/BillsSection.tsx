/*
 * Edits what a bill carries (paper, language, terms, exchange policy, UPI id), the way WhatsApp
 * messages go out, and the shop's list of bank accounts. The whole section works on one draft from
 * `useEditSettingsKeys`: fields bind to its keys, account rows bind to members of one list entry,
 * and the add button appends to the list through `set`. Validity is worked out from the draft on
 * each render and handed to the frame together with `save`. Bank accounts are the one part with a
 * check of their own here.
 */
import type { BankAccount } from '@mirvo/domain/api/shop.ts';
import { PAPERS } from '@mirvo/domain/print.ts';
import { WHATSAPP_MODES } from '@mirvo/domain/shopSettings.ts';
import Alert from '@mui/material/Alert';
import Divider from '@mui/material/Divider';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { randomUuid } from '#platform/uuid.ts';
import { useEditSettingsKeys, type SectionProps } from '#topics/settings/editSettingsKeys.ts';
import { SettingsHeading } from '#topics/settings/SettingsHint.tsx';
import { SettingsSectionFrame } from '#topics/settings/SettingsSectionFrame.tsx';
import { isTestMode, messagingSettingsQuery } from '#topics/whatsapp/api.ts';
import { cleaned, digits, membersOf, orNull, rowsOf, type Binding } from '#ui/bindings.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { LANGUAGE_OPTIONS } from '#ui/languageOptions.ts';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { AddRowButton, EditableRow, RowBox } from '../controls.tsx';
import { tidyBankAccount } from '../listRules.ts';

/**
 * Reaching this number marks the add button as full. It is no part of `valid`, so it does not stop
 * a list from being saved.
 */
const MAX_ACCOUNTS = 20;

/**
 * The number is optional, so a missing or empty one passes, but a half-typed one does not: "" and
 * "1234" are fine, "12" is an error. The row and the section share this test, so the field marked
 * red is the one that makes the section invalid.
 */
const isLast4Ok = ({ accountLast4 = '' }: BankAccount) => accountLast4.length === 0 || accountLast4.length === 4;

export function BillsSection({ shop, editable }: SectionProps) {
  const t = useT();
  // `tidy` trims names and UPI ids and turns empty optional texts into undefined, so a UPI id of
  // two spaces ends up as no UPI id rather than as blank text.
  const { values, set, field, save } = useEditSettingsKeys(
    shop,
    [
      'invoiceTemplate',
      'invoiceLanguage',
      'invoiceTerms',
      'exchangePolicyText',
      'upiId',
      'bankAccounts',
      'whatsappMode',
    ],
    { tidy: (typed) => ({ bankAccounts: typed.bankAccounts.map(tidyBankAccount) }) },
  );
  // Undefined until the query has data; `isTestMode` is given it as it is, along with the mode
  // still being edited, so the warning follows the draft and not the stored mode.
  const provider = useQuery(messagingSettingsQuery).data?.provider;
  const accounts = values.bankAccounts;
  // The name is trimmed for the test because `tidy` trims it too: a name of spaces would otherwise
  // pass here and end up empty. A shop without accounts is valid, as `every` holds for an empty
  // list.
  const valid = accounts.every((account) => account.name.trim() !== '' && isLast4Ok(account));

  // Account rows are keyed by id and not by place, so removing one from the middle leaves each
  // other row with its own inputs. That is why a new account gets its id at the moment it is
  // added, while its name is still empty and the section therefore invalid.
  return (
    <SettingsSectionFrame title={t('settings.sections.bills')} editable={editable} valid={valid} save={save}>
      <FieldGrid>
        <OptionSelect
          label={t('settings.bills.template')}
          options={toOptions(PAPERS, (paper) => t(`settings.templates.${paper}`))}
          {...field('invoiceTemplate')}
        />
        <OptionSelect label={t('settings.bills.language')} options={LANGUAGE_OPTIONS} {...field('invoiceLanguage')} />
      </FieldGrid>
      <TextInput
        label={t('settings.bills.terms')}
        multiline
        minRows={2}
        maxLength={600}
        {...orNull(field('invoiceTerms'))}
      />
      <TextInput
        label={t('settings.bills.exchangePolicy')}
        helperText={t('settings.bills.exchangePolicyHelp')}
        multiline
        minRows={2}
        maxLength={300}
        {...orNull(field('exchangePolicyText'))}
      />
      <FieldGrid>
        <TextInput
          label={t('settings.bills.upiId')}
          helperText={t('settings.bills.upiHelp')}
          inputMode="email"
          maxLength={80}
          {...cleaned(orNull(field('upiId')), (typed) => typed.trim())}
        />
        <OptionSelect
          label={t('settings.bills.whatsapp')}
          helperText={t(`settings.bills.waHelp.${values.whatsappMode}`)}
          options={toOptions(WHATSAPP_MODES, (mode) => t(`settings.bills.waModes.${mode}`))}
          {...field('whatsappMode')}
        />
      </FieldGrid>
      {isTestMode(values.whatsappMode, provider) && <Alert severity="warning">{t('messages.mode.mockNote')}</Alert>}
      <Divider />
      <SettingsHeading title={t('settings.bills.banksTitle')} hint={t('settings.bills.banksHelp')} />
      {rowsOf(field('bankAccounts')).map(({ remove, ...account }) => (
        <BankAccountRow key={account.value.id} account={account} onRemove={remove} />
      ))}
      <AddRowButton
        label={t('settings.bills.addBank')}
        full={accounts.length >= MAX_ACCOUNTS}
        onClick={() => set({ bankAccounts: [...accounts, { id: randomUuid(), name: '' }] })}
      />
    </SettingsSectionFrame>
  );
}

/**
 * Takes one account as a binding, without the `remove` that `rowsOf` supplied beside it, and
 * splits it into one binding per member. The last four digits are wired by hand instead of spread,
 * so that typed text passes through `digits(4)` before it reaches the draft.
 */
function BankAccountRow({ account, onRemove }: { account: Binding<BankAccount>; onRemove: () => void }) {
  const t = useT();
  const field = membersOf(account);
  return (
    <RowBox>
      <EditableRow onRemove={onRemove}>
        <FieldGrid columns={3} minWidth={160}>
          <TextInput
            label={t('settings.bills.bankName')}
            maxLength={60}
            error={account.value.name.trim() === ''}
            {...field('name')}
          />
          <TextInput
            label={t('settings.bills.last4')}
            inputMode="numeric"
            error={!isLast4Ok(account.value)}
            value={account.value.accountLast4}
            onChange={(typed) => field('accountLast4').onChange(digits(4)(typed))}
          />
          <TextInput label={t('settings.bills.bankUpi')} inputMode="email" maxLength={80} {...field('upiId')} />
        </FieldGrid>
      </EditableRow>
    </RowBox>
  );
}
