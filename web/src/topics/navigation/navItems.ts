/*
 * Holds the table of menu entries and the shape that each entry must have. The table is built
 * once, when the module loads, by tagging blocks of entries with their heading and joining the
 * blocks into one flat array. The functions in `menu.ts` then work on it: one filters it by staff
 * rights and business line, one splits a list into headings, and one picks the entry that is
 * current for a path. None of them changes the table, since filtering yields a new array before
 * anything is sorted. Display order therefore comes from position here, while path matching goes
 * by path length.
 */
import type { PermissionAction, PermissionModule, SpecialRight } from '@mirvo/domain/permissions.ts';
import type { BusinessLine } from '@mirvo/domain/shopSettings.ts';
import AccountBalanceIcon from '@mui/icons-material/AccountBalanceOutlined';
import AccountBalanceWalletIcon from '@mui/icons-material/AccountBalanceWalletOutlined';
import AccountTreeIcon from '@mui/icons-material/AccountTreeOutlined';
import AnalyticsIcon from '@mui/icons-material/AnalyticsOutlined';
import ArchiveIcon from '@mui/icons-material/ArchiveOutlined';
import AssignmentIcon from '@mui/icons-material/AssignmentOutlined';
import AssignmentReturnIcon from '@mui/icons-material/AssignmentReturnOutlined';
import BackupIcon from '@mui/icons-material/BackupOutlined';
import BadgeIcon from '@mui/icons-material/BadgeOutlined';
import BalanceIcon from '@mui/icons-material/BalanceOutlined';
import BarChartIcon from '@mui/icons-material/BarChartOutlined';
import BookmarkAddIcon from '@mui/icons-material/BookmarkAddOutlined';
import BuildIcon from '@mui/icons-material/BuildOutlined';
import CategoryIcon from '@mui/icons-material/CategoryOutlined';
import ChatIcon from '@mui/icons-material/ChatOutlined';
import ChildCareIcon from '@mui/icons-material/ChildCareOutlined';
import CloudOffIcon from '@mui/icons-material/CloudOffOutlined';
import ContentCutIcon from '@mui/icons-material/ContentCutOutlined';
import CreditScoreIcon from '@mui/icons-material/CreditScoreOutlined';
import DashboardIcon from '@mui/icons-material/DashboardOutlined';
import DescriptionIcon from '@mui/icons-material/DescriptionOutlined';
import DevicesIcon from '@mui/icons-material/DevicesOutlined';
import EditNoteIcon from '@mui/icons-material/EditNoteOutlined';
import EmojiEventsIcon from '@mui/icons-material/EmojiEventsOutlined';
import EngineeringIcon from '@mui/icons-material/EngineeringOutlined';
import EventAvailableIcon from '@mui/icons-material/EventAvailableOutlined';
import FactCheckIcon from '@mui/icons-material/FactCheckOutlined';
import FactoryIcon from '@mui/icons-material/FactoryOutlined';
import GavelIcon from '@mui/icons-material/GavelOutlined';
import GridOnIcon from '@mui/icons-material/GridOnOutlined';
import HandshakeIcon from '@mui/icons-material/HandshakeOutlined';
import HelpIcon from '@mui/icons-material/HelpOutlined';
import HistoryIcon from '@mui/icons-material/HistoryOutlined';
import HourglassBottomIcon from '@mui/icons-material/HourglassBottomOutlined';
import InsightsIcon from '@mui/icons-material/InsightsOutlined';
import Inventory2Icon from '@mui/icons-material/Inventory2Outlined';
import LayersIcon from '@mui/icons-material/LayersOutlined';
import ListAltIcon from '@mui/icons-material/ListAltOutlined';
import LocalOfferIcon from '@mui/icons-material/LocalOfferOutlined';
import LocalShippingIcon from '@mui/icons-material/LocalShippingOutlined';
import LoyaltyIcon from '@mui/icons-material/LoyaltyOutlined';
import MenuBookIcon from '@mui/icons-material/MenuBookOutlined';
import MoveToInboxIcon from '@mui/icons-material/MoveToInboxOutlined';
import MultipleStopIcon from '@mui/icons-material/MultipleStopOutlined';
import NotificationImportantIcon from '@mui/icons-material/NotificationImportantOutlined';
import NotificationsIcon from '@mui/icons-material/NotificationsOutlined';
import OutboxIcon from '@mui/icons-material/OutboxOutlined';
import PaidIcon from '@mui/icons-material/PaidOutlined';
import PaymentsIcon from '@mui/icons-material/PaymentsOutlined';
import PeopleAltIcon from '@mui/icons-material/PeopleAltOutlined';
import PercentIcon from '@mui/icons-material/PercentOutlined';
import PointOfSaleIcon from '@mui/icons-material/PointOfSaleOutlined';
import PostAddIcon from '@mui/icons-material/PostAddOutlined';
import PrecisionManufacturingIcon from '@mui/icons-material/PrecisionManufacturingOutlined';
import QrCode2Icon from '@mui/icons-material/QrCode2Outlined';
import ReceiptLongIcon from '@mui/icons-material/ReceiptLongOutlined';
import ReceiptIcon from '@mui/icons-material/ReceiptOutlined';
import RemoveShoppingCartIcon from '@mui/icons-material/RemoveShoppingCartOutlined';
import ReplayIcon from '@mui/icons-material/ReplayOutlined';
import RequestQuoteIcon from '@mui/icons-material/RequestQuoteOutlined';
import SchoolIcon from '@mui/icons-material/SchoolOutlined';
import SearchIcon from '@mui/icons-material/SearchOutlined';
import SettingsIcon from '@mui/icons-material/SettingsOutlined';
import ShoppingCartIcon from '@mui/icons-material/ShoppingCartOutlined';
import StoreIcon from '@mui/icons-material/StoreOutlined';
import StraightenIcon from '@mui/icons-material/StraightenOutlined';
import SummarizeIcon from '@mui/icons-material/SummarizeOutlined';
import SupportAgentIcon from '@mui/icons-material/SupportAgentOutlined';
import SwapHorizIcon from '@mui/icons-material/SwapHorizOutlined';
import TaskAltIcon from '@mui/icons-material/TaskAltOutlined';
import UploadFileIcon from '@mui/icons-material/UploadFileOutlined';
import VerifiedUserIcon from '@mui/icons-material/VerifiedUserOutlined';
import WbSunnyIcon from '@mui/icons-material/WbSunnyOutlined';
import type SvgIcon from '@mui/material/SvgIcon';
import type { MessageKey } from '#platform/messages.ts';

