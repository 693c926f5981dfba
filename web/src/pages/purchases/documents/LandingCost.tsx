import { formatRupees } from '@mirvo/domain/money.ts';
import { useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { MoneyText } from '#ui/MoneyText.tsx';
import { Caption } from './Caption.tsx';

export function LandingCost({ cost, taxable }: { cost: number; taxable?: number | null }) {
  const t = useT();
  return (
    <Caption>
      {t('purchases.entry.landing')}: <MoneyText value={cost} bold />{' '}
      {joinParts(t('purchases.perPair'), taxable != null && `${t('purchases.taxable')} ${formatRupees(taxable)}`)}
    </Caption>
  );
}
