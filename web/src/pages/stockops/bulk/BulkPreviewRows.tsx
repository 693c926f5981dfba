/*
 * Shows the articles of a bulk edit preview as cards, each with its old value struck through
 * beside the new one. Which property is compared follows from the chosen kind of change. Rows past
 * a fixed number aren't drawn but are counted in a hint.
 */
import type { BulkEditRow, BulkFields } from '@mirvo/domain/api/stockops.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { CardGrid } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ItemCard, ItemHead, Toned } from '../kit/cards.tsx';
import { useSupplierContacts } from '../kit/supplierContacts.ts';
import { articleTitle, useCostText } from '../kit/texts.ts';
import type { ChangeInputs } from './bulkChange.ts';

/**
 * Limits only what is drawn: of 450 rows, 300 get a card and the hint speaks of 150 more.
 */
const MOST_ROWS_SHOWN = 300;

export function BulkPreviewRows({ rows, change }: { rows: BulkEditRow[]; change: ChangeInputs }) {
  const t = useT();
  const costText = useCostText();
  const contacts = useSupplierContacts();

  // Words the changed property, for the old and the new fields alike. The whole table is built and
  // one entry picked by kind; for a price, change.field says which one. An empty result becomes a
  // dash, but a low stock level of 0 is the text '0' and stays, and a missing level reads as the
  // shop default.
  const shown = (fields: Partial<BulkFields>): string =>
    ({
      price: formatRupees(fields[change.field], 0),
      season: fields.season,
      rack: fields.rack,
      status: fields.status && t(`stock.status.${fields.status}`),
      supplier: contacts.name(fields.supplierId),
      lowStock: String(fields.lowStockQty ?? t('stockops.bulk.shopDefault')),
    })[change.kind] || '—';

  // Stands after the hooks, which must run on every render in the same order.
  if (rows.length === 0) return <EmptyState title={t('stockops.bulk.nothing')} />;
  return (
    <>
      <CardGrid columns={{ md: 2, xl: 3 }}>
        {rows.slice(0, MOST_ROWS_SHOWN).map((row) => {
          // A cost of 0 is treated as unknown and passed as null; if no text comes back, the cost
          // is left out of the line.
          const cost = costText(row.cost || null);
          return (
            <ItemCard key={row.articleId}>
              <ItemHead
                title={articleTitle(row)}
                sub={
                  <>
                    <div>{joinParts(pairsText(row.stockQty), cost && t('stockops.bulk.cost', { cost }))}</div>
                    {row.warnings.includes('MRP_BELOW_COST') && <Toned>{t('stockops.bulk.warnBelow')}</Toned>}
                  </>
                }
                right={
                  <>
                    <Typography component="s" variant="caption" color="textSecondary">
                      {shown(row.before)}
                    </Typography>
                    {shown(row.after)}
                  </>
                }
              />
            </ItemCard>
          );
        })}
      </CardGrid>
      {rows.length > MOST_ROWS_SHOWN && (
        <Hint spaced>{t('stockops.bulk.andMore', { count: rows.length - MOST_ROWS_SHOWN })}</Hint>
      )}
    </>
  );
}