/**
 * One menu entry. The optional fields are conditions that are joined with "and" in
 * `useAllowedNavItems`, and a missing `perm` or `special` counts as met. `/stock/opening` shows
 * how they add up: it appears only if `can('stock', 'create')` and `special('adjustStock')` both
 * hold and the line filter accepts the entry. The dashboard, search and help entries set none of
 * the three, so no right can hide them. The bottom tabs in `tabs.ts` reuse the types of `path`,
 * `label`, `icon` and `perm`, so a change to one of these reaches the tab bar too.
 */
export interface NavItem {
  /**
   * Doubles as the prefix by which `matchNavItem` finds the current entry, so it needs a leading
   * slash and no trailing one: `coversPath` adds the slash itself, and "/stock/" would then look
   * for "/stock//". Nested entries may overlap, because the longest match wins. For
   * "/stock/audit/7" both "/stock" (6 characters) and "/stock/audit" (12) match, and the second is
   * chosen although it stands much later in the table. "/" matches nothing but itself, so an
   * unlisted screen such as "/my-pin" has no current entry instead of falling back to the
   * dashboard.
   */
  path: string;
  /**
   * A message key and not the text to show, so the table holds no wording in any language and the
   * type checker rejects a key that `MessageKey` does not know. The navigation tests also identify
   * entries by this key, so renaming one means changing the expected values there.
   */
  label: MessageKey;
  /**
   * The icon component itself, not a rendered element, so whoever draws the entry decides on size
   * and colour. `BottomTab` takes this type for both its normal and its active icon. The table
   * imports the outlined variants under names without "Outlined", whereas `tabs.ts` keeps the
   * suffix because it needs the outlined and the filled form side by side; mind this when moving
   * an entry's icon from one file to the other.
   */
  icon: typeof SvgIcon;
  /**
   * Module first, then action. It is a tuple and not an array so that `can(...item.perm)`
   * type-checks as a call with exactly two arguments: `['billing', 'create']` becomes
   * `can('billing', 'create')`. Swapping the two is a compile error as long as the two types share
   * no value. Without it the entry passes this check for everybody. Screens of one module may ask
   * for different actions, as with `/stock`, which needs `view`, and `/stock/bulk-edit`, which
   * needs `edit`, so a staff member who may only look at stock sees the first and not the second.
   */
  perm?: [PermissionModule, PermissionAction];
  /** Needed as well as `perm`. */
  special?: SpecialRight;
  /**
   * Ties the entry to one business line; `useAllowedNavItems` passes the whole entry to the shop's
   * line filter, which is applied on top of the rights. An entry can name one line at most, so a
   * screen that serves several lines leaves this out, as `/invoices` does while `/billing/new`
   * names retail. All entries under the wholesale and production headings carry their line. Once
   * these are filtered out, `groupNavItems` finds no entry with that heading, and the heading
   * disappears with them. The bottom tabs do not use this field but decide with their own `when`.
   */
  line?: BusinessLine;
  /** The heading it stands under; empty for the untitled top group. */
  group: MessageKey | '';
}

