import { type DateRange, daysAgoIst, todayIst } from '@mirvo/domain/dates.ts';
import CalculateOutlinedIcon from '@mui/icons-material/CalculateOutlined';
import EngineeringOutlinedIcon from '@mui/icons-material/EngineeringOutlined';
import LayersOutlinedIcon from '@mui/icons-material/LayersOutlined';
import ListAltOutlinedIcon from '@mui/icons-material/ListAltOutlined';
import ViewColumnOutlinedIcon from '@mui/icons-material/ViewColumnOutlined';
import WarningAmberOutlinedIcon from '@mui/icons-material/WarningAmberOutlined';
import Card from '@mui/material/Card';
import { useQuery } from '@tanstack/react-query';
import { useSearchParams } from 'react-router';
import { currentLanguage, useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { joinTexts } from '#topics/print/format.ts';
import { printTableReport } from '#topics/print/tableReport.ts';
import { ReportPrintButton } from '#topics/reports/ReportPrintButton.tsx';
import { useAddressFilter } from '#ui/address.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { DateRangeChips } from '#ui/DateRangeChips.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDate, formatDateTime } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { useDateRange } from '#ui/useDateRange.ts';
import { reportQuery } from '../api.ts';
import { NoCostNotice, ProductionLoaded } from '../kit/failures.tsx';
import { useProductionRights } from '../kit/rights.ts';
import {
  consumptionSheet,
  costSheet,
  lowSheet,
  registerSheet,
  type ReportSheet,
  wagesSheet,
  wipSheet,
} from './reportSheets.ts';

interface ProductionReport {
  key: 'register' | 'consumption' | 'wages' | 'cost' | 'wip' | 'low';
  address: string;
  icon: typeof LayersOutlinedIcon;
  ranged?: boolean;
  costOnly?: boolean;
  /** Gets the answer of `address`. */
  build(answer: unknown, seeCost: boolean): ReportSheet;
}

const PRODUCTION_REPORTS: ProductionReport[] = [
  {
    key: 'register',
    address: '/production/reports/register',
    icon: ListAltOutlinedIcon,
    ranged: true,
    build: registerSheet,
  },
  {
    key: 'consumption',
    address: '/production/reports/consumption',
    icon: LayersOutlinedIcon,
    ranged: true,
    build: consumptionSheet,
  },
  {
    key: 'wages',
    address: '/production/reports/wages',
    icon: EngineeringOutlinedIcon,
    ranged: true,
    costOnly: true,
    build: wagesSheet,
  },
  {
    key: 'cost',
    address: '/production/reports/cost-per-pair',
    icon: CalculateOutlinedIcon,
    ranged: true,
    costOnly: true,
    build: costSheet,
  },
  { key: 'wip', address: '/production/reports/wip', icon: ViewColumnOutlinedIcon, build: wipSheet },
  { key: 'low', address: '/production/reports/low-materials', icon: WarningAmberOutlinedIcon, build: lowSheet },
];

export function ProductionReportsPage() {
  const [{ r }, changeAddress] = useAddressFilter({ r: '' });
  const [range, setRange] = useDateRange(() => ({ from: daysAgoIst(29), to: todayIst() }));
  const report = PRODUCTION_REPORTS.find(({ key }) => key === r);
  return report ? (
    <OpenReport report={report} range={range} onRangeChange={setRange} onBack={() => changeAddress({ r: '' })} />
  ) : (
    <ReportTiles />
  );
}

function ReportTiles() {
  const t = useT();
  // With the dates that were chosen for the report before.
  const [address] = useSearchParams();
  const { canSeeProductionCost } = useProductionRights();
  return (
    <>
      <PageHeader title={t('production.rep.title')} subtitle={t('production.rep.subtitle')} />
      <FieldGrid columns={3} minWidth={280}>
        {PRODUCTION_REPORTS.filter((report) => canSeeProductionCost || !report.costOnly).map(({ key, icon: Icon }) => (
          <Card key={key} sx={{ display: 'grid', minHeight: 88, height: '100%' }}>
            <ListRow
              to={`?${String(new URLSearchParams([...address, ['r', key]]))}`}
              leading={<Icon color="primary" fontSize="large" />}
              title={t(`production.rep.${key}.title`)}
              sub={t(`production.rep.${key}.sub`)}
            />
          </Card>
        ))}
      </FieldGrid>
    </>
  );
}

interface Props {
  report: ProductionReport;
  range: DateRange;
  onRangeChange: (range: DateRange) => void;
  onBack: () => void;
}

function OpenReport({ report, range, onRangeChange, onBack }: Props) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  const { staff } = useCurrentStaffRights();
  const shop = useCurrentShop().data;
  const { key, ranged } = report;
  const allowed = canSeeProductionCost || !report.costOnly;
  const query = useQuery({
    ...reportQuery(key, report.address, ranged ? range : null),
    enabled: allowed,
    select: (answer) => report.build(answer, canSeeProductionCost),
  });
  const title = t(`production.rep.${key}.title`);

  function print({ columns, rows, cards }: ReportSheet) {
    const totals = columns.some((column) => column.total)
      ? columns.map(({ total = '' }, index) => (index === 0 ? t('common.total') : total))
      : null;
    return printTableReport({
      title,
      cards,
      lang: currentLanguage(),
      shopName: shop?.name ?? '',
      shopLine: joinTexts(', ', shop?.address, shop?.city),
      period: ranged ? `${formatDate(range.from)} – ${formatDate(range.to)}` : formatDate(todayIst()),
      tables: [
        {
          headers: columns.map((column) => column.head),
          numeric: columns.map((column) => column.num === true),
          rows,
          totals,
        },
      ],
      footer: t('production.rep.printedBy', { when: formatDateTime(new Date().toISOString()), name: staff?.name }),
    });
  }

  const loaded = query.data;
  return (
    <>
      <PageHeader
        back={onBack}
        title={title}
        subtitle={t(`production.rep.${key}.sub`)}
        actions={loaded && loaded.rows.length > 0 && <ReportPrintButton onPrint={() => print(loaded)} />}
      />
      {allowed && ranged && (
        <FilterBar>
          <DateRangeChips value={range} onChange={onRangeChange} />
        </FilterBar>
      )}
      {allowed ? (
        <ProductionLoaded query={query}>
          {(sheet) => <SheetView {...sheet} empty={t(`production.rep.${key}.empty`)} />}
        </ProductionLoaded>
      ) : (
        <NoCostNotice />
      )}
    </>
  );
}

/** Dates and document numbers are no longer than this, and read badly when broken. */
const SHORT_TEXT = 16;

function SheetView({ cards, columns, rows, empty }: ReportSheet & { empty: string }) {
  return (
    <>
      {cards.length > 0 && (
        <StatGrid>
          {cards.map((card) => (
            <StatCard key={card.label} {...card} />
          ))}
        </StatGrid>
      )}
      <DataTable
        rows={rows}
        empty={empty}
        columns={columns.map(({ head, num, bold, total }, index) => ({
          header: head,
          align: num ? 'right' : 'left',
          noWrap: num || rows.every((row) => (row[index] ?? '').length <= SHORT_TEXT),
          bold,
          footer: total,
          cell: (row: string[]) => row[index],
        }))}
      />
    </>
  );
}
