/*
 * Lists the screens the person may open, in groups, and marks the one that fits the address. Some
 * groups are always open; the others fold, and opening one closes the one before. The address
 * decides which group is open when the person moves to a screen in another group, and a press on a
 * heading overrides that until the next such move.
 */
import ExpandMoreIcon from '@mui/icons-material/ExpandMore';
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Typography from '@mui/material/Typography';
import { useLayoutEffect, useRef, useState } from 'react';
import { Link, useLocation } from 'react-router';
import { useT } from '#platform/messages.ts';
import { groupNavItems, matchNavItem, useAllowedNavItems } from '#topics/navigation/menu.ts';
import type { NavItem } from '#topics/navigation/navItems.ts';
import { DRAWER_INK, drawerRow } from './drawerInk.ts';

type GroupName = NavItem['group'];

/**
 * The group with the empty name has no heading to press, so it could not be opened again if it
 * folded.
 */
const ALWAYS_OPEN_NAV_GROUPS: GroupName[] = ['', 'nav.groupSales'];
const HEADING = {
  fontSize: 12.5,
  fontWeight: 600,
  color: DRAWER_INK.faint,
  // Spacing suits capitals only: it would break the line that joins Bengali and Hindi letters.
  '&:lang(en)': { fontSize: 11.5, letterSpacing: '0.06em', textTransform: 'uppercase' },
} as const;
const SELECTED = {
  bgcolor: 'secondary.main',
  color: 'secondary.contrastText',
  fontWeight: 700,
  '&:hover': { bgcolor: 'secondary.main' },
};

function NavEntry({ item, selected, onChoose }: { item: NavItem; selected: boolean; onChoose: () => void }) {
  const t = useT();
  const entry = useRef<HTMLAnchorElement>(null);
  // Only once: a menu that moves under the mouse takes its press away.
  useLayoutEffect(() => {
    // With 'nearest', an entry already in full view does not move.
    if (selected) entry.current?.scrollIntoView({ block: 'nearest' });
  }, [selected]);
  return (
    <ButtonBase
      component={Link}
      to={item.path}
      ref={entry}
      aria-current={selected ? 'page' : undefined}
      onClick={onChoose}
      sx={{ ...drawerRow(40), fontSize: 14, fontWeight: 500, color: DRAWER_INK.text, ...(selected && SELECTED) }}
    >
      <item.icon fontSize="small" />
      {t(item.label)}
    </ButtonBase>
  );
}

interface FoldingHeadingProps {
  title: string;
  open: boolean;
  holdsCurrent: boolean;
  onToggle: () => void;
}

function FoldingHeading({ title, open, holdsCurrent, onToggle }: FoldingHeadingProps) {
  // A folded group hides its marked entry, so the heading takes over the mark. Otherwise this is
  // false, and spreading it adds no style.
  const marked = holdsCurrent && !open && { color: 'common.white', fontWeight: 800 };
  return (
    <ButtonBase
      aria-expanded={open}
      onClick={onToggle}
      sx={{ ...drawerRow(34), ...HEADING, justifyContent: 'space-between', ...marked }}
    >
      {title}
      <ExpandMoreIcon fontSize="small" sx={{ transition: 'rotate 150ms', rotate: open ? '180deg' : '0deg' }} />
    </ButtonBase>
  );
}

/** At most one foldable group is open; it follows the current screen until a heading is pressed. */
function useOpenGroup(current: GroupName | undefined) {
  const [open, setOpen] = useState(current);
  const [followed, setFollowed] = useState(current);
  // Setting state while rendering makes React render again at once, before the old group is
  // painted. Storing the followed group ends the repetition, and it leaves a pressed heading alone
  // as long as the current group stays the same.
  if (current !== followed) {
    setFollowed(current);
    // Going to an always open group, or to a screen outside the menu, leaves the unfolded group as
    // it was.
    if (current && !ALWAYS_OPEN_NAV_GROUPS.includes(current)) setOpen(current);
  }
  return [open, setOpen] as const;
}

export function SideNav({ onChoose }: { onChoose: () => void }) {
  const t = useT();
  const allowed = useAllowedNavItems();
  // The entry is marked by comparing objects, not paths, so the match and the groups must both
  // come from this one list.
  const current = matchNavItem(allowed, useLocation().pathname);
  const [openGroup, setOpenGroup] = useOpenGroup(current?.group);

  // Pressing the open heading sets undefined and folds everything foldable; pressing another puts
  // its name in place of the old one.
  return groupNavItems(allowed).map(({ name, items }) => {
    const fixed = ALWAYS_OPEN_NAV_GROUPS.includes(name);
    const open = fixed || name === openGroup;
    return (
      <Box key={name} sx={{ mb: open ? 1 : 0.25 }}>
        {name && fixed && <Typography sx={{ ...HEADING, px: 1.5, py: 1 }}>{t(name)}</Typography>}
        {name && !fixed && (
          <FoldingHeading
            title={t(name)}
            open={open}
            holdsCurrent={name === current?.group}
            onToggle={() => setOpenGroup(open ? undefined : name)}
          />
        )}
        {open &&
          items.map((item) => <NavEntry key={item.path} item={item} selected={item === current} onChoose={onChoose} />)}
      </Box>
    );
  });
}
