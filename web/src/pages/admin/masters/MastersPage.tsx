/*
 * Shows the catalogue's master lists one tab at a time and opens an editor for a new or an
 * existing entry. One query brings all the lists, so a change of tab only picks another list out
 * of the same data. What differs between the kinds, namely the right needed, the look of a row and
 * the editor, is read from `MASTER_TABS`; the list here is the same for each. The open editor is
 * held as state of the list, and it gets the whole `masters` object because some entries refer to
 * others.
 */
import type { CatalogMasters } from '@mirvo/domain/api/masters.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { masterLookups, mastersQuery } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { AddButton } from '#ui/AddButton.tsx';
import { useAddressChoice } from '#ui/address.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { MasterEntry, MasterKind } from '../api.ts';
import { MASTER_KINDS, MASTER_TABS } from './masterKinds.tsx';

export function MastersPage() {
  const t = useT();
  const [kind, setKind] = useAddressChoice('tab', MASTER_KINDS, 'brands');
  const masters = useQuery(mastersQuery);
  // The `key` gives each kind a `MasterList` of its own. Without it the `editor` state would
  // outlive a change of tab, and an entry of one kind could be handed to the editor of another.
  return (
    <>
      <PageHeader title={t('masters.title')} subtitle={t('masters.subtitle')} back="/settings" />
      <TabBar value={kind} onChange={setKind} options={toOptions(MASTER_KINDS, (tab) => t(`masters.tabs.${tab}`))} />
      <Loaded query={masters}>{(lists) => <MasterList key={kind} kind={kind} masters={lists} />}</Loaded>
    </>
  );
}

/**
 * An entry without an `active` field counts as in use; only one that has the field, and has it
 * unset, is greyed and gets the chip.
 */
const isOff = (entry: MasterEntry<MasterKind>) => 'active' in entry && !entry.active;

function MasterList<Kind extends MasterKind>({ kind, masters }: { kind: Kind; masters: CatalogMasters }) {
  const t = useT();
  const { right, Editor, row } = MASTER_TABS[kind];
  const editable = useCurrentStaffRights().can(...right);
  // Null means closed, `{}` a new entry and `{ entry }` a change to that one, so the test for an
  // open editor must look at the object and not at `entry`.
  const [editor, setEditor] = useState<{ entry?: MasterEntry<Kind> } | null>(null);
  const entries: MasterEntry<Kind>[] = masters[kind];
  const lookups = masterLookups(masters);
  const textOf = (group: 'tabs' | 'addShort' | 'help', of: MasterKind) => t(`masters.${group}.${of}`);

  // Without the right to edit, a row gets no click handler at all, so the list can still be read
  // but opens nothing.
  function renderRow(entry: MasterEntry<Kind>) {
    const { title, sub, leading, chip } = row(entry, lookups);
    return (
      <ListRow
        key={entry.id}
        leading={leading}
        title={<Box sx={{ color: isOff(entry) ? 'text.secondary' : undefined }}>{title}</Box>}
        sub={sub && <Box sx={{ whiteSpace: 'pre-wrap' }}>{sub}</Box>}
        right={
          <Box sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 0.5 }}>
            {chip}
            {isOff(entry) && <ToneChip label={t('masters.off')} />}
          </Box>
        }
        onClick={editable ? () => setEditor({ entry }) : undefined}
      />
    );
  }

  return (
    <SectionCard
      flush
      title={textOf('tabs', kind)}
      actions={
        editable && <AddButton label={textOf('addShort', kind)} variant="contained" onClick={() => setEditor({})} />
      }
    >
      <Stack sx={{ gap: 1.5, px: 2, pb: 1.5, borderBottom: 1, borderColor: 'divider' }}>
        <SettingsHint>{textOf('help', kind)}</SettingsHint>
        {!editable && <Alert severity="info">{t('masters.readOnly')}</Alert>}
      </Stack>
      {entries.length > 0 ? entries.map(renderRow) : <EmptyState />}
      {editor && <Editor entry={editor.entry} masters={masters} onClose={() => setEditor(null)} />}
    </SectionCard>
  );
}
