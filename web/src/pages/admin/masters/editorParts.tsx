import type { CatalogMasters } from '@mirvo/domain/api/masters.ts';
import { useState, type ReactNode } from 'react';
import { masterLookups, mastersQuery } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import { isSpeltAlike } from '#topics/settings/names.ts';
import { orNull, type Binding } from '#ui/bindings.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SwitchRow } from '#ui/SwitchRow.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import type { FormSource } from '#ui/useForm.ts';
import { createMasterEntry, type MasterEntry, type MasterKind } from '../api.ts';

export interface EditorProps<Entry> {
  /** Left out for a new entry. */
  entry?: Entry;
  masters: CatalogMasters;
  onClose: () => void;
}

interface DialogProps<Kind extends MasterKind> {
  kind: Kind;
  title: string;
  /** What Save sends, but for the name, which is trimmed and must not be blank. */
  draft: Partial<MasterEntry<Kind>> & { name: string };
  valid?: boolean;
  source?: FormSource;
  onClose: () => void;
  children: ReactNode;
}

export function MasterEditorDialog<Kind extends MasterKind>({
  kind,
  draft,
  valid = true,
  ...dialog
}: DialogProps<Kind>) {
  const t = useT();
  const name = draft.name.trim();
  return (
    <FormDialog
      {...dialog}
      canSubmit={valid && name !== ''}
      onSubmit={() => createMasterEntry(kind, { ...draft, name })}
      // It has brought the lists back itself.
      refresh={[]}
      success={t('common.saved')}
    />
  );
}

/** An entry as the server has it now. */
export async function masterNow<Kind extends MasterKind>(kind: Kind, id: string): Promise<MasterEntry<Kind>> {
  const entries: MasterEntry<Kind>[] = (await readAgain(mastersQuery))[kind];
  return stillThere(entries, (entry) => entry.id === id);
}

export function InUseRow(active: Binding<boolean>) {
  const t = useT();
  return <SwitchRow label={t('masters.active')} help={t('masters.activeHelp')} {...active} />;
}

/** Whether another entry has this new name. Older books may hold one twice. */
export function useIsNameTaken(entries: readonly { id: string; name: string }[], name: string, ownId?: string) {
  // The list is refreshed before the dialog closes, and by then holds the new entry itself.
  const [listed] = useState(entries);
  const isOwn = listed.some((entry) => entry.id === ownId && entry.name === name);
  return !isOwn && listed.some((entry) => entry.id !== ownId && isSpeltAlike(entry.name, name));
}

interface OwnNameProps extends Binding<string> {
  label: string;
  maxLength: number;
  taken: boolean;
}

/** The name of an entry that shares it with no other. */
export function OwnNameField({ taken, ...field }: OwnNameProps) {
  const t = useT();
  return (
    <TextInput
      autoFocus
      error={taken}
      helperText={taken && t('masters.nameTaken')}
      // The next name then replaces the one that is in the list already.
      onKeyDown={({ key, target }) => {
        if (key === 'Enter' && taken && target instanceof HTMLInputElement) target.select();
      }}
      {...field}
    />
  );
}

interface ScaleSelectProps extends Binding<string | null> {
  label: string;
  help?: string;
  noneLabel: string;
  masters: CatalogMasters;
}

/** Offers the charts in use, and the chosen one even when it no longer is. */
export function ScaleSelect({ label, help, noneLabel, masters, ...scaleId }: ScaleSelectProps) {
  const { scaleLabel } = masterLookups(masters);
  const options = masters.scales
    .filter(({ id, active }) => active || id === scaleId.value)
    .map((scale) => ({ value: scale.id, label: scaleLabel(scale) }));
  return <OptionSelect label={label} helperText={help} options={withEmpty(noneLabel, options)} {...orNull(scaleId)} />;
}
