/*
 * Draws the More screen: a profile card, grouped links to the screens that the tab bar lacks, and
 * an account group for language, PIN, switching user and logging out. The links are the allowed
 * navigation items less those that a visible tab already carries, so the list changes along with
 * the tabs. Language and session actions go straight to the shared stores and keep no state here.
 */
import ChevronRightIcon from '@mui/icons-material/ChevronRight';
import LogoutIcon from '@mui/icons-material/Logout';
import PinOutlinedIcon from '@mui/icons-material/PinOutlined';
import SwitchAccountOutlinedIcon from '@mui/icons-material/SwitchAccountOutlined';
import Avatar from '@mui/material/Avatar';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Stack from '@mui/material/Stack';
import type SvgIcon from '@mui/material/SvgIcon';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { setLanguage, useLanguage, useT } from '#platform/messages.ts';
import { sessionStore, useSession } from '#platform/session.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { groupNavItems, useAllowedNavItems } from '#topics/navigation/menu.ts';
import { isTabPath, useVisibleTabs } from '#topics/navigation/tabs.ts';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { joinParts } from '#ui/format.ts';
import { IconTile } from '#ui/IconTile.tsx';
import { initialOf } from '#ui/initial.ts';
import { LANGUAGE_OPTIONS } from '#ui/languageOptions.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';

/** On a phone, the way to every screen that the tab bar does not carry. */
export function MorePage() {
  // Subscribing through the hook lets the labels follow when the language is changed further down
  // on this same screen.
  const t = useT();
  const language = useLanguage();
  const tabs = useVisibleTabs();
  // The home path is excluded by name, whether or not a tab carries it. The other entries are
  // dropped when they match a visible tab, so a screen that loses its tab turns up here instead.
  const entries = useAllowedNavItems().filter(({ path }) => path !== '/' && !isTabPath(tabs, path));
  return (
    <Stack spacing={2.5} sx={{ maxWidth: 720, mx: 'auto' }}>
      <ProfileCard />
      {groupNavItems(entries).map(({ name, items }) => (
        <Group key={name} heading={name && t(name)}>
          {items.map(({ path, label, icon }) => (
            <Entry key={path} icon={icon} label={t(label)} to={path} />
          ))}
        </Group>
      ))}
      <Group heading={t('common.account')}>
        <Box sx={{ p: 2, borderBottom: 1, borderColor: 'divider' }}>
          <ChoiceChips
            aria-label={t('common.language')}
            value={language}
            onChange={setLanguage}
            options={LANGUAGE_OPTIONS}
          />
        </Box>
        <Entry icon={PinOutlinedIcon} label={t('staff.changeMyPin')} to="/my-pin" />
        <Entry
          icon={SwitchAccountOutlinedIcon}
          label={t('auth.switchUser')}
          onClick={() => sessionStore.getState().lock()}
        />
        <ListRow
          leading={<IconTile icon={LogoutIcon} color={THEME_COLOURS.alert} />}
          title={<span style={{ color: THEME_COLOURS.alert }}>{t('common.logout')}</span>}
          onClick={() => sessionStore.getState().logout()}
        />
      </Group>
    </Stack>
  );
}

/**
 * Reads the person and the shop by itself, so MorePage passes nothing down.
 */
function ProfileCard() {
  const t = useT();
  // May be missing. The name is then left out, and the role falls back to OWNER so that the
  // message key is still a complete one.
  const staff = useSession((session) => session.staff);
  const sessionShop = useSession((session) => session.shop);
  // The query has no data until the shop has loaded, and the session's copy fills in the name
  // until then.
  const shop = useCurrentShop().data ?? sessionShop;
  return (
    <Card
      sx={{
        display: 'flex',
        alignItems: 'center',
        gap: 2,
        p: 2,
        border: 0,
        bgcolor: 'primary.main',
        color: 'primary.contrastText',
      }}
    >
      <Avatar
        aria-hidden
        sx={{
          width: 52,
          height: 52,
          fontSize: 22,
          fontWeight: 700,
          bgcolor: 'secondary.main',
          color: 'secondary.contrastText',
        }}
      >
        {initialOf(staff?.name)}
      </Avatar>
      <Box sx={{ minWidth: 0, overflowWrap: 'anywhere' }}>
        <Typography component="h1" sx={{ fontSize: 18, fontWeight: 700 }}>
          {shop?.name}
        </Typography>
        <Typography variant="body2">{joinParts(staff?.name, t(`staff.roles.${staff?.role ?? 'OWNER'}`))}</Typography>
      </Box>
    </Card>
  );
}

/**
 * An empty heading leaves out the title line and keeps the card. MorePage relies on this for
 * navigation groups with an empty name, which it passes on without translating.
 */
function Group({ heading, children }: { heading: string; children: ReactNode }) {
  return (
    <section>
      {heading && (
        <Typography variant="subtitle2" component="h2" color="textSecondary" sx={{ mb: 1, px: 0.5 }}>
          {heading}
        </Typography>
      )}
      <Card>{children}</Card>
    </section>
  );
}

/**
 * Whatever is neither icon nor label goes to ListRow untouched, so a row either leads to a path
 * through to or runs onClick. The logout row uses ListRow directly, as it needs the alert colour
 * and has no chevron.
 */
function Entry({ icon, label, ...target }: { icon: typeof SvgIcon; label: string; to?: string; onClick?: () => void }) {
  return (
    <ListRow
      {...target}
      leading={<IconTile icon={icon} />}
      title={label}
      right={<ChevronRightIcon color="action" sx={{ display: 'block' }} />}
    />
  );
}
