/*
 * Shows who a bill or an estimate is for, as a card of name, phone and GSTIN rows, or a walk-in
 * hint when there is no customer.
 */
import type { BillPrintCustomer } from '@mirvo/domain/api/billPrint.ts';
import { useT } from '#platform/messages.ts';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';

interface Props {
  /**
   * Null and undefined both mean a walk-in. Phone and GSTIN may be missing or empty, and their
   * rows then drop out.
   */
  customer: BillPrintCustomer | null | undefined;
}

export function CustomerCard({ customer }: Props) {
  const t = useT();
  return (
    <SectionCard title={t('common.customer')}>
      {customer ? (
        <DefinitionList
          rows={[
            [t('common.name'), customer.name],
            customer.phone && [t('common.mobile'), customer.phone],
            customer.gstin && [t('common.gstin'), customer.gstin],
          ]}
        />
      ) : (
        <Hint>{t('billing.walkIn')}</Hint>
      )}
    </SectionCard>
  );
}
