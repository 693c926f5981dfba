import { useT } from '#platform/messages.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import type { FieldProps } from '#ui/TextInput.tsx';
import { bankAccountLabel } from './paymentRows.ts';

interface Props extends FieldProps {
  /** The account's id, or the empty text for none. */
  value: string;
  onChange: (id: string) => void;
}

/** Shows nothing in a shop that keeps no bank accounts. */
export function BankAccountSelect(props: Props) {
  const t = useT();
  const accounts = useCurrentShop().data?.settings.bankAccounts ?? [];
  if (accounts.length === 0) return null;
  const options = accounts.map((account) => ({ value: account.id, label: bankAccountLabel(account) }));
  return <OptionSelect label={t('money.bankAccount')} options={withEmpty(t('common.none'), options)} {...props} />;
}
