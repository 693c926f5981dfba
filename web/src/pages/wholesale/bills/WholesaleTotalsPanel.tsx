/*
 * Lists the figures that make up a bill's total, with the total itself set apart below a divider.
 * Nothing is calculated here: the amounts come ready from `figures` and the counts from `packing`,
 * and the code only decides which rows apply.
 */
import type { BillFigures, Packing } from '@mirvo/domain/api/wholesale/bills.ts';
import type { TaxMode } from '@mirvo/domain/billCalculator.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import Divider from '@mui/material/Divider';
import { useT } from '#platform/messages.ts';
import { DefinitionList, type DefinitionRow } from '#ui/DefinitionList.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { Wrap } from '../kit/text.tsx';

interface Props {
  /**
   * The tax mode decides whether tax rows appear at all, and interState decides which ones.
   */
  figures: BillFigures & { taxMode: TaxMode; interState: boolean };
  packing: Packing;
}

export function WholesaleTotalsPanel({ figures, packing }: Props) {
  const t = useT();
  // The field name serves both as the message key and as the key into the figures, so the two must
  // match. `total` is excluded because it is drawn separately.
  const amount = (name: Exclude<keyof BillFigures, 'total'>): DefinitionRow => [
    t(`wholesale.bill.${name}`),
    formatRupees(figures[name]),
  ];
  // Inter-state sales bear IGST alone, while sales within a state split the tax into CGST and
  // SGST. The rows are used only when taxMode is GST. Charges and round-off are tested against 0
  // and not for being positive, so a negative round-off still gets its row.
  const taxes = figures.interState ? [amount('igst')] : [amount('cgst'), amount('sgst')];
  return (
    <>
      <DefinitionList
        figures
        rows={[
          [t('common.pairs'), formatCount(packing.pairs)],
          packing.sets > 0 && [t('wholesale.bill.sets'), packing.sets],
          packing.cartons > 0 && [t('wholesale.bill.cartons'), packing.cartons],
          amount('taxable'),
          ...(figures.taxMode === 'GST' ? taxes : []),
          figures.charges !== 0 && amount('charges'),
          figures.roundOff !== 0 && amount('roundOff'),
        ]}
      />
      <Divider sx={{ my: 1.25 }} />
      <Wrap spread>
        <b>{t('common.total')}</b>
        <MoneyText value={figures.total} bold size={20} />
      </Wrap>
    </>
  );
}
