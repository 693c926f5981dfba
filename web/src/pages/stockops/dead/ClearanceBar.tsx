/*
 * Offers the actions for ticked dead stock articles: back to active, or into clearance at a price
 * per article. Both work on the ticked rows that are on show, and after success both clear the
 * ticks and refresh the same lists. Clearance goes through a dialog whose form is keyed by article
 * id and starts from known or suggested prices. While that dialog is open, rowsNow lets it compare
 * its starting prices with current ones.
 */
import type { DeadStockEntry } from '@mirvo/domain/api/stockops.ts';
import { shareBp } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { ActionBar } from '#ui/ActionBar.tsx';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { DEAD_STOCK, LEFTOVER, moveToClearance, restoreToActive } from '../api.ts';
import { ItemHead } from '../kit/cards.tsx';
import type { Ticks } from '../kit/hooks.ts';
import { articleTitle, formatBpOneDecimal } from '../kit/texts.ts';

/**
 * Shared by both actions, since either one changes an article's status and with it the lists it
 * belongs to.
 */
const REFRESH = [LEFTOVER, DEAD_STOCK, ['stock'], ['article'], ['articles']];

interface Props {
  rows: DeadStockEntry[];
  ticks: Ticks;
  rowsNow: () => Promise<DeadStockEntry[]>;
}

/** Acts on those of the shown rows that are ticked: a ticked article that a filter hides does not count. */
export function ClearanceBar({ rows, ticks, rowsNow }: Props) {
  const t = useT();
  const [pricing, setPricing] = useState(false);
  const chosen = rows.filter((row) => ticks.has(row.articleId));
  // Sends every chosen article, also those not in clearance; the message goes by the number the
  // server says it changed.
  const restore = usePosting(() => restoreToActive(chosen.map((row) => row.articleId)), {
    success: ({ changed }) => t('stockops.dead.restored', { count: changed }),
    refresh: REFRESH,
    onSuccess: ticks.clear,
  });

  // Comes after the hooks, so their order stays the same whether or not anything is ticked.
  if (chosen.length === 0) return null;
  // The way back is offered as soon as one chosen article is in clearance. The dialog is mounted
  // on demand, so its prices are worked out anew at each opening.
  return (
    <ActionBar summary={<b>{t('common.selected', { count: chosen.length })}</b>}>
      {chosen.some((row) => row.status === 'CLEARANCE') && (
        <Button variant="outlined" loading={restore.busy} onClick={() => restore.run()}>
          {t('stockops.dead.backActive')}
        </Button>
      )}
      <Button variant="contained" disabled={restore.busy} onClick={() => setPricing(true)}>
        {t('stockops.dead.toClearance')}
      </Button>
      {pricing && (
        <ClearanceDialog rows={chosen} rowsNow={rowsNow} onMoved={ticks.clear} onClose={() => setPricing(false)} />
      )}
    </ActionBar>
  );
}

/**
 * Starting price by article id: the clearance price if there is one, else the suggestion, else
 * null for an empty field. With no clearance price and a suggestion of 49900, the field starts at
 * 49900.
 */
const pricesOf = (rows: DeadStockEntry[]): Record<string, number | null> =>
  Object.fromEntries(rows.map((row) => [row.articleId, row.clearancePrice ?? row.suggestedPrice ?? null]));

/**
 * The dialog gets no ticks, only a callback for when the articles have moved.
 */
interface DialogProps extends Omit<Props, 'ticks'> {
  onMoved: () => void;
  onClose: () => void;
}

function ClearanceDialog({ rows, rowsNow, onMoved, onClose }: DialogProps) {
  const t = useT();
  const prices = useForm(pricesOf(rows));
  // An empty field counts as 0 here, which the check on canSubmit then refuses.
  const priced = rows.map((row) => ({ ...row, price: prices.values[row.articleId] ?? 0 }));
  // Every price must be above 0 and at most the MRP, or nothing can be sent. A price equal to the
  // MRP passes but shows no reduction; 750 against 1000 shows a quarter off. The source reads the
  // rows again and keeps only articles already in the form, so others appearing in the list don't
  // count as a change.
  return (
    <FormDialog
      title={t('stockops.dead.clearTitle', { count: rows.length })}
      submitLabel={t('stockops.dead.toClearance')}
      canSubmit={priced.every(({ price, mrp }) => price > 0 && price <= mrp)}
      onSubmit={() =>
        moveToClearance({ items: priced.map(({ articleId, price }) => ({ articleId, clearancePrice: price })) })
      }
      source={prices.record(async (known) => pricesOf((await rowsNow()).filter(({ articleId }) => articleId in known)))}
      success={({ changed }) => t('stockops.dead.moved', { count: changed })}
      refresh={REFRESH}
      onSuccess={onMoved}
      onClose={onClose}
    >
      <Hint>{t('stockops.dead.clearHelp')}</Hint>
      {priced.map(({ price, mrp, ...row }, index) => (
        <ItemHead
          key={row.articleId}
          title={articleTitle(row)}
          sub={joinParts(
            `${t('common.mrp')} ${formatRupees(mrp, 0)}`,
            pairsText(row.qty),
            price > 0 && price < mrp && `−${formatBpOneDecimal(shareBp(mrp - price, mrp))}`,
          )}
          right={
            <RupeeField
              autoFocus={index === 0}
              label={t('stockops.dead.clearPrice')}
              error={price > mrp}
              sx={{ width: 148 }}
              {...prices.field(row.articleId)}
            />
          }
        />
      ))}
    </FormDialog>
  );
}
