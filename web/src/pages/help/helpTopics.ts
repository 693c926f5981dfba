/*
 * Lists the help topics with their icon, the screens they explain, the right those screens need
 * and, for some, a business line. HelpPage filters the list by the shop's lines and keeps its
 * order. TopicPanel then finds the texts by key and picks the first usable path.
 */
import type { PermissionAction, PermissionModule } from '@mirvo/domain/permissions.ts';
import type { BusinessLine } from '@mirvo/domain/shopSettings.ts';
import AccountBalanceWalletOutlinedIcon from '@mui/icons-material/AccountBalanceWalletOutlined';
import BackupOutlinedIcon from '@mui/icons-material/BackupOutlined';
import BadgeOutlinedIcon from '@mui/icons-material/BadgeOutlined';
import BuildOutlinedIcon from '@mui/icons-material/BuildOutlined';
import CloudOffOutlinedIcon from '@mui/icons-material/CloudOffOutlined';
import FlagOutlinedIcon from '@mui/icons-material/FlagOutlined';
import Inventory2OutlinedIcon from '@mui/icons-material/Inventory2Outlined';
import LocalShippingOutlinedIcon from '@mui/icons-material/LocalShippingOutlined';
import PointOfSaleOutlinedIcon from '@mui/icons-material/PointOfSaleOutlined';
import PrecisionManufacturingOutlinedIcon from '@mui/icons-material/PrecisionManufacturingOutlined';
import QrCode2OutlinedIcon from '@mui/icons-material/QrCode2Outlined';
import StoreOutlinedIcon from '@mui/icons-material/StoreOutlined';
import SwapHorizOutlinedIcon from '@mui/icons-material/SwapHorizOutlined';
import type SvgIcon from '@mui/material/SvgIcon';
import type { MessageKey } from '#platform/messages.ts';

/**
 * Picks the topic names out of the message keys: `help.sections.billing.title` gives `billing`,
 * and a key of another shape, such as `help.title`, gives never and drops out of the union. A
 * topic without a title message therefore fails the type check.
 */
type TopicKeyOf<Key> = Key extends `help.sections.${infer Topic}.title` ? Topic : never;

/**
 * The key doubles as React key and as part of the panel's element ids, so it must be unique in the
 * list.
 */
export interface HelpTopic {
  key: TopicKeyOf<MessageKey>;
  icon: typeof SvgIcon;
  /** The screen that the topic explains: the first of these paths that is a route. */
  to: string[];
  /** Needed on that screen. */
  perm: [PermissionModule, PermissionAction];
  /**
   * Set only on topics that belong to one line of business; the others leave it out.
   */
  line?: BusinessLine;
}

/**
 * The order here is the order on the page. Within `to`, put the preferred screen first: `articles`
 * tries `/stock/new` before the plain `/stock`. A topic has one `perm` for all its paths, so the
 * fallbacks are held to the same right.
 */
export const HELP_TOPICS: HelpTopic[] = [
  { key: 'firstSteps', icon: FlagOutlinedIcon, to: ['/setup'], perm: ['settings', 'edit'] },
  { key: 'articles', icon: Inventory2OutlinedIcon, to: ['/stock/new', '/stock'], perm: ['stock', 'create'] },
  {
    key: 'purchase',
    icon: LocalShippingOutlinedIcon,
    to: ['/purchases/new', '/purchases'],
    perm: ['purchases', 'create'],
  },
  { key: 'billing', icon: PointOfSaleOutlinedIcon, to: ['/billing/new', '/billing'], perm: ['billing', 'create'] },
  {
    key: 'exchange',
    icon: SwapHorizOutlinedIcon,
    to: ['/exchange', '/returns/new', '/returns'],
    perm: ['returns', 'create'],
  },
  { key: 'udhaar', icon: AccountBalanceWalletOutlinedIcon, to: ['/udhaar'], perm: ['udhaar', 'view'] },
  { key: 'labels', icon: QrCode2OutlinedIcon, to: ['/labels'], perm: ['labels', 'view'] },
  { key: 'staff', icon: BadgeOutlinedIcon, to: ['/staff'], perm: ['staff', 'view'] },
  { key: 'backup', icon: BackupOutlinedIcon, to: ['/backup'], perm: ['settings', 'edit'] },
  { key: 'offline', icon: CloudOffOutlinedIcon, to: ['/offline-bills'], perm: ['billing', 'create'] },
  { key: 'wholesale', icon: StoreOutlinedIcon, to: ['/wholesale'], perm: ['wholesale', 'view'], line: 'wholesale' },
  {
    key: 'karkhana',
    icon: PrecisionManufacturingOutlinedIcon,
    to: ['/production', '/karkhana'],
    perm: ['production', 'view'],
    line: 'production',
  },
  { key: 'repair', icon: BuildOutlinedIcon, to: ['/repair'], perm: ['repair', 'view'], line: 'repair' },
];
