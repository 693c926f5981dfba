/*
 * Draws the inside of one dead stock card: title and pairs, a line of chips for idle time, broken
 * sizes and status, then the prices. Nearly every part is conditional, so a missing figure leaves
 * its piece out instead of showing a blank.
 */
import type { DeadStockEntry } from '@mirvo/domain/api/stockops.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { clearancePriceOf } from '#topics/footwear/articles.ts';
import { ArticleStatusChip } from '#topics/footwear/ArticleStatusChip.tsx';
import { pairsText } from '#topics/footwear/labels.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { Tone } from '#ui/tones.ts';
import { ItemHead, Toned } from '../kit/cards.tsx';
import { articleTitle, formatBpOneDecimal, useCostText } from '../kit/texts.ts';

/**
 * Buckets 3 and up are red, 2 is a warning and anything lower is neutral. The caller passes 1 for
 * a missing bucket, which therefore stays neutral.
 */
function bucketTone(bucket: number): Tone {
  if (bucket >= 3) return 'error';
  return bucket === 2 ? 'warning' : 'default';
}

/**
 * The idle chip needs bucketDays and prefers the exact idleDays: with idleDays null and bucketDays
 * 90 it counts 90 days. The suggested price is tested against null, so a suggestion of 0 would
 * still be shown.
 */
export function DeadStockRow({ row }: { row: DeadStockEntry }) {
  const t = useT();
  // The hook has to run on each render, so it is called here and not inside the condition below.
  // The result is undefined for staff who may not see cost, and the value part is then omitted.
  const value = useCostText()(row.valueAtCost);
  const sold = row.lastSoldOn
    ? t('stockops.dead.lastSold', { date: formatDate(row.lastSoldOn) })
    : t('stockops.dead.neverSold');
  // A clearance price takes the place of the suggestion, so the two are never shown together. A
  // null or zero price falls through to the suggestion.
  const clearancePrice = clearancePriceOf(row);
  return (
    <>
      <ItemHead title={articleTitle(row)} sub={joinParts(row.brand, row.season, sold)} right={pairsText(row.qty)} />
      <ButtonRow sx={{ mt: 1 }}>
        {row.bucketDays != null && (
          <ToneChip
            tone={bucketTone(row.bucket ?? 1)}
            label={t('stockops.dead.idle', { count: row.idleDays ?? row.bucketDays })}
          />
        )}
        {row.broken && <ToneChip tone="error" label={t('footwear.broken')} />}
        {row.status !== 'ACTIVE' && <ArticleStatusChip status={row.status} />}
        <Typography variant="caption" color="textSecondary">
          {t('stockops.dead.sellThrough', { pct: formatBpOneDecimal(row.sellThroughBp) })}
        </Typography>
      </ButtonRow>
      <Typography component="div" variant="body2">
        <ButtonRow sx={{ mt: 1 }}>
          <span style={{ flexGrow: 1 }}>
            {joinParts(`${t('common.mrp')} ${formatRupees(row.mrp, 0)}`, value && t('stockops.dead.value', { value }))}
          </span>
          {clearancePrice ? (
            <Toned tone="warning">{t('stockops.dead.nowAt', { price: formatRupees(clearancePrice, 0) })}</Toned>
          ) : (
            row.suggestedPrice != null && (
              <b>
                {t('stockops.dead.suggest', {
                  pct: formatBpOneDecimal(row.suggestedPercentBp),
                  price: formatRupees(row.suggestedPrice, 0),
                })}
              </b>
            )
          )}
        </ButtonRow>
        {row.belowCost && <Toned>{t('stockops.dead.belowCost')}</Toned>}
      </Typography>
    </>
  );
}
