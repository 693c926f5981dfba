/*
 * Shows one supplier's reorder lines with editable quantities and offers to order them or send
 * them by WhatsApp. Quantities are not kept here: a typed cell goes up through onEdit and returns
 * in the group with new totals. The only business state held here is the supplier picked for a
 * group that has none, and that choice then serves both ordering and sending.
 */
import { stockLevel } from '@mirvo/domain/footwear.ts';
import { totalPairs } from '@mirvo/domain/stockops.ts';
import { whatsAppChatLink } from '@mirvo/domain/whatsApp.ts';
import WhatsAppIcon from '@mui/icons-material/WhatsApp';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { ColourName } from '#topics/footwear/ColourName.tsx';
import { pairsText } from '#topics/footwear/labels.ts';
import { useWhatsAppHandOver } from '#topics/whatsapp/sending.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CardGrid } from '#ui/CardGrid.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { joinParts } from '#ui/format.ts';
import { namedOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { ItemCard, ItemHead } from '../kit/cards.tsx';
import { DigitCellInput } from '../kit/DigitCellInput.tsx';
import { SizeCellsTable } from '../kit/SizeCellsTable.tsx';
import { useSupplierContacts } from '../kit/supplierContacts.ts';
import { articleTitle, useCostText } from '../kit/texts.ts';
import { reorderLineKey, reorderText, type OrderGroup, type OrderLine } from './reorderList.ts';

interface Props {
  group: OrderGroup;
  /**
   * How many line cards to show before paging; the page works it out from the number of groups.
   */
  cardsAtFirst: number;
  shopName: string;
  busy: boolean;
  /**
   * Takes the complete quantities of the line by size, not just the changed cell.
   */
  onEdit: (line: OrderLine, qty: OrderLine['qty']) => void;
  /**
   * Receives the group's own supplier or the one picked in the card.
   */
  onOrder: (supplierId: string) => unknown;
}

export function ReorderSupplierCard({ group, cardsAtFirst, shopName, busy, onEdit, onOrder }: Props) {
  const t = useT();
  const costText = useCostText();
  const contacts = useSupplierContacts();
  const mayOrder = useCurrentStaffRights().can('purchases', 'create');
  const [picked, setPicked] = useState('');
  // The group's own supplier wins. Without one this is the picked id, which is empty until
  // somebody chooses, and the order button stays disabled until then.
  const supplierId = group.supplierId ?? picked;
  const { handOver, dialog } = useWhatsAppHandOver();

  function send() {
    // Built at the moment of the click from the merged group, so the message carries the
    // quantities as typed.
    const text = reorderText(group, shopName);
    handOver(whatsAppChatLink(contacts.phone(supplierId), text), { mode: 'SHARE', text });
  }

  // Defined once because it has two possible places: in the card's header when the supplier is
  // known, or beside the supplier dropdown when it must be picked first. The conditions below
  // exclude each other, so it never shows twice.
  const orderButton = (
    <Button variant="contained" disabled={busy || !supplierId || group.pairs === 0} onClick={() => onOrder(supplierId)}>
      {t('stockops.reorder.makeOrder')}
    </Button>
  );

  // Sending needs only some pairs, so it remains available without the right to create purchases.
  // When there are no supplier contacts at all, the dropdown gives way to a help text, as there
  // would be nothing to pick.
  return (
    <SectionCard
      title={group.title}
      actions={
        <>
          <b>{joinParts(pairsText(group.pairs), costText(group.value))}</b>
          <Button variant="outlined" startIcon={<WhatsAppIcon />} disabled={group.pairs === 0} onClick={send}>
            {t('common.whatsapp')}
          </Button>
          {mayOrder && group.supplierId && orderButton}
        </>
      }
    >
      {mayOrder && !group.supplierId && (
        <>
          <Alert severity="info" sx={{ mb: 2 }}>
            {t(contacts.hasNone ? 'purchases.suppliers.emptyHelp' : 'stockops.reorder.noSupplierHelp')}
          </Alert>
          {!contacts.hasNone && (
            <FilterBar>
              <OptionSelect
                label={t('stockops.bulk.kind.supplier')}
                value={picked}
                onChange={setPicked}
                options={namedOptions(contacts.list)}
              />
              {orderButton}
            </FilterBar>
          )}
        </>
      )}
      <CardGrid paged={cardsAtFirst} columns={{ xl: 2 }}>
        {group.lines.map((line) => (
          <LineCard key={reorderLineKey(line)} line={line} onChange={(qty) => onEdit(line, qty)} />
        ))}
      </CardGrid>
      {dialog}
    </SectionCard>
  );
}

/**
 * Draws one article and colour as a table with a column per size. The rows for the range and for
 * pairs on order appear only when there is something to show. A line without a rate passes null as
 * its cost, so that it isn't presented as a cost of zero.
 */
function LineCard({ line, onChange }: { line: OrderLine; onChange: (qty: OrderLine['qty']) => void }) {
  const t = useT();
  const costText = useCostText();
  const { stock, min, max, onOrder, qty } = line;
  return (
    <ItemCard>
      <ItemHead
        title={articleTitle(line)}
        sub={
          <ButtonRow sx={{ mt: 1 }}>
            <ColourName colour={line.colour} />
            <ToneChip label={t(`stockops.reorder.basis.${line.basis}`)} />
            {Boolean(line.sets) && (
              <ToneChip tone="warning" label={t('stockops.reorder.setsN', { count: line.sets })} />
            )}
          </ButtonRow>
        }
        right={
          <>
            <span>{pairsText(line.pairs)}</span>
            {costText(line.rate ? line.value : null)}
          </>
        }
      />
      <SizeCellsTable
        sizes={line.sizes}
        cellWidth={48}
        rows={[
          {
            label: t('stockops.reorder.stock'),
            // The tone comes from the stock measured against the minimum; a size missing from
            // either counts as 0.
            cell: (size) => ({ text: stock[size] ?? 0, tone: stockLevel(stock[size] ?? 0, min?.[size] ?? 0) }),
          },
          Boolean(min ?? max) && {
            label: t('stockops.reorder.minMax'),
            // A missing or zero maximum leaves the right side open: 2 and 5 read 2–5, 2 and 0 read
            // 2–, 0 and 4 read 0–4. With neither set the cell is empty.
            cell: (size) =>
              min?.[size] || max?.[size] ? { text: `${min?.[size] ?? 0}–${max?.[size] || ''}` } : undefined,
          },
          totalPairs(onOrder) > 0 && {
            label: t('stockops.reorder.onOrder'),
            // Zero is shown as blank, so the sizes that are on their way stand out.
            cell: (size) => ({ text: onOrder?.[size] || '' }),
          },
          {
            label: t('stockops.reorder.order'),
            // The other sizes are copied along because an edit replaces the whole suggestion for
            // the line. With 6: 2 and 7: 3 suggested, typing 5 at size 7 sends {6: 2, 7: 5};
            // sending only the 7 would drop the two pairs of size 6.
            cell: (size) => ({
              text: (
                <DigitCellInput
                  label={`${t('stockops.reorder.order')} ${size}`}
                  value={qty[size] ?? 0}
                  onChange={(pairs) => onChange({ ...qty, [size]: pairs })}
                />
              ),
            }),
          },
        ]}
      />
    </ItemCard>
  );
}
