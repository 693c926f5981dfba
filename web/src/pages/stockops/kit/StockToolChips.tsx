/*
 * Provides the row of chips that links the stock tools with each other, and the scrolling line and
 * pill style that other chip filters reuse. StockToolChips keeps the tools the current staff
 * member has the right to open, then draws the current one as a marked chip and the rest as links.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { THEME_COLOURS } from '#ui/theme.ts';

/**
 * The literal types matter: the keys form the type of the here property and complete the message
 * names. Most tools need only the view right on stock, but bulk needs edit and labels has a module
 * of its own.
 */
const STOCK_TOOLS = [
  { key: 'reorder', path: '/reorder', module: 'stock', action: 'view' },
  { key: 'model', path: '/stock/model', module: 'stock', action: 'view' },
  { key: 'dead', path: '/stock/dead', module: 'stock', action: 'view' },
  { key: 'seasons', path: '/stock/seasons', module: 'stock', action: 'view' },
  { key: 'bulk', path: '/stock/bulk-edit', module: 'stock', action: 'edit' },
  { key: 'audit', path: '/stock/audit', module: 'stock', action: 'view' },
  { key: 'labels', path: '/labels', module: 'labels', action: 'view' },
] as const;

/** One line of chips that scrolls sideways. */
export function ChipLine({ children }: { children: ReactNode }) {
  return <Box sx={{ display: 'flex', gap: 1, mb: 1.5, overflowX: 'auto', scrollbarWidth: 'none' }}>{children}</Box>;
}

/**
 * Without flexShrink 0 the chips would be squeezed to fit the line instead of overflowing it and
 * scrolling.
 */
export const pillStyle = (chosen: boolean) => ({
  height: 44,
  flexShrink: 0,
  px: 0.5,
  borderRadius: '22px',
  fontSize: 14,
  color: THEME_COLOURS.text,
  borderColor: THEME_COLOURS.border,
  fontWeight: chosen ? 700 : 500,
  bgcolor: chosen ? THEME_COLOURS.chipFill : THEME_COLOURS.white,
});

/**
 * Used as a ref, so it also gets null when the chip goes away. Being defined outside the
 * component, it stays the same function between renders and does not scroll the line back each
 * time.
 */
function bringIntoView(chip: HTMLElement | null): void {
  chip?.scrollIntoView({ block: 'nearest', inline: 'center' });
}

/**
 * If the staff member lacks the right for the current tool, its chip is left out too and none is
 * marked.
 */
export function StockToolChips({ here }: { here: (typeof STOCK_TOOLS)[number]['key'] }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  return (
    <ChipLine>
      {STOCK_TOOLS.filter((tool) => can(tool.module, tool.action)).map(({ key, path }) => {
        const look = { label: t(`stockops.tools.${key}`), variant: 'outlined', sx: pillStyle(key === here) } as const;
        return key === here ? (
          <Chip key={key} {...look} ref={bringIntoView} aria-current="page" />
        ) : (
          <Chip key={key} {...look} clickable component={Link} to={path} />
        );
      })}
    </ChipLine>
  );
}
