/*
 * Turns the type of a search hit into an icon, a heading and the path of its screen, and a status
 * into a colour tone. One table serves both icon and path. A type that is missing from the table
 * gets the magnifying glass, and its path comes from the hit itself.
 */
import type { SearchHit } from '@mirvo/domain/api/search.ts';
import BookmarkAddOutlinedIcon from '@mui/icons-material/BookmarkAddOutlined';
import BuildOutlinedIcon from '@mui/icons-material/BuildOutlined';
import CreditScoreOutlinedIcon from '@mui/icons-material/CreditScoreOutlined';
import Inventory2OutlinedIcon from '@mui/icons-material/Inventory2Outlined';
import LocalShippingOutlinedIcon from '@mui/icons-material/LocalShippingOutlined';
import PersonOutlinedIcon from '@mui/icons-material/PersonOutlined';
import ReceiptLongOutlinedIcon from '@mui/icons-material/ReceiptLongOutlined';
import SearchIcon from '@mui/icons-material/Search';
import ShoppingCartOutlinedIcon from '@mui/icons-material/ShoppingCartOutlined';
import StoreOutlinedIcon from '@mui/icons-material/StoreOutlined';
import VerifiedUserOutlinedIcon from '@mui/icons-material/VerifiedUserOutlined';
import type SvgIcon from '@mui/material/SvgIcon';
import { path } from '#platform/path.ts';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import type { Tone } from '#ui/tones.ts';

/**
 * Keyed by the hit's `type`. `list` is the path that searchResultPath extends with the id, so it
 * must be a list whose records open one level below it.
 */
const HIT_KINDS: Record<string, { icon: typeof SvgIcon; list: string }> = {
  INVOICE: { icon: ReceiptLongOutlinedIcon, list: '/invoices' },
  CUSTOMER: { icon: PersonOutlinedIcon, list: '/customers' },
  PARTY: { icon: StoreOutlinedIcon, list: '/wholesale/parties' },
  ARTICLE: { icon: Inventory2OutlinedIcon, list: '/stock' },
  SUPPLIER: { icon: LocalShippingOutlinedIcon, list: '/suppliers' },
  PURCHASE: { icon: ShoppingCartOutlinedIcon, list: '/purchases' },
  REPAIR: { icon: BuildOutlinedIcon, list: '/repair' },
  CLAIM: { icon: VerifiedUserOutlinedIcon, list: '/claims' },
  SPECIAL_ORDER: { icon: BookmarkAddOutlinedIcon, list: '/special-orders' },
  CREDIT_NOTE: { icon: CreditScoreOutlinedIcon, list: '/exchange/credit-notes' },
};

/**
 * The fallback keeps a type without an entry drawable.
 */
export const searchKindIcon = (type: string) => HIT_KINDS[type]?.icon ?? SearchIcon;
export const searchKindHeading = (type: string) => translateCodeOrWords('searchPage.type', type);

/** The screen that a hit opens. A kind that only the server knows brings its own path. */
export function searchResultPath(hit: SearchHit): string | undefined {
  // An INVOICE with the id 42 gives /invoices/42. The table wins even if the hit brings a path as
  // well.
  const kind = HIT_KINDS[hit.type];
  // A null path becomes undefined, so callers have a single empty value to test for.
  return kind ? kind.list + path`/${hit.id}` : (hit.path ?? undefined);
}

/**
 * Looks at the status word alone, whatever the type of the hit, so one word has the same tone
 * everywhere. A word in none of the lists gets 'default'.
 */
export function searchStatusTone(status: string): Tone {
  if (['CANCELLED', 'VOID', 'REJECTED', 'DISCONTINUED'].includes(status)) return 'error';
  if (['READY', 'ARRIVED', 'RESOLVED', 'DELIVERED'].includes(status)) return 'success';
  return ['CLEARANCE', 'IN_WORK', 'ORDERED'].includes(status) ? 'warning' : 'default';
}
