import type { BusinessLine } from '@mirvo/domain/shopSettings.ts';
import AccountBalanceOutlined from '@mui/icons-material/AccountBalanceOutlined';
import AccountTreeOutlined from '@mui/icons-material/AccountTreeOutlined';
import BuildOutlined from '@mui/icons-material/BuildOutlined';
import Inventory2Outlined from '@mui/icons-material/Inventory2Outlined';
import LocalShippingOutlined from '@mui/icons-material/LocalShippingOutlined';
import LockOutlined from '@mui/icons-material/LockOutlined';
import LoyaltyOutlined from '@mui/icons-material/LoyaltyOutlined';
import NotificationsOutlined from '@mui/icons-material/NotificationsOutlined';
import PaymentsOutlined from '@mui/icons-material/PaymentsOutlined';
import Percent from '@mui/icons-material/Percent';
import PrecisionManufacturingOutlined from '@mui/icons-material/PrecisionManufacturingOutlined';
import PrintOutlined from '@mui/icons-material/PrintOutlined';
import QrCode2 from '@mui/icons-material/QrCode2';
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined';
import StorefrontOutlined from '@mui/icons-material/StorefrontOutlined';
import SwapHoriz from '@mui/icons-material/SwapHoriz';
import TrendingDown from '@mui/icons-material/TrendingDown';
import type { ComponentType } from 'react';
import { BusinessLinesSection } from '#settings/BusinessLinesSection.tsx';
import type { SectionProps } from '#settings/editSettingsKeys.ts';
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

export interface SettingsSection {
  key: keyof (typeof import('../../../../../locales/en/settings.json'))['sections'];
  icon: typeof Percent;
  /** Offered only while this business line is on. */
  line?: BusinessLine;
  /** Left out for the printers, which need neither the shop nor a right. */
  Form?: ComponentType<SectionProps>;
}

export const SETTINGS_SECTIONS: readonly SettingsSection[] = [
  { key: 'profile', icon: StorefrontOutlined, Form: ShopProfileSection },
  { key: 'lines', icon: AccountTreeOutlined, Form: BusinessLinesSection },
  { key: 'tax', icon: Percent, Form: TaxSection },
  { key: 'bills', icon: ReceiptLongOutlined, Form: BillsSection },
  { key: 'exchange', icon: SwapHoriz, Form: ExchangeSection },
  { key: 'stock', icon: Inventory2Outlined, Form: StockSection },
  { key: 'markdown', icon: TrendingDown, Form: MarkdownSection },
  { key: 'labels', icon: QrCode2, Form: LabelsSection },
  { key: 'loyalty', icon: LoyaltyOutlined, Form: LoyaltySection },
  { key: 'reminders', icon: NotificationsOutlined, Form: RemindersSection },
  { key: 'wholesale', icon: LocalShippingOutlined, line: 'wholesale', Form: WholesaleSection },
  { key: 'stages', icon: PrecisionManufacturingOutlined, line: 'production', Form: ProductionStagesSection },
  { key: 'repair', icon: BuildOutlined, line: 'repair', Form: RepairSection },
  { key: 'expenses', icon: PaymentsOutlined, Form: ExpenseHeadsSection },
  { key: 'tally', icon: AccountBalanceOutlined, Form: TallySection },
  { key: 'security', icon: LockOutlined, Form: SecuritySection },
  { key: 'printers', icon: PrintOutlined },
];
