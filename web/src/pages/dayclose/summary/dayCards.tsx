/*
 * Builds the cards about the day beyond its money: best sellers with returns and discounts,
 * approvals used, and stock corrections. Small helpers turn single records into rows or text, and
 * the cards choose between those rows and a remark saying there was nothing. All of it is drawn
 * from the summary passed in, without further requests. The numbers in the card titles are the
 * summary's own counts, not the lengths of the row lists.
 */
import type { DayCloseSummary, PairTally, StockCorrection } from '@mirvo/domain/api/dayClose.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import Link from '@mui/material/Link';
import { Link as RouterLink } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { composeActivityText } from '#topics/activity/activityText.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { reportEnumLabel } from '#topics/reports/labels.ts';
import { DefinitionList, type DefinitionRow } from '#ui/DefinitionList.tsx';
import { joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { billsText, pairsText } from '../texts.ts';
import { Caption, DayCloseTable, Remark, rowUnlessZero } from './blocks.tsx';

/**
 * The count decides, not the value: two exchanges worth 0 still make a row, while a count of 0
 * gives false and no row.
 */
const tallyRow = (label: string, { count, pairs, value }: PairTally): DefinitionRow =>
  count !== 0 && [label, joinParts(formatCount(count), pairsText(pairs), formatRupees(value))];

/**
 * The label is itself a link to the article's stock page, and the figures beside it are the pairs
 * sold and their value.
 */
function bestSellerRow({
  articleId,
  articleNo,
  name,
  pairs,
  value,
}: DayCloseSummary['topArticles'][number]): DefinitionRow {
  const article = (
    <Link component={RouterLink} to={path`/stock/${articleId}`} underline="hover">
      {joinParts(articleNo, name)}
    </Link>
  );
  return [article, joinParts(pairsText(pairs), formatRupees(value, 0))];
}

/**
 * Best sellers, returns and discounts each keep their caption on an empty day, with a remark in
 * place of the list.
 */
export function HowTheDayWent({ topArticles, returns, discounts }: DayCloseSummary) {
  const t = useT();
  // Entries that are zero become false one by one. Whether the list appears at all depends on
  // returns.count further down.
  const returnRows = [
    tallyRow(t('dayclose.exchanges'), returns.exchanges),
    tallyRow(t('dayclose.returnsOnly'), returns.returnsOnly),
    rowUnlessZero(t('dayclose.refunded'), returns.refunded),
    rowUnlessZero(t('dayclose.keptAsCredit'), returns.keptAsCredit),
  ];
  // The total needs no zero test because the list is shown only when discounts.amount is not 0.
  // With 500 given by hand and no offers, the list has two rows: the total and the part by hand.
  const discountRows: DefinitionRow[] = [
    [t('dayclose.discountTotal'), joinParts(formatRupees(discounts.amount), billsText(discounts.bills))],
    rowUnlessZero(t('dayclose.byHand'), discounts.byHand),
    rowUnlessZero(t('dayclose.offers'), discounts.offers),
  ];
  return (
    <SectionCard title={t('dayclose.sec.picture')}>
      <Caption>{t('dayclose.topArticles')}</Caption>
      {topArticles.length > 0 ? (
        <DefinitionList figures rows={topArticles.map(bestSellerRow)} />
      ) : (
        <Remark>{t('dayclose.nothingSold')}</Remark>
      )}
      <Caption>{t('dayclose.returnsTitle')}</Caption>
      {returns.count !== 0 ? <DefinitionList figures rows={returnRows} /> : <Remark>{t('dayclose.noReturns')}</Remark>}
      <Caption>{t('dayclose.discountsTitle')}</Caption>
      {discounts.amount !== 0 ? (
        <DefinitionList figures rows={discountRows} />
      ) : (
        <Remark>{t('dayclose.noDiscounts')}</Remark>
      )}
    </SectionCard>
  );
}

/**
 * The remark and the table both depend on the rows, so exactly one of them appears. Cells use ||
 * so that an empty string shows a dash just as a missing value does.
 */
export function ApprovalsUsed({ approvals: { count, rows } }: DayCloseSummary) {
  const t = useT();
  return (
    <SectionCard title={`${t('dayclose.sec.approvals')} (${count})`}>
      {rows.length === 0 && <Remark>{t('dayclose.noApprovals')}</Remark>}
      <DayCloseTable
        wraps
        rows={rows}
        columns={[
          { header: t('dayclose.approvalKind'), cell: (row) => reportEnumLabel('approvalKind', row.kind) },
          { header: t('dayclose.detail'), cell: (row) => row.summary || '—' },
          { header: t('dayclose.askedBy'), cell: (row) => row.requestedByName || '—' },
          { header: t('dayclose.via'), cell: (row) => (row.via ? t(`dayclose.viaKind.${row.via}`) : '—') },
        ]}
      />
    </SectionCard>
  );
}

/**
 * The bucket is added in brackets only when it is set and is not GOOD, so ordinary stock shows the
 * bare pair description.
 */
function pairOf({ colour, size, bucket }: StockCorrection): string {
  const pair = describePair({ colour, size });
  return bucket && bucket !== 'GOOD' ? `${pair} (${reportEnumLabel('bucket', bucket)})` : pair;
}

/**
 * Adds a plus to gains, so that 3 reads +3. Zero and negative quantities are left to formatCount.
 */
const signedQty = ({ qty }: StockCorrection) => (qty > 0 ? '+' : '') + formatCount(qty);

/**
 * Hands over the note's code with its parameters and its free text together. Callers must be ready
 * for an empty result.
 */
const noteOf = ({ noteCode, noteParams, note }: StockCorrection) =>
  composeActivityText('stockMove', noteCode, noteParams, note);

/**
 * The remark is always present and gives either the pairs in and out or the lack of corrections.
 * The wide columns and the narrow row share the same helpers, so a change to pairOf, signedQty or
 * noteOf reaches both layouts.
 */
export function StockCorrections({ stockAdjustments: { count, pairsIn, pairsOut, rows } }: DayCloseSummary) {
  const t = useT();
  return (
    <SectionCard title={`${t('dayclose.sec.stockAdjust')} (${count})`}>
      <Remark>
        {rows.length > 0 ? t('dayclose.stockInOut', { in: pairsIn, out: pairsOut }) : t('dayclose.noAdjustments')}
      </Remark>
      <DayCloseTable
        wraps
        rows={rows}
        columns={[
          { header: t('dayclose.movement'), cell: (row) => reportEnumLabel('type', row.type) },
          { header: t('dayclose.article'), cell: (row) => joinParts(row.articleNo, row.name) },
          { header: t('dayclose.sizeCol'), cell: pairOf },
          { header: t('dayclose.qty'), align: 'right', cell: signedQty },
          { header: t('dayclose.by'), cell: (row) => row.staffName || '—' },
          {
            header: t('dayclose.note'),
            // An empty note shows a dash here. The narrow row has no column for the movement type,
            // so there the type takes the empty note's place.
            cell: (row) => noteOf(row) || '—',
          },
        ]}
        narrowRow={(row) => (
          <ListRow
            title={joinParts(row.articleNo, row.name, pairOf(row))}
            sub={joinParts(noteOf(row) || reportEnumLabel('type', row.type), row.staffName)}
            right={signedQty(row)}
          />
        )}
      />
    </SectionCard>
  );
}
