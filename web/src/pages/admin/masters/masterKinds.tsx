/*
 * Describes, for each kind of master list, the right needed to change it, its editor and how an
 * entry turns into a row. The masters page looks up the chosen kind here and calls `row` with the
 * entry and the lookups that it has built from the loaded lists. A row function returns content
 * and no layout, which the page adds.
 */
import type { Category } from '@mirvo/domain/api/masters.ts';
import { pairsPerSet } from '@mirvo/domain/footwear.ts';
import { formatPercent } from '@mirvo/domain/money.ts';
import type { PermissionAction, PermissionModule } from '@mirvo/domain/permissions.ts';
import Box from '@mui/material/Box';
import type { ComponentType, ReactNode } from 'react';
import { masterLookups } from '#platform/masters.ts';
import { t } from '#platform/messages.ts';
import { colourLabel } from '#topics/footwear/labels.ts';
import { joinParts } from '#ui/format.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { MasterEntry, MasterKind } from '../api.ts';
import { BrandEditor } from './BrandEditor.tsx';
import { CategoryEditor } from './CategoryEditor.tsx';
import { ColourEditor } from './ColourEditor.tsx';
import type { EditorProps } from './editorParts.tsx';
import { LocationEditor } from './LocationEditor.tsx';
import { SetRatioEditor } from './SetRatioEditor.tsx';
import { SizeScaleEditor } from './SizeScaleEditor.tsx';

/**
 * Each name is also a key of `MASTER_TABS` and part of message keys such as `masters.tabs.brands`,
 * so a new kind needs all of these.
 */
export const MASTER_KINDS = ['brands', 'categories', 'scales', 'ratios', 'colours', 'locations'] as const;

/** How an entry reads in its list. */
interface RowContent {
  title: string;
  sub?: string;
  leading?: ReactNode;
  chip?: ReactNode;
}

interface MasterTab<Entry> {
  /** What it takes to change the list. */
  right: [PermissionModule, PermissionAction];
  Editor: ComponentType<EditorProps<Entry>>;
  /**
   * Called as a plain function for each entry and not rendered as a component, so it must not use
   * hooks; texts come from the imported `t`.
   */
  row: (entry: Entry, lookups: ReturnType<typeof masterLookups>) => RowContent;
}

const SWATCH = { flexShrink: 0, width: 28, height: 28, borderRadius: '50%', border: 1, borderColor: 'divider' };
/**
 * Stripes of 4px in two colours, repeating every 8px, stand for a colour that has no `hex`.
 */
const NO_SHADE = `repeating-linear-gradient(45deg, ${THEME_COLOURS.white} 0 4px, ${THEME_COLOURS.border} 4px 8px)`;

/**
 * Only a fixed tax shows the rate; for other kinds `gstRateBp` is ignored and the short name of
 * the kind is shown.
 */
function taxOf({ taxKind, gstRateBp }: Category): string {
  return taxKind === 'FIXED' ? `${t('masters.gst')} ${formatPercent(gstRateBp)}` : t(`masters.taxShort.${taxKind}`);
}

/**
 * The mapped type ties each editor and row to the entry of its own kind, and a kind left out fails
 * to compile.
 */
export const MASTER_TABS: { [Kind in MasterKind]: MasterTab<MasterEntry<Kind>> } = {
  brands: {
    right: ['stock', 'create'],
    Editor: BrandEditor,
    // A warranty of 0 days gives no second line, just as a missing one does.
    row: ({ name, warrantyDays }) => ({
      title: name,
      sub: warrantyDays ? t('masters.brand.warrantyLine', { count: warrantyDays }) : undefined,
    }),
  },
  categories: {
    right: ['stock', 'create'],
    Editor: CategoryEditor,
    row: (category, { categoryLabel, scaleName }) => ({
      title: categoryLabel(category),
      sub: joinParts(
        t(`masters.kinds.${category.kind}`),
        category.gender && t(`masters.genders.${category.gender}`),
        scaleName(category.sizeScaleId),
        taxOf(category),
      ),
    }),
  },
  scales: {
    right: ['settings', 'edit'],
    Editor: SizeScaleEditor,
    // The two blanks between sizes survive because the page shows `sub` with `pre-wrap`.
    row: (scale, { scaleLabel }) => ({
      title: scaleLabel(scale),
      sub: scale.sizes.join('  '),
      chip: scale.builtIn && <ToneChip tone="accent" label={t('masters.scale.builtIn')} />,
    }),
  },
  ratios: {
    right: ['stock', 'create'],
    Editor: SetRatioEditor,
    // Sizes 7 and 13 with pairs 2 and 3 read "7×2  13×3", matched by position.
    row: (ratio) => ({
      title: ratio.name,
      sub: joinParts(
        ratio.sizes.map((size, index) => `${size}×${ratio.pairs[index]}`).join('  '),
        t('masters.ratio.total', { count: pairsPerSet(ratio) }),
      ),
    }),
  },
  colours: {
    right: ['stock', 'create'],
    Editor: ColourEditor,
    // The shade goes into `style`, so that all swatches share the one class made from `SWATCH`.
    row: ({ name, hex }) => ({
      title: colourLabel(name),
      leading: <Box sx={SWATCH} style={{ background: hex ?? NO_SHADE }} />,
    }),
  },
  locations: {
    right: ['settings', 'edit'],
    Editor: LocationEditor,
    row: ({ name, kind, address, isDefault }) => ({
      title: name,
      sub: joinParts(t(`masters.locationKinds.${kind}`), address),
      chip: isDefault && <ToneChip tone="success" label={t('masters.location.default')} />,
    }),
  },
};
