/*
 * Draws a bill's grouped lines as a size grid: one row for each group, one column for each size,
 * then pairs, rate and amount. The footer adds up the same groups, so its totals follow from the
 * rows shown. Notes stored on the lines are turned into readable text and placed under the
 * article.
 */
import type { GroupedLines } from '@mirvo/domain/api/wholesale/bills.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { readLineNote } from '@mirvo/domain/wholesale.ts';
import { t, useT } from '#platform/messages.ts';
import { colourLabel } from '#topics/footwear/labels.ts';
import { joinParts } from '#ui/format.ts';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SizeTable } from '../kit/SizeTable.tsx';

/**
 * Turns a stored note into a translated phrase according to its pack kind. Text that is not a SET,
 * CARTON or LOT note is returned unchanged, so freely written remarks still show. It uses the
 * imported `t`, as a plain function called from a map cannot use the hook.
 */
function describeLineNote(text: string): string {
  const note = readLineNote(text);
  if (note.pack === 'SET') return t('wholesale.note.set', { count: note.sets, ratio: note.ratio });
  if (note.pack === 'CARTON') return t('wholesale.note.carton', { code: note.code });
  return note.pack === 'LOT' ? t('wholesale.note.lot') : text;
}

/**
 * Inside the component the hook's `t` shadows the imported one.
 */
export function WholesaleLinesTable({ sizeColumns, groups }: GroupedLines) {
  const t = useT();
  // On a phone the amounts lie beyond the edge, so the column that stays in view repeats them.
  const narrow = useIsNarrowScreen();
  // Each row must have one cell per size plus three more to line up with the headings, which is
  // why the footer keeps an empty cell under the rate. A size that is missing or 0 shows a dot in
  // the body. In the footer missing sizes count as 0, so groups with 2, 3 and none of a size give
  // 5, and a sum of 0 leaves the cell blank.
  return (
    <SizeTable sizes={sizeColumns} after={[t('common.pairs'), t('wholesale.col.rate'), t('common.amount')]}>
      <tbody>
        {groups.map((group, index) => (
          <tr key={index}>
            <th scope="row">
              <b>{group.articleNo}</b> {colourLabel(group.colour)}
              <br />
              <small>{joinParts(group.name, ...group.notes.map(describeLineNote))}</small>
              {narrow && <div>{formatRupees(group.amount)}</div>}
            </th>
            {sizeColumns.map((size) => (
              <td key={size} className="size">
                {group.sizes[size] ? <b>{group.sizes[size]}</b> : <span className="none">·</span>}
              </td>
            ))}
            <td>{formatCount(group.pairs)}</td>
            <td>{formatRupees(group.rate)}</td>
            <td>{formatRupees(group.amount)}</td>
          </tr>
        ))}
      </tbody>
      <tfoot>
        <tr>
          <th scope="row">{t('common.total')}</th>
          {sizeColumns.map((size) => (
            <td key={size} className="size">
              {sumOf(groups, (group) => group.sizes[size] ?? 0) || null}
            </td>
          ))}
          <td>{formatCount(sumOf(groups, (group) => group.pairs))}</td>
          <td />
          <td>{formatRupees(sumOf(groups, (group) => group.amount))}</td>
        </tr>
      </tfoot>
    </SizeTable>
  );
}
