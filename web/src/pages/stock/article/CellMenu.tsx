/*
 * Shows the figures of one size and, under them, the actions that its state and the person's
 * rights allow. The menu runs none of these actions itself: a tap hands the action's name to
 * onAction, and the parent decides whether to open a form or post at once. The supplier barcodes
 * sit between the two and work on their own.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import ChevronRightIcon from '@mui/icons-material/ChevronRight';
import Alert from '@mui/material/Alert';
import Card from '@mui/material/Card';
import { tOr, useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { formatDate } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { type CellAction, cellActions, type SizeCell } from './sizeCell.ts';
import { VariantBarcodesDialog } from './VariantBarcodesDialog.tsx';

interface Props {
  size: SizeCell;
  /**
   * Makes the whole card of actions inert, so a second one can't be tapped while the first is
   * being posted. The barcodes section is outside the card and stays usable.
   */
  disabled: boolean;
  onAction: (action: CellAction) => unknown;
}

export function CellMenu({ size: { variantId, cell }, disabled, onAction }: Props) {
  const t = useT();
  // The list can be empty, as for a retired size and a person without the edit right. The card is
  // then left out instead of drawn empty.
  const actions = cellActions(cell, useCurrentStaffRights());
  const pairs = (count: number) => t('footwear.pairs', { count });
  return (
    <>
      <DefinitionList
        rows={[
          [t('stock.cell.good'), pairs(cell.qty)],
          cell.damaged > 0 && [t('footwear.marks.damaged'), pairs(cell.damaged)],
          cell.seconds > 0 && [t('footwear.marks.seconds'), pairs(cell.seconds)],
          cell.display > 0 && [t('footwear.marks.display'), pairs(cell.display)],
          cell.made && [t('footwear.mrp'), formatRupees(cell.mrp, 0)],
          cell.oldMrpQty > 0 && [
            t('footwear.marks.oldMrp'),
            t('stock.cell.oldMrp', { count: cell.oldMrpQty, mrp: formatRupees(cell.oldMrp, 0) }),
          ],
          cell.barcode && [t('stock.cell.barcode'), cell.barcode],
          cell.lastInOn && [t('stock.cell.lastIn'), formatDate(cell.lastInOn)],
        ]}
      />
      {!cell.made && <Alert severity="info">{t('stock.cell.retired')}</Alert>}
      <VariantBarcodesDialog variantId={variantId} />
      {actions.length > 0 && (
        <Card inert={disabled}>
          {actions.map((action) => (
            <ListRow
              key={action}
              title={t(`stock.cell.${action}`)}
              sub={tOr(`stock.cell.${action}Sub`, '')}
              right={<ChevronRightIcon color="action" sx={{ display: 'block' }} />}
              onClick={() => onAction(action)}
            />
          ))}
        </Card>
      )}
    </>
  );
}
