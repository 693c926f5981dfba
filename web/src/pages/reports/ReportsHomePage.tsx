/*
 * Shows the report catalogue as tiles under group headings, narrowed by a search box. The page
 * first checks the right to reports, then `Catalogue` loads the definitions, and `tilesMatching`
 * turns them and the typed text into the tiles to draw. One tile, for the GST returns, is built
 * here rather than from a definition. Tiles are worked out afresh on each render, so the query
 * text is the one piece of state kept here.
 */
import type { ReportDefinition } from '@mirvo/domain/api/reports.ts';
import { REPORT_GROUPS, type ReportGroup } from '@mirvo/domain/reports.ts';
import { comparable } from '@mirvo/domain/text.ts';
import AccountBalanceOutlinedIcon from '@mui/icons-material/AccountBalanceOutlined';
import AccountBalanceWalletOutlinedIcon from '@mui/icons-material/AccountBalanceWalletOutlined';
import ChevronRightIcon from '@mui/icons-material/ChevronRight';
import FactoryOutlinedIcon from '@mui/icons-material/FactoryOutlined';
import HandymanOutlinedIcon from '@mui/icons-material/HandymanOutlined';
import Inventory2OutlinedIcon from '@mui/icons-material/Inventory2Outlined';
import LocalShippingOutlinedIcon from '@mui/icons-material/LocalShippingOutlined';
import PeopleOutlinedIcon from '@mui/icons-material/PeopleOutlined';
import SearchIcon from '@mui/icons-material/Search';
import ShoppingBasketOutlinedIcon from '@mui/icons-material/ShoppingBasketOutlined';
import SwapHorizIcon from '@mui/icons-material/SwapHoriz';
import TrendingUpIcon from '@mui/icons-material/TrendingUp';
import WarehouseOutlinedIcon from '@mui/icons-material/WarehouseOutlined';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import CardActionArea from '@mui/material/CardActionArea';
import Skeleton from '@mui/material/Skeleton';
import type SvgIcon from '@mui/material/SvgIcon';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { Link } from 'react-router';
import { t, useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { reportName } from '#topics/reports/labels.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { Hint } from '#ui/Hint.tsx';
import { IconTile } from '#ui/IconTile.tsx';
import { isPartOf } from '#ui/names.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useReportCatalogue } from './api.ts';

/**
 * The `Record` type demands an icon for every group, so a group added to `ReportGroup` fails to
 * compile until it has one here.
 */
const REPORT_GROUP_ICONS: Record<ReportGroup, typeof SvgIcon> = {
  SALES: TrendingUpIcon,
  BUYING: ShoppingBasketOutlinedIcon,
  STOCK: Inventory2OutlinedIcon,
  CUSTOMERS: PeopleOutlinedIcon,
  AFTERSALES: SwapHorizIcon,
  PURCHASES: LocalShippingOutlinedIcon,
  WHOLESALE: WarehouseOutlinedIcon,
  PRODUCTION: FactoryOutlinedIcon,
  REPAIR: HandymanOutlinedIcon,
  MONEY: AccountBalanceWalletOutlinedIcon,
  GST: AccountBalanceOutlinedIcon,
};

/**
 * Codes of the reports whose tiles get the thicker, coloured border through `strong`.
 */
const FEATURED = new Set(['sell-through', 'sales-daily', 'stock-value']);
/**
 * Shared by the loading skeletons and the real tiles, so the columns don't jump when the catalogue
 * arrives.
 */
const TILES = {
  display: 'grid',
  gridTemplateColumns: { xs: '1fr', sm: 'repeat(2, 1fr)', lg: 'repeat(3, 1fr)' },
  gap: 1.25,
  mb: 3,
};

/**
 * What a tile needs to be drawn, plus the group it is listed under. `to` also serves as its React
 * key, so no two tiles in a group may share an address.
 */
interface Tile {
  group: ReportGroup;
  to: string;
  title: string;
  sub?: string;
  strong: boolean;
}

/**
 * The whole card is a router link, so a click anywhere on it opens the report without reloading
 * the app.
 */
function ReportTile({ to, title, sub, strong }: Tile) {
  return (
    <Card sx={strong ? { borderWidth: 2, borderColor: 'secondary.main' } : undefined}>
      <CardActionArea
        component={Link}
        to={to}
        sx={{ display: 'flex', gap: 1, height: '100%', minHeight: 56, px: 2, py: 1 }}
      >
        <Box sx={{ flexGrow: 1, overflowWrap: 'anywhere' }}>
          <Typography sx={{ fontSize: 15, fontWeight: 600, lineHeight: 1.3 }}>{title}</Typography>
          {sub && <Hint>{sub}</Hint>}
        </Box>
        <ChevronRightIcon fontSize="small" sx={{ color: 'text.secondary' }} />
      </CardActionArea>
    </Card>
  );
}

/**
 * Takes the catalogue and the typed text and gives the tiles in catalogue order, with the GST
 * returns tile in front when it applies. The page groups them afterwards, so the order here
 * decides the order within a group.
 */
function tilesMatching(reports: readonly ReportDefinition[], typed: string, seesTotals: boolean): Tile[] {
  // A report is kept when the text fits either its displayed name or the title in its definition,
  // so both wordings can be searched. Its group must also be in `REPORT_GROUPS`: the page draws by
  // those groups, and a tile outside them would suppress the empty message without being seen.
  const holdsQuery = (text: string) => isPartOf(typed, [text]);
  const tiles = reports
    .filter(
      ({ code, title, group }) =>
        REPORT_GROUPS.includes(group) && (holdsQuery(reportName(code, title)) || holdsQuery(title)),
    )
    .map(({ code, title, group }) => ({
      group,
      to: path`/reports/${code}`,
      title: reportName(code, title),
      sub: code === 'sell-through' ? t('reports.sellThrough.tileSub') : undefined,
      strong: FEATURED.has(code),
    }));
  // Leads to a page with its own route, so it has no report code and is matched separately from
  // the definitions.
  const returns: Tile = {
    group: 'GST',
    to: '/reports/gst',
    title: t('reports.gst.title'),
    sub: t('reports.gst.tileSub'),
    strong: true,
  };
  // The last test works the other way round: a longer entry such as "gstr1" is not part of "gst",
  // but it contains "gst", so the tile is still found.
  const asksForGst = holdsQuery(returns.title) || holdsQuery('gst') || comparable(typed).includes('gst');
  // The tile needs the right to see totals and at least one GST report in the full catalogue. The
  // unfiltered list is asked, so the tile stays when the search has removed the other GST reports.
  // Standing first puts it at the head of its group.
  return seesTotals && asksForGst && reports.some(({ group }) => group === 'GST') ? [returns, ...tiles] : tiles;
}

function Catalogue() {
  const t = useT();
  const [query, setQuery] = useState('');
  const { data, error, refetch } = useReportCatalogue();
  const seesTotals = useCurrentStaffRights().special('seeTotals');
  // While the catalogue loads, or after it failed, this works on an empty list. The empty message
  // therefore waits for `data`; otherwise it would claim that nothing matches before anything was
  // read. With data and no tiles, it blames the search if text was typed and missing access if
  // not.
  const tiles = tilesMatching(data ?? [], query, seesTotals);
  const search = t('reports.searchPlaceholder');
  return (
    <>
      <TextInput
        aria-label={search}
        placeholder={search}
        start={<SearchIcon fontSize="small" />}
        value={query}
        onChange={setQuery}
        sx={{ maxWidth: 520, mb: 2.5 }}
      />
      <ErrorAlert error={error} onRetry={refetch} />
      {!data && !error && (
        <Box sx={TILES}>
          {Array.from({ length: 9 }, (_, place) => (
            <Skeleton key={place} variant="rounded" height={56} />
          ))}
        </Box>
      )}
      {REPORT_GROUPS.filter((group) => tiles.some((tile) => tile.group === group)).map((group) => (
        <section key={group}>
          <Typography component="h2" sx={{ display: 'flex', alignItems: 'center', gap: 1, mb: 1, fontWeight: 700 }}>
            <IconTile icon={REPORT_GROUP_ICONS[group]} size={30} />
            {t(`reports.group.${group}`)}
          </Typography>
          <Box sx={TILES}>{tiles.map((tile) => tile.group === group && <ReportTile key={tile.to} {...tile} />)}</Box>
        </section>
      ))}
      {data && tiles.length === 0 && (
        <EmptyState title={query.trim() ? t('reports.noMatch', { q: query }) : t('reports.noAccess')} />
      )}
    </>
  );
}

export function ReportsHomePage() {
  const t = useT();
  // The catalogue is mounted just for staff with this right. Its query tests the same right, and
  // without this branch they would see skeletons that are never replaced.
  const allowed = useCurrentStaffRights().can('reports');
  return (
    <>
      <PageHeader title={t('reports.title')} subtitle={allowed && t('reports.sub')} />
      {allowed ? <Catalogue /> : <EmptyState title={t('reports.noAccess')} />}
    </>
  );
}
