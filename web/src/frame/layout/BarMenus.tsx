/*
 * Provides the app bar's two drop-down menus, one for the language and one for the account. Both
 * are built on one shell, which owns the open state and hands its children a wrapper for their
 * actions. A chosen entry goes through that wrapper, so the menu is closed before the language
 * changes, a page opens or the session ends. The language entries are shared, because a narrow
 * screen shows them inside the account menu.
 */
import { LANGUAGES } from '@mirvo/domain/languages.ts';
import EmojiEventsOutlinedIcon from '@mui/icons-material/EmojiEventsOutlined';
import LogoutIcon from '@mui/icons-material/Logout';
import PasswordIcon from '@mui/icons-material/Password';
import SwitchAccountOutlinedIcon from '@mui/icons-material/SwitchAccountOutlined';
import TranslateIcon from '@mui/icons-material/Translate';
import Avatar from '@mui/material/Avatar';
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import ListItemIcon from '@mui/material/ListItemIcon';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import Typography from '@mui/material/Typography';
import { useState, type ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { useNavigate } from 'react-router';
import { setLanguage, useLanguage, useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { sessionStore, useSession } from '#platform/session.ts';
import { initialOf } from '#ui/initial.ts';
import { BarButton } from './BarButton.tsx';

/** Wraps an entry's action so that the menu closes first. */
type Choose = (action: () => unknown) => () => void;

/**
 * The children are a function, so that entries can get at the closing without holding the menu's
 * state themselves.
 */
function BarMenu({
  label,
  icon,
  children,
}: {
  label: string;
  icon: ReactNode;
  children: (choose: Choose) => ReactNode;
}) {
  // The pressed button serves as both the place to open at and the open flag: null means closed.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  // Nothing runs until the returned function is called, so entries can write choose(run) while
  // rendering. The action gets no click event, and its result, such as a promise from navigate, is
  // dropped.
  const choose: Choose = (action) => () => {
    // It gives the cursor back, which a page that opens may then take.
    flushSync(() => setAnchor(null));
    action();
  };
  return (
    <>
      <BarButton label={label} aria-haspopup="menu" onClick={(event) => setAnchor(event.currentTarget)}>
        {icon}
      </BarButton>
      <Menu
        anchorEl={anchor}
        open={anchor !== null}
        onClose={() => setAnchor(null)}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        slotProps={{ paper: { sx: { minWidth: 200 } } }}
      >
        {children(choose)}
      </Menu>
    </>
  );
}

/**
 * Labels are shown as LANGUAGES holds them, not translated, and each carries its own lang, so that
 * fonts and screen readers treat it as its own language.
 */
function LanguageEntries({ choose, withIcon }: { choose: Choose; withIcon?: boolean }) {
  const current = useLanguage();
  return LANGUAGES.map(({ code, label }) => (
    <MenuItem key={code} lang={code} selected={code === current} onClick={choose(() => setLanguage(code))}>
      {withIcon && (
        <ListItemIcon>
          <TranslateIcon fontSize="small" />
        </ListItemIcon>
      )}
      {label}
    </MenuItem>
  ));
}

/**
 * TopBar shows this on wider screens only; on narrow ones AccountMenu takes over the entries.
 */
export function LanguageMenu() {
  const t = useT();
  return (
    <BarMenu label={t('common.language')} icon={<TranslateIcon />}>
      {(choose) => <LanguageEntries choose={choose} />}
    </BarMenu>
  );
}

export function AccountMenu({ withLanguages }: { withLanguages: boolean }) {
  const t = useT();
  const navigate = useNavigate();
  const staff = useSession((session) => session.staff);
  // Read without subscribing, since these two are only called. The staff above is subscribed to,
  // because its name and role are drawn.
  const { lock, logout } = sessionStore.getState();
  // Whoever sees the staff has it in the menu of all screens.
  const seesStaff = useCurrentStaffRights().can('staff');
  // The first entry is false for those who see the staff; the filter drops it, so the list below
  // can take each entry apart without a check.
  const actions = [
    !seesStaff && { label: t('nav.incentives'), Icon: EmojiEventsOutlinedIcon, run: () => navigate('/incentives') },
    { label: t('staff.changeMyPin'), Icon: PasswordIcon, run: () => navigate('/my-pin') },
    { label: t('auth.switchUser'), Icon: SwitchAccountOutlinedIcon, run: lock },
    { label: t('common.logout'), Icon: LogoutIcon, run: logout },
  ].filter((action) => action !== false);
  // At MUI's default spacing the margin takes 4px off each side, so the 32px circle claims only
  // 24px, the size of a usual icon, and the button does not grow.
  const badge = (
    <Avatar
      sx={{
        width: 32,
        height: 32,
        m: -0.5,
        fontSize: 15,
        fontWeight: 700,
        bgcolor: 'secondary.main',
        color: 'secondary.contrastText',
      }}
    >
      {initialOf(staff?.name)}
    </Avatar>
  );

  // The name and role sit in a list item with the role of presentation, so that they are valid
  // inside the menu's list without being announced as an entry to choose.
  return (
    <BarMenu label={t('common.account')} icon={badge}>
      {(choose) => (
        <>
          <Box component="li" role="presentation" sx={{ px: 2, pt: 0.5, pb: 1.5 }}>
            <Typography sx={{ fontWeight: 700 }}>{staff?.name}</Typography>
            <Typography variant="body2" color="textSecondary">
              {t(`staff.roles.${staff?.role ?? 'OWNER'}`)}
            </Typography>
          </Box>
          <Divider component="li" sx={{ mb: 1 }} />
          {withLanguages && <LanguageEntries choose={choose} withIcon />}
          {withLanguages && <Divider component="li" />}
          {actions.map(({ label, Icon, run }) => (
            <MenuItem key={label} onClick={choose(run)}>
              <ListItemIcon>
                <Icon fontSize="small" />
              </ListItemIcon>
              {label}
            </MenuItem>
          ))}
        </>
      )}
    </BarMenu>
  );
}
