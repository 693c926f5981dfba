/*
 * Holds the table of settings sections, pairing each key with an icon and, where there is one, the
 * form that edits it. The forms are components taking SectionProps, so whoever renders an entry
 * has to supply the shop and whether it is editable. The table itself filters nothing: line
 * records a condition that its reader must apply, and a missing Form must be handled before
 * rendering.
 */
import type { BusinessLine } from '@mirvo/domain/shopSettings.ts';
import AccountBalanceOutlinedIcon from '@mui/icons-material/AccountBalanceOutlined';
import AccountTreeOutlinedIcon from '@mui/icons-material/AccountTreeOutlined';
import BuildOutlinedIcon from '@mui/icons-material/BuildOutlined';
import Inventory2OutlinedIcon from '@mui/icons-material/Inventory2Outlined';
import LocalShippingOutlinedIcon from '@mui/icons-material/LocalShippingOutlined';
import LockOutlinedIcon from '@mui/icons-material/LockOutlined';
import LoyaltyOutlinedIcon from '@mui/icons-material/LoyaltyOutlined';
import NotificationsOutlinedIcon from '@mui/icons-material/NotificationsOutlined';
import PaymentsOutlinedIcon from '@mui/icons-material/PaymentsOutlined';
import PercentIcon from '@mui/icons-material/Percent';
import PrecisionManufacturingOutlinedIcon from '@mui/icons-material/PrecisionManufacturingOutlined';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import QrCode2Icon from '@mui/icons-material/QrCode2';
import ReceiptLongOutlinedIcon from '@mui/icons-material/ReceiptLongOutlined';
import StorefrontOutlinedIcon from '@mui/icons-material/StorefrontOutlined';
import SwapHorizIcon from '@mui/icons-material/SwapHoriz';
import TrendingDownIcon from '@mui/icons-material/TrendingDown';
import type { ComponentType } from 'react';
import { BusinessLinesSection } from '#topics/settings/BusinessLinesSection.tsx';
import type { SectionProps } from '#topics/settings/editSettingsKeys.ts';
import { ExpenseHeadsSection, TallySection } from './sections/accountSections.tsx';
import { BillsSection } from './sections/BillsSection.tsx';
import { LabelsSection } from './sections/LabelsSection.tsx';
import { ProductionStagesSection, RepairSection, WholesaleSection } from './sections/lineSections.tsx';
import { LoyaltySection } from './sections/LoyaltySection.tsx';
import { MarkdownSection } from './sections/MarkdownSection.tsx';
import { ShopProfileSection } from './sections/ShopProfileSection.tsx';
import { ExchangeSection, RemindersSection, SecuritySection } from './sections/shortSections.tsx';
import { StockSection } from './sections/StockSection.tsx';
import { TaxSection } from './sections/TaxSection.tsx';

/**
 * One entry of the settings table. Both optional members change how an entry is treated: no line
 * means that it depends on no business line, and no Form means that there is no component here to
 * render.
 */
export interface SettingsSection {
  /**
   * The type is read from the sections object of the English messages, so a key without a title
   * there fails to compile. For example, 'repair' is allowed because settings.sections.repair is a
   * message. The import is used as a type and loads no JSON at run time.
   */
  key: keyof (typeof import('../../../../../locales/en/settings.json'))['sections'];
  /**
   * The Material icons share one component type, so the type of one stands for them all.
   */
  icon: typeof PercentIcon;
  /** Offered only while this business line is on. */
  line?: BusinessLine;
  /** Left out for the printers, which need neither the shop nor a right. */
  Form?: ComponentType<SectionProps>;
}

/**
 * The array fixes the order of the sections for whoever walks through it. Three entries depend on
 * a business line, and the section key need not equal the line: 'stages' belongs to the line
 * 'production'. The compiler checks that a key exists, but not that it is used once or that it is
 * paired with the right Form, so check both when adding an entry.
 */
export const SETTINGS_SECTIONS: readonly SettingsSection[] = [
  { key: 'profile', icon: StorefrontOutlinedIcon, Form: ShopProfileSection },
  { key: 'lines', icon: AccountTreeOutlinedIcon, Form: BusinessLinesSection },
  { key: 'tax', icon: PercentIcon, Form: TaxSection },
  { key: 'bills', icon: ReceiptLongOutlinedIcon, Form: BillsSection },
  { key: 'exchange', icon: SwapHorizIcon, Form: ExchangeSection },
  { key: 'stock', icon: Inventory2OutlinedIcon, Form: StockSection },
  { key: 'markdown', icon: TrendingDownIcon, Form: MarkdownSection },
  { key: 'labels', icon: QrCode2Icon, Form: LabelsSection },
  { key: 'loyalty', icon: LoyaltyOutlinedIcon, Form: LoyaltySection },
  { key: 'reminders', icon: NotificationsOutlinedIcon, Form: RemindersSection },
  { key: 'wholesale', icon: LocalShippingOutlinedIcon, line: 'wholesale', Form: WholesaleSection },
  { key: 'stages', icon: PrecisionManufacturingOutlinedIcon, line: 'production', Form: ProductionStagesSection },
  { key: 'repair', icon: BuildOutlinedIcon, line: 'repair', Form: RepairSection },
  { key: 'expenses', icon: PaymentsOutlinedIcon, Form: ExpenseHeadsSection },
  { key: 'tally', icon: AccountBalanceOutlinedIcon, Form: TallySection },
  { key: 'security', icon: LockOutlinedIcon, Form: SecuritySection },
  { key: 'printers', icon: PrintOutlinedIcon },
];
