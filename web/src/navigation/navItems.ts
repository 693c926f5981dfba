import type { PermissionAction, PermissionModule, SpecialRight } from '@mirvo/domain/permissions.ts';
import type { BusinessLine } from '@mirvo/domain/shopSettings.ts';
import AccountBalance from '@mui/icons-material/AccountBalanceOutlined';
import AccountBalanceWallet from '@mui/icons-material/AccountBalanceWalletOutlined';
import AccountTree from '@mui/icons-material/AccountTreeOutlined';
import Analytics from '@mui/icons-material/AnalyticsOutlined';
import Archive from '@mui/icons-material/ArchiveOutlined';
import Assignment from '@mui/icons-material/AssignmentOutlined';
import AssignmentReturn from '@mui/icons-material/AssignmentReturnOutlined';
import Backup from '@mui/icons-material/BackupOutlined';
import Badge from '@mui/icons-material/BadgeOutlined';
import Balance from '@mui/icons-material/BalanceOutlined';
import BarChart from '@mui/icons-material/BarChartOutlined';
import BookmarkAdd from '@mui/icons-material/BookmarkAddOutlined';
import Build from '@mui/icons-material/BuildOutlined';
import Category from '@mui/icons-material/CategoryOutlined';
import Chat from '@mui/icons-material/ChatOutlined';
import ChildCare from '@mui/icons-material/ChildCareOutlined';
import CloudOff from '@mui/icons-material/CloudOffOutlined';
import ContentCut from '@mui/icons-material/ContentCutOutlined';
import CreditScore from '@mui/icons-material/CreditScoreOutlined';
import Dashboard from '@mui/icons-material/DashboardOutlined';
import Description from '@mui/icons-material/DescriptionOutlined';
import Devices from '@mui/icons-material/DevicesOutlined';
import EditNote from '@mui/icons-material/EditNoteOutlined';
import EmojiEvents from '@mui/icons-material/EmojiEventsOutlined';
import Engineering from '@mui/icons-material/EngineeringOutlined';
import EventAvailable from '@mui/icons-material/EventAvailableOutlined';
import FactCheck from '@mui/icons-material/FactCheckOutlined';
import Factory from '@mui/icons-material/FactoryOutlined';
import Gavel from '@mui/icons-material/GavelOutlined';
import GridOn from '@mui/icons-material/GridOnOutlined';
import Handshake from '@mui/icons-material/HandshakeOutlined';
import Help from '@mui/icons-material/HelpOutlined';
import History from '@mui/icons-material/HistoryOutlined';
import HourglassBottom from '@mui/icons-material/HourglassBottomOutlined';
import Insights from '@mui/icons-material/InsightsOutlined';
import Inventory2 from '@mui/icons-material/Inventory2Outlined';
import Layers from '@mui/icons-material/LayersOutlined';
import ListAlt from '@mui/icons-material/ListAltOutlined';
import LocalOffer from '@mui/icons-material/LocalOfferOutlined';
import LocalShipping from '@mui/icons-material/LocalShippingOutlined';
import Loyalty from '@mui/icons-material/LoyaltyOutlined';
import MenuBook from '@mui/icons-material/MenuBookOutlined';
import MoveToInbox from '@mui/icons-material/MoveToInboxOutlined';
import MultipleStop from '@mui/icons-material/MultipleStopOutlined';
import NotificationImportant from '@mui/icons-material/NotificationImportantOutlined';
import Notifications from '@mui/icons-material/NotificationsOutlined';
import Outbox from '@mui/icons-material/OutboxOutlined';
import Paid from '@mui/icons-material/PaidOutlined';
import Payments from '@mui/icons-material/PaymentsOutlined';
import PeopleAlt from '@mui/icons-material/PeopleAltOutlined';
import Percent from '@mui/icons-material/PercentOutlined';
import PointOfSale from '@mui/icons-material/PointOfSaleOutlined';
import PostAdd from '@mui/icons-material/PostAddOutlined';
import PrecisionManufacturing from '@mui/icons-material/PrecisionManufacturingOutlined';
import QrCode2 from '@mui/icons-material/QrCode2Outlined';
import ReceiptLong from '@mui/icons-material/ReceiptLongOutlined';
import Receipt from '@mui/icons-material/ReceiptOutlined';
import RemoveShoppingCart from '@mui/icons-material/RemoveShoppingCartOutlined';
import Replay from '@mui/icons-material/ReplayOutlined';
import RequestQuote from '@mui/icons-material/RequestQuoteOutlined';
import School from '@mui/icons-material/SchoolOutlined';
import Search from '@mui/icons-material/SearchOutlined';
import Settings from '@mui/icons-material/SettingsOutlined';
import ShoppingCart from '@mui/icons-material/ShoppingCartOutlined';
import Store from '@mui/icons-material/StoreOutlined';
import Straighten from '@mui/icons-material/StraightenOutlined';
import Summarize from '@mui/icons-material/SummarizeOutlined';
import SupportAgent from '@mui/icons-material/SupportAgentOutlined';
import SwapHoriz from '@mui/icons-material/SwapHorizOutlined';
import TaskAlt from '@mui/icons-material/TaskAltOutlined';
import UploadFile from '@mui/icons-material/UploadFileOutlined';
import VerifiedUser from '@mui/icons-material/VerifiedUserOutlined';
import WbSunny from '@mui/icons-material/WbSunnyOutlined';
import type SvgIcon from '@mui/material/SvgIcon';
import type { MessageKey } from '#platform/messages.ts';

