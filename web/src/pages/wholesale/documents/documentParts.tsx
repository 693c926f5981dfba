import type { BillMade, SizeLine, TradeDocument } from '@mirvo/domain/api/wholesale/documents.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Chip from '@mui/material/Chip';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { colourLabel, pairsText } from '#topics/footwear/labels.ts';
import { formatDate, joinParts } from '#ui/format.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { PartyCard } from '../kit/recordParts.tsx';
import { SizeTable } from '../kit/SizeTable.tsx';
import { Wrap } from '../kit/text.tsx';
import { rowKeyOf } from './pickGrid.ts';

export function DocumentPartyCard({ customerId, customer, staffName, notes }: TradeDocument) {
  const party = { id: customerId, name: customer.name };
  return <PartyCard party={party} lines={[joinParts(customer.city, customer.phone, staffName), notes]} />;
}

export function BillsMadeCard({ bills }: { bills: BillMade[] }) {
  const t = useT();
  if (bills.length === 0) return null;
  return (
    <SectionCard title={t('wholesale.order.bills')}>
      <Wrap>
        {bills.map(({ id, number, pairs, date }) => (
          <Chip
            key={id}
            clickable
            component={Link}
            role="link"
            to={path`/wholesale/invoices/${id}`}
            variant="outlined"
            label={joinParts(number, pairsText(pairs), formatDate(date))}
          />
        ))}
      </Wrap>
    </SectionCard>
  );
}

interface Metric<Line> {
  label: string;
  value: (line: Line) => number;
  strong?: boolean;
  marked?: (line: Line) => boolean;
}

interface MetricsProps<Line> {
  sizes: readonly string[];
  lines: readonly Line[];
  metrics: readonly (Metric<NoInfer<Line>> | false)[];
}

/** Under each article and colour, a row for each figure of its sizes: ordered, sent, pending and the like. */
export function SizeMetricsTable<Line extends SizeLine>({ sizes, lines, metrics }: MetricsProps<Line>) {
  const t = useT();

  function cell(metric: Metric<Line>, group: Line[], size: string) {
    const line = group.findLast((one) => one.size === size);
    const value = line && metric.value(line);
    const usual = value === 0 ? 'size none' : 'size';
    return (
      <td key={size} className={line && metric.marked?.(line) ? 'size marked' : usual}>
        {value === 0 ? '·' : value}
      </td>
    );
  }

  return (
    <SizeTable sizes={sizes} after={[t('common.total')]}>
      {[...Map.groupBy(lines, rowKeyOf)].map(([key, group]) => (
        <tbody key={key}>
          <tr>
            <th scope="rowgroup" colSpan={sizes.length + 2}>
              <b>{group[0]?.articleNo}</b> {colourLabel(group[0]?.colour)}{' '}
              <small>{joinParts(group[0]?.name, formatRupees(group[0]?.rate))}</small>
            </th>
          </tr>
          {metrics
            .filter((metric) => metric !== false)
            .map((metric) => (
              <tr key={metric.label} style={{ fontWeight: metric.strong ? 700 : undefined }}>
                <th scope="row">{metric.label}</th>
                {sizes.map((size) => cell(metric, group, size))}
                <td>
                  <b>{sumOf(group, metric.value)}</b>
                </td>
              </tr>
            ))}
        </tbody>
      ))}
    </SizeTable>
  );
}
