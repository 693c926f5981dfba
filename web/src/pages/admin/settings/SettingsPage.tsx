/*
 * Shows the shop's settings by section, with the open one named by `tab` in the address. The
 * sections come from `SETTINGS_SECTIONS`, less those for lines that the shop does not run. On a
 * narrow screen an address without a valid tab gives the list of sections, whose links set `tab`
 * and so lead back here with one chosen. The forms wait for the shop's data, while the printer
 * section needs none and stands outside `Loaded`.
 */
import CategoryOutlinedIcon from '@mui/icons-material/CategoryOutlined';
import ChevronRightIcon from '@mui/icons-material/ChevronRight';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { Link, Navigate, useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { PrinterSettingsSection } from '#topics/settings/PrinterSettingsSection.tsx';
import { IconTile } from '#ui/IconTile.tsx';
import { KeptTab } from '#ui/KeptTab.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { TabBar } from '#ui/TabBar.tsx';
import { SETTINGS_SECTIONS, type SettingsSection } from './settingsSections.tsx';

const MASTERS_PATH = '/settings/masters';

/** Tabs on a wide screen; on a phone a list, from which each section opens as a page of its own. */
export function SettingsPage() {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const editable = useCurrentStaffRights().can('settings', 'edit');
  const shop = useCurrentShop();
  const [params, setParams] = useSearchParams();

  const tab = params.get('tab');
  // The masters have a page of their own, so this tab only forwards to it. `replace` keeps the old
  // address out of the history, where Back would land on it and be sent forward again. The return
  // comes after the hooks, which must run on every render.
  if (tab === 'masters') return <Navigate to={MASTERS_PATH} replace />;
  // A section without a `line` is always there. One with a `line` stays hidden until the shop has
  // loaded, as `shop.data` is undefined before that.
  const sections = SETTINGS_SECTIONS.filter(({ line }) => !line || shop.data?.settings.lines[line]);
  // An unknown or hidden tab falls back to the first section on a wide screen and to the list on a
  // narrow one.
  const chosen = sections.find(({ key }) => key === tab) ?? (narrow ? undefined : sections[0]);

  // Each section with a `Form` gets its own `KeptTab`, not just the chosen one, and `shown` tells
  // them apart. The read-only note is left out for the printers, whose section does not depend on
  // `editable`.
  return (
    <>
      <PageHeader
        title={t('settings.title')}
        back={narrow && chosen ? '/settings' : undefined}
        actions={
          !narrow && (
            <Button variant="outlined" startIcon={<CategoryOutlinedIcon />} component={Link} to={MASTERS_PATH}>
              {t('settings.openMasters')}
            </Button>
          )
        }
      />
      {!narrow && chosen && (
        <TabBar
          value={chosen.key}
          onChange={(key) => setParams({ tab: key }, { replace: true })}
          options={sections.map(({ key }) => ({ value: key, label: t(`settings.sections.${key}`) }))}
        />
      )}
      {!editable && chosen?.key !== 'printers' && (
        <Alert severity="info" sx={{ mb: 2 }}>
          {t('settings.readOnly')}
        </Alert>
      )}
      {!chosen && <SectionList sections={sections} />}
      {chosen?.key === 'printers' && <PrinterSettingsSection />}
      <Loaded query={shop}>
        {(current) =>
          sections.map(
            ({ key, Form }) =>
              Form && (
                <KeptTab key={key} shown={key === chosen?.key}>
                  <Form shop={current} editable={editable} />
                </KeptTab>
              ),
          )
        }
      </Loaded>
    </>
  );
}

function SectionList({ sections }: { sections: readonly SettingsSection[] }) {
  const t = useT();
  // The address doubles as the key, so no two rows may lead to the same place. The masters are not
  // among the sections and are added as the last row.
  const row = (to: string, icon: SettingsSection['icon'], title: string, sub: string) => (
    <ListRow
      key={to}
      to={to}
      leading={<IconTile icon={icon} size={40} />}
      title={title}
      sub={sub}
      right={<ChevronRightIcon color="action" sx={{ display: 'block' }} />}
    />
  );
  return (
    <ListCard>
      {sections.map(({ key, icon }) =>
        row(`/settings?tab=${key}`, icon, t(`settings.sections.${key}`), t(`settings.sectionSub.${key}`)),
      )}
      {row(MASTERS_PATH, CategoryOutlinedIcon, t('settings.openMasters'), t('settings.sectionSub.masters'))}
    </ListCard>
  );
}