export interface NavItem {
  path: string;
  label: MessageKey;
  icon: typeof SvgIcon;
  perm?: [PermissionModule, PermissionAction];
  /** Needed as well as `perm`. */
  special?: SpecialRight;
  line?: BusinessLine;
  /** The heading it stands under; empty for the untitled top group. */
  group: MessageKey | '';
}

const under = (group: NavItem['group'], items: Omit<NavItem, 'group'>[]) => items.map((item) => ({ ...item, group }));

/** Every screen that the menus offer, in menu order. */
export const NAV_ITEMS: NavItem[] = [
  ...under('', [
    { path: '/', label: 'nav.dashboard', icon: Dashboard },
    { path: '/search', label: 'nav.search', icon: Search },
  ]),
  ...under('nav.groupSales', [
    { path: '/billing/new', label: 'nav.billing', icon: PointOfSale, perm: ['billing', 'create'], line: 'retail' },
    { path: '/invoices', label: 'nav.invoices', icon: ReceiptLong, perm: ['billing', 'view'] },
    { path: '/estimates', label: 'nav.estimates', icon: RequestQuote, perm: ['estimates', 'view'], line: 'retail' },
    { path: '/exchange', label: 'nav.exchange', icon: SwapHoriz, perm: ['returns', 'view'] },
    { path: '/exchange/credit-notes', label: 'nav.creditNotes', icon: CreditScore, perm: ['returns', 'view'] },
    { path: '/exchange/reports', label: 'nav.returnReports', icon: AssignmentReturn, perm: ['returns', 'view'] },
    {
      path: '/special-orders',
      label: 'nav.specialOrders',
      icon: BookmarkAdd,
      perm: ['billing', 'view'],
      line: 'retail',
    },
    {
      path: '/lost-sales',
      label: 'nav.lostSales',
      icon: RemoveShoppingCart,
      perm: ['billing', 'view'],
      line: 'retail',
    },
    { path: '/offline-bills', label: 'nav.offlineBills', icon: CloudOff, perm: ['billing', 'create'] },
  ]),
  ...under('nav.groupStock', [
    { path: '/stock', label: 'nav.stock', icon: Inventory2, perm: ['stock', 'view'] },
    { path: '/stock/find', label: 'nav.findSize', icon: Straighten, perm: ['stock', 'view'] },
    { path: '/stock/alerts', label: 'nav.stockAlerts', icon: NotificationImportant, perm: ['stock', 'view'] },
    {
      path: '/stock/opening',
      label: 'nav.openingStock',
      icon: MoveToInbox,
      perm: ['stock', 'create'],
      special: 'adjustStock',
    },
    { path: '/stock/model', label: 'nav.modelStock', icon: GridOn, perm: ['stock', 'view'] },
    { path: '/stock/dead', label: 'nav.deadStock', icon: HourglassBottom, perm: ['stock', 'view'] },
    { path: '/stock/seasons', label: 'nav.seasons', icon: WbSunny, perm: ['stock', 'view'] },
    { path: '/stock/bulk-edit', label: 'nav.bulkEdit', icon: EditNote, perm: ['stock', 'edit'] },
    { path: '/purchases', label: 'nav.purchases', icon: ShoppingCart, perm: ['purchases', 'view'] },
    { path: '/purchases/returns/new', label: 'nav.purchaseReturn', icon: Outbox, perm: ['purchases', 'create'] },
    { path: '/purchase-orders', label: 'nav.purchaseOrders', icon: Assignment, perm: ['purchases', 'view'] },
    { path: '/suppliers', label: 'nav.suppliers', icon: LocalShipping, perm: ['purchases', 'view'] },
    {
      path: '/suppliers/schemes',
      label: 'nav.supplierSchemes',
      icon: Percent,
      perm: ['purchases', 'view'],
      special: 'seeCost',
    },
    {
      path: '/suppliers/consignment',
      label: 'nav.consignment',
      icon: Handshake,
      perm: ['purchases', 'view'],
      special: 'seeCost',
    },
    { path: '/labels', label: 'nav.labels', icon: QrCode2, perm: ['labels', 'view'] },
    { path: '/stock/audit', label: 'nav.stockAudit', icon: FactCheck, perm: ['stock', 'edit'] },
    { path: '/transfers', label: 'nav.transfers', icon: MultipleStop, perm: ['transfers', 'view'] },
    { path: '/reorder', label: 'nav.reorder', icon: Replay, perm: ['purchases', 'view'] },
  ]),
  ...under('nav.groupWholesale', [
    { path: '/wholesale/parties', label: 'nav.wsParties', icon: Store, perm: ['wholesale', 'view'], line: 'wholesale' },
    { path: '/wholesale/orders', label: 'nav.wsOrders', icon: ListAlt, perm: ['wholesale', 'view'], line: 'wholesale' },
    {
      path: '/wholesale/challans',
      label: 'nav.wsChallans',
      icon: Description,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/invoices/new',
      label: 'nav.wsInvoice',
      icon: PostAdd,
      perm: ['wholesale', 'create'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/invoices',
      label: 'nav.wsBills',
      icon: Receipt,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/cheques',
      label: 'nav.wsCheques',
      icon: Payments,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/cartons',
      label: 'nav.wsCartons',
      icon: Archive,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/cut-sizes',
      label: 'nav.wsCutSizes',
      icon: ContentCut,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/agents',
      label: 'nav.wsAgents',
      icon: SupportAgent,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
    {
      path: '/wholesale/reports',
      label: 'nav.wsReports',
      icon: Insights,
      perm: ['wholesale', 'view'],
      line: 'wholesale',
    },
  ]),
  ...under('nav.groupProduction', [
    {
      path: '/production/orders',
      label: 'nav.prodOrders',
      icon: PrecisionManufacturing,
      perm: ['production', 'view'],
      line: 'production',
    },
    {
      path: '/production/materials',
      label: 'nav.prodMaterials',
      icon: Layers,
      perm: ['production', 'view'],
      line: 'production',
    },
    {
      path: '/production/bom',
      label: 'nav.prodBom',
      icon: AccountTree,
      perm: ['production', 'view'],
      line: 'production',
    },
    {
      path: '/production/karigars',
      label: 'nav.prodKarigars',
      icon: Engineering,
      perm: ['production', 'view'],
      line: 'production',
    },
    {
      path: '/production/jobwork',
      label: 'nav.prodJobwork',
      icon: Factory,
      perm: ['production', 'view'],
      line: 'production',
    },
    {
      path: '/production/reports',
      label: 'nav.prodReports',
      icon: Analytics,
      perm: ['production', 'view'],
      line: 'production',
    },
  ]),
  ...under('nav.groupService', [
    { path: '/repair', label: 'nav.repair', icon: Build, perm: ['repair', 'view'], line: 'repair' },
    { path: '/claims', label: 'nav.claims', icon: VerifiedUser, perm: ['claims', 'view'] },
    { path: '/claims/suppliers', label: 'nav.supplierClaims', icon: Gavel, perm: ['claims', 'view'] },
  ]),
  ...under('nav.groupMoney', [
    { path: '/customers', label: 'nav.customers', icon: PeopleAlt, perm: ['customers', 'view'] },
    {
      path: '/customers/sizes-due',
      label: 'nav.sizesDue',
      icon: ChildCare,
      perm: ['customers', 'view'],
      line: 'retail',
    },
    { path: '/udhaar', label: 'nav.udhaar', icon: AccountBalanceWallet, perm: ['udhaar', 'view'] },
    { path: '/offers', label: 'nav.offers', icon: LocalOffer, perm: ['offers', 'view'] },
    { path: '/loyalty', label: 'nav.loyalty', icon: Loyalty, perm: ['offers', 'view'], line: 'retail' },
    { path: '/schools', label: 'nav.schools', icon: School, perm: ['customers', 'view'], line: 'retail' },
    { path: '/daybook', label: 'nav.daybook', icon: MenuBook, perm: ['daybook', 'view'] },
    { path: '/bank-reco', label: 'nav.bankReco', icon: AccountBalance, perm: ['daybook', 'view'] },
    { path: '/opening-balances', label: 'nav.openingBalances', icon: Balance, perm: ['settings', 'view'] },
    { path: '/expenses', label: 'nav.expenses', icon: Paid, perm: ['expenses', 'view'] },
    { path: '/day-close', label: 'nav.dayClose', icon: EventAvailable, perm: ['daybook', 'view'] },
    { path: '/reports', label: 'nav.reports', icon: BarChart, perm: ['reports', 'view'] },
    { path: '/reports/gst', label: 'nav.gst', icon: Summarize, perm: ['reports', 'view'] },
  ]),
  ...under('nav.groupAdmin', [
    { path: '/approvals', label: 'nav.approvals', icon: TaskAlt, perm: ['approvals', 'approve'] },
    { path: '/staff', label: 'nav.staff', icon: Badge, perm: ['staff', 'view'] },
    { path: '/incentives', label: 'nav.incentives', icon: EmojiEvents, perm: ['staff', 'view'] },
    { path: '/devices', label: 'nav.devices', icon: Devices, perm: ['settings', 'view'] },
    { path: '/messages', label: 'nav.messages', icon: Chat, perm: ['customers', 'view'] },
    { path: '/imports', label: 'nav.imports', icon: UploadFile, perm: ['settings', 'edit'] },
    { path: '/backup', label: 'nav.backup', icon: Backup, perm: ['settings', 'edit'] },
    { path: '/audit', label: 'nav.audit', icon: History, perm: ['audit', 'view'] },
    { path: '/settings', label: 'nav.settings', icon: Settings, perm: ['settings', 'view'] },
    { path: '/settings/masters', label: 'nav.masters', icon: Category, perm: ['settings', 'view'] },
    { path: '/notifications', label: 'nav.notifications', icon: Notifications, perm: ['approvals', 'approve'] },
    { path: '/help', label: 'nav.help', icon: Help },
  ]),
];
