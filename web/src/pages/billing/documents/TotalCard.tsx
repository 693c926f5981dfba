import { formatRupees } from '@mirvo/domain/money.ts';
import { useT } from '#platform/messages.ts';
import { DefinitionList, type DefinitionRow } from '#ui/DefinitionList.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';

type Figure = { label: string; amount: number };

interface Props {
  sale: { gross: number; taxable: number; roundOff: number; total: number };
  /** What was taken off the MRP. Those of 0 are left out. */
  deductions: Figure[];
  /** Null for a sale without GST. */
  taxes: Figure[] | null;
  margin?: number;
}

/** From the MRP of a bill or an estimate down to its total. */
export function TotalCard({ sale, deductions, taxes, margin }: Props) {
  const t = useT();
  const rows: DefinitionRow[] = [
    [t('billing.totals.gross'), formatRupees(sale.gross)],
    ...deductions.map(({ label, amount }): DefinitionRow => amount > 0 && [label, `− ${formatRupees(amount)}`]),
    taxes && [t('billing.totals.taxable'), formatRupees(sale.taxable)],
    ...(taxes ?? []).map(({ label, amount }): DefinitionRow => [label, formatRupees(amount)]),
    sale.roundOff !== 0 && [t('billing.totals.roundOff'), formatRupees(sale.roundOff)],
    [<b key="label">{t('common.total')}</b>, <MoneyText key="total" value={sale.total} bold size={20} />],
    margin !== undefined && [t('billing.totals.margin'), formatRupees(margin)],
  ];
  return (
    <SectionCard title={t('common.total')}>
      <DefinitionList figures rows={rows} />
    </SectionCard>
  );
}
