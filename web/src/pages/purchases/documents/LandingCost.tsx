/*
 * Shows the landing cost of a pair, with the taxable amount beside it if given, to viewers who may
 * see cost.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import { useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { MoneyText } from '#ui/MoneyText.tsx';
import { useCanSeeCost } from '../purchasing.ts';
import { Caption } from './Caption.tsx';

interface Props {
  cost: number | null | undefined;
  taxable?: number | null;
}

export function LandingCost({ cost, taxable }: Props) {
  const t = useT();
  const seeCost = useCanSeeCost();
  if (!seeCost || cost == null) return null;
  // The taxable amount is tested against null, so 0 is still printed.
  return (
    <Caption>
      {t('purchases.entry.landing')}: <MoneyText value={cost} bold />{' '}
      {joinParts(t('purchases.perPair'), taxable != null && `${t('purchases.taxable')} ${formatRupees(taxable)}`)}
    </Caption>
  );
}