/**
 * Stamps one heading on a block of entries, so that the table need not repeat it in each of them.
 * The parameter type leaves `group` out, which makes it an error to write one inside a block, and
 * it also gives the literals their context: `['stock', 'view']` is checked as a `perm` tuple
 * instead of widening to `string[]`. Each entry is copied, not altered. Since `groupNavItems`
 * collects headings in order of first appearance, the order of the `under` calls is the order of
 * the headings, and two calls with the same heading would end up as one group at the place of the
 * first.
 */
const under = (group: NavItem['group'], items: Omit<NavItem, 'group'>[]) => items.map((item) => ({ ...item, group }));

/** Every screen that the menus offer, in menu order. */
export const NAV_ITEMS: NavItem[] = [
  ...under('', [
    { path: '/', label: 'nav.dashboard', icon: DashboardIcon },
    { path: '/search', label: 'nav.search', icon: SearchIcon },
  ]),
  ...under('nav.groupSales', [
    { path: '/billing/new', label: 'nav.billing', icon: PointOfSaleIcon, perm: ['billing', 'create'], line: 'retail' },
    { path: '/invoices', label: 'nav.invoices', icon: ReceiptLongIcon, perm: ['billing', 'view'] },
    { path: '/estimates', label: 'nav.estimates', icon: RequestQuoteIcon, perm: ['estimates', 'view'], line: 'retail' },
    { path: '/exchange', label: 'nav.exchange', icon: SwapHorizIcon, perm: ['returns', 'create'] },
    { path: '/exchange/credit-notes', label: 'nav.creditNotes', icon: CreditScoreIcon, perm: ['returns', 'view'] },
    { path: '/exchange/reports', label: 'nav.returnReports', icon: AssignmentReturnIcon, perm: ['returns', 'view'] },
    {
      path: '/special-orders',
      label: 'nav.specialOrders',
      icon: BookmarkAddIcon,
      perm: ['billing', 'view'],
      line: 'retail',
    },
    {
      path: '/lost-sales',
      label: 'nav.lostSales',
      icon: RemoveShoppingCartIcon,
      perm: ['billing', 'view'],
      line: 'retail',
    },
    { path: '/offline-bills', label: 'nav.offlineBills', icon: CloudOffIcon, perm: ['billing', 'create'] },
  ]),
  ...under('nav.groupStock', [
    { path: '/stock', label: 'nav.stock', icon: Inventory2Icon, perm: ['stock', 'view'] },
    { path: '/stock/find', label: 'nav.findSize', icon: StraightenIcon, perm: ['stock', 'view'] },
    { path: '/stock/alerts', label: 'nav.stockAlerts', icon: NotificationImportantIcon, perm: ['stock', 'view'] },
    {
      path: '/stock/opening',
      label: 'nav.openingStock',
      icon: MoveToInboxIcon,
      perm: ['stock', 'create'],
      special: 'adjustStock',
    },
    { path: '/stock/model', label: 'nav.modelStock', icon: GridOnIcon, perm: ['stock', 'view'] },
    { path: '/stock/dead', label: 'nav.deadStock', icon: HourglassBottomIcon, perm: ['stock', 'view'] },
    { path: '/stock/seasons', label: 'nav.seasons', icon: WbSunnyIcon, perm: ['stock', 'view'] },
    { path: '/stock/bulk-edit', label: 'nav.bulkEdit', icon: EditNoteIcon, perm: ['stock', 'edit'] },
    { path: '/purchases', label: 'nav.purchases', icon: ShoppingCartIcon, perm: ['purchases', 'view'] },
    { path: '/purchases/returns/new', label: 'nav.purchaseReturn', icon: OutboxIcon, perm: ['purchases', 'create'] },
    { path: '/purchase-orders', label: 'nav.purchaseOrders', icon: AssignmentIcon, perm: ['purchases', 'view'] },
    { path: '/suppliers', label: 'nav.suppliers', icon: LocalShippingIcon, perm: ['purchases', 'view'] },
    {
      path: '/suppliers/schemes',
      label: 'nav.supplierSchemes',
      icon: PercentIcon,
      perm: ['purchases', 'view'],
      special: 'seeCost',
    },
    {
      path: '/suppliers/consignment',
      label: 'nav.consignment',
      icon: HandshakeIcon,
      perm: ['purchases', 'view'],
      special: 'seeCost',
    },
    { path: '/labels', label: 'nav.labels', icon: QrCode2Icon, perm: ['labels', 'view'] },
    { path: '/stock/audit', label: 'nav.stockAudit', icon: FactCheckIcon, perm: ['stock', 'edit'] },
    { path: '/transfers', label: 'nav.transfers', icon: MultipleStopIcon, perm: ['transfers', 'view'] },
    { path: '/reorder', label: 'nav.reorder', icon: ReplayIcon, perm: ['purchases', 'view'] },
  ]),
  ...under('nav.groupWholesale', [
    {
      path: '/wholesale/parties',
      label: 'nav.wsParties',
      icon: StoreIcon,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/orders',
      label: 'nav.wsOrders',
      icon: ListAltIcon,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/challans',
      label: 'nav.wsChallans',
      icon: DescriptionIcon,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/invoices/new',
      label: 'nav.wsInvoice',
      icon: PostAddIcon,
      perm: ['wholesale', 'create'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/invoices',
      label: 'nav.wsBills',
      icon: ReceiptIcon,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/cheques',
      label: 'nav.wsCheques',
      icon: PaymentsIcon,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/cartons',
      label: 'nav.wsCartons',
      icon: ArchiveIcon,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/cut-sizes',
      label: 'nav.wsCutSizes',
      icon: ContentCutIcon,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/agents',
      label: 'nav.wsAgents',
      icon: SupportAgentIcon,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/reports',
      label: 'nav.wsReports',
      icon: InsightsIcon,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
  ]),
  ...under('nav.groupProduction', [
    {
      path: '/production/orders',
      label: 'nav.prodOrders',
      icon: PrecisionManufacturingIcon,
      perm: ['production', 'view'],
      line: 'production',
    },
    {
      path: '/production/materials',
      label: 'nav.prodMaterials',
      icon: LayersIcon,
      perm: ['production', 'view'],
      line: 'production',
    },
    {
      path: '/production/bom',
      label: 'nav.prodBom',
      icon: AccountTreeIcon,
      perm: ['production', 'view'],
      line: 'production',
    },
    {
      path: '/production/karigars',
      label: 'nav.prodKarigars',
      icon: EngineeringIcon,
      perm: ['production', 'view'],
      line: 'production',
    },
    {
      path: '/production/jobwork',
      label: 'nav.prodJobwork',
      icon: FactoryIcon,
      perm: ['production', 'view'],
      line: 'production',
    },
    {
      path: '/production/reports',
      label: 'nav.prodReports',
      icon: AnalyticsIcon,
      perm: ['production', 'view'],
      line: 'production',
    },
  ]),
  ...under('nav.groupService', [
    { path: '/repair', label: 'nav.repair', icon: BuildIcon, perm: ['repair', 'view'], line: 'repair' },
    { path: '/claims', label: 'nav.claims', icon: VerifiedUserIcon, perm: ['claims', 'view'] },
    { path: '/claims/suppliers', label: 'nav.supplierClaims', icon: GavelIcon, perm: ['claims', 'view'] },
  ]),
  ...under('nav.groupMoney', [
    { path: '/customers', label: 'nav.customers', icon: PeopleAltIcon, perm: ['customers', 'view'] },
    {
      path: '/customers/sizes-due',
      label: 'nav.sizesDue',
      icon: ChildCareIcon,
      perm: ['customers', 'view'],
      line: 'retail',
    },
    { path: '/udhaar', label: 'nav.udhaar', icon: AccountBalanceWalletIcon, perm: ['udhaar', 'view'] },
    { path: '/offers', label: 'nav.offers', icon: LocalOfferIcon, perm: ['offers', 'view'] },
    { path: '/loyalty', label: 'nav.loyalty', icon: LoyaltyIcon, perm: ['offers', 'view'], line: 'retail' },
    { path: '/schools', label: 'nav.schools', icon: SchoolIcon, perm: ['customers', 'view'], line: 'retail' },
    { path: '/daybook', label: 'nav.daybook', icon: MenuBookIcon, perm: ['daybook', 'view'] },
    { path: '/bank-reco', label: 'nav.bankReco', icon: AccountBalanceIcon, perm: ['daybook', 'view'] },
    { path: '/opening-balances', label: 'nav.openingBalances', icon: BalanceIcon, perm: ['settings', 'view'] },
    { path: '/expenses', label: 'nav.expenses', icon: PaidIcon, perm: ['expenses', 'view'] },
    { path: '/day-close', label: 'nav.dayClose', icon: EventAvailableIcon, perm: ['daybook', 'view'] },
    { path: '/reports', label: 'nav.reports', icon: BarChartIcon, perm: ['reports', 'view'] },
    { path: '/reports/gst', label: 'nav.gst', icon: SummarizeIcon, perm: ['reports', 'view'], special: 'seeTotals' },
  ]),
  ...under('nav.groupAdmin', [
    { path: '/approvals', label: 'nav.approvals', icon: TaskAltIcon, perm: ['approvals', 'approve'] },
    { path: '/staff', label: 'nav.staff', icon: BadgeIcon, perm: ['staff', 'view'] },
    { path: '/incentives', label: 'nav.incentives', icon: EmojiEventsIcon, perm: ['staff', 'view'] },
    { path: '/devices', label: 'nav.devices', icon: DevicesIcon, perm: ['settings', 'view'] },
    { path: '/messages', label: 'nav.messages', icon: ChatIcon, perm: ['customers', 'view'] },
    { path: '/imports', label: 'nav.imports', icon: UploadFileIcon, perm: ['settings', 'edit'] },
    { path: '/backup', label: 'nav.backup', icon: BackupIcon, perm: ['settings', 'edit'] },
    { path: '/audit', label: 'nav.audit', icon: HistoryIcon, perm: ['audit', 'view'] },
    { path: '/settings', label: 'nav.settings', icon: SettingsIcon, perm: ['settings', 'view'] },
    { path: '/settings/masters', label: 'nav.masters', icon: CategoryIcon, perm: ['settings', 'view'] },
    { path: '/notifications', label: 'nav.notifications', icon: NotificationsIcon, perm: ['approvals', 'approve'] },
    { path: '/help', label: 'nav.help', icon: HelpIcon },
  ]),
];
