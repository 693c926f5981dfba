/*
 * Hands `CancelForReason` the wording for one kind of document, the staff member's edit right and
 * the queries to refresh.
 */
import { useT } from '#platform/messages.ts';
import { CancelForReason } from '#ui/CancelForReason.tsx';
import { WHOLESALE_AND_STOCK } from '../api.ts';
import { useWholesaleRights } from '../frame/rights.ts';

interface Props {
  /**
   * Part of the message keys, so a further kind needs its own `cancel`, `cancelTitle`,
   * `cancelBody` and `cancelled` texts.
   */
  of: 'bill' | 'order' | 'challan';
  number: string;
  onCancel: (reason: string) => Promise<unknown>;
}

/** Cancels a document for a reason; shown only to staff who may edit. */
export function CancelButton({ of, number, onCancel }: Props) {
  const t = useT();
  const { edit } = useWholesaleRights();
  return (
    <CancelForReason
      offered={edit}
      label={t(`wholesale.${of}.cancel`)}
      title={t(`wholesale.${of}.cancelTitle`, { number })}
      body={t(`wholesale.${of}.cancelBody`)}
      onConfirm={onCancel}
      success={t(`wholesale.${of}.cancelled`)}
      refresh={WHOLESALE_AND_STOCK}
    />
  );
}
