import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import type { ReactNode } from 'react';
import { t } from '#platform/messages.ts';
import { colourLabel } from '#topics/footwear/labels.ts';
import { formatDateOrBlank } from '#ui/format.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import { Verdict } from '#ui/Verdict.tsx';
import { WholesaleStatusChip, type StatusGroup } from '../frame/WholesaleStatusChip.tsx';
import { articleAndColour, nameAndCity } from './text.tsx';

export interface WholesaleTableColumn<Row> {
  label: string;
  /** What is printed. A phone leaves the field out where it is empty. */
  text: (row: Row) => string | null | undefined;
  /** What the screen shows in place of the text. */
  node?: (row: Row) => ReactNode;
  num?: boolean;
  noWrap?: boolean;
  /** Buttons rather than data. */
  action?: boolean;
  wideOnly?: boolean;
  total?: (rows: readonly Row[]) => string;
}

/** A column that does not apply may be left in the list as `condition && column`. */
export type WholesaleColumns<Row> = readonly (WholesaleTableColumn<Row> | false)[];

interface FigureStyle<Row> {
  bold?: boolean;
  /** Shows nothing for 0. */
  blank?: boolean;
  /** In the alert colour: always, or in the rows that pass this test. */
  alarm?: boolean | ((row: Row) => boolean);
  /** Struck through in the rows that no longer count. */
  struck?: (row: Row) => boolean;
  total?: boolean;
}

function figureColumn(format: (figure: number) => string) {
  return <Row,>(
    label: string,
    read: (row: Row) => number | null | undefined,
    { bold, blank, alarm, struck, total }: FigureStyle<Row> = {},
  ): WholesaleTableColumn<Row> => {
    const text = (row: Row) => {
      const figure = read(row);
      return figure == null || (blank && figure === 0) ? '' : format(figure);
    };
    const node = (row: Row) => {
      if (typeof alarm === 'function' ? alarm(row) : alarm) return <Verdict bad>{text(row)}</Verdict>;
      if (struck?.(row)) return <s>{text(row)}</s>;
      return bold ? <b>{text(row)}</b> : text(row);
    };
    const sum = (rows: readonly Row[]) => format(sumOf(rows, (row) => read(row) ?? 0));
    return { label, text, node, num: true, total: total ? sum : undefined };
  };
}

export const countColumn = figureColumn(String);
export const rupeesColumn = figureColumn((paise) => formatRupees(paise, 0));
export const paiseColumn = figureColumn(formatRupees);

export const overdueColumn = <Row extends { overdue: number }>(total = true) =>
  rupeesColumn<Row>(t('wholesale.overdue'), (row) => row.overdue, { blank: true, alarm: true, total });

export function dateColumn<Row>(
  label: string,
  read: (row: Row) => string | null | undefined,
): WholesaleTableColumn<Row> {
  return { label, text: (row) => formatDateOrBlank(read(row)), noWrap: true };
}

/** A record's number with its status, which is left unsaid while it is the `usual` one. */
export function numberColumn<Row extends { status: string }>(
  label: string,
  read: (row: Row) => string,
  group: StatusGroup,
  usual?: string,
): WholesaleTableColumn<Row> {
  return {
    label,
    text: read,
    noWrap: true,
    node: (row) => (
      <>
        <b>{read(row)}</b> {row.status !== usual && <WholesaleStatusChip group={group} status={row.status} />}
      </>
    ),
  };
}

export function partyColumn<Row>(
  read: (row: Row) => { name: string; city?: string | null } | null,
): WholesaleTableColumn<Row> {
  return { label: t('wholesale.party.one'), text: (row) => nameAndCity(read(row)?.name, read(row)?.city) };
}

export const articleColumn = (): WholesaleTableColumn<{ articleNo: string; colour: string; name: string }> => ({
  label: t('common.article'),
  text: articleAndColour,
  node: (row) => (
    <>
      <b>{row.articleNo}</b> <TwoLines main={colourLabel(row.colour)} sub={row.name} />
    </>
  ),
});
