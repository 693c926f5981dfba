/*
 * The staff page: a list of people, the login history below it and the editor dialog on top. One
 * piece of state decides whether the dialog is open and for whom; the add button and the rows set
 * it, and closing clears it. The list itself comes from staffListQuery, and rights decide what can
 * be opened.
 */
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { joinParts } from '#ui/format.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { staffListQuery } from '../api.ts';
import { GoogleLinkChip } from './GoogleLinkChip.tsx';
import { LoginHistory } from './LoginHistory.tsx';
import { StaffEditorDialog } from './StaffEditorDialog.tsx';

export function StaffPage() {
  const t = useT();
  const { can, special } = useCurrentStaffRights();
  const list = useQuery(staffListQuery);
  // There are three cases: null means no dialog, an empty object means adding, and an object with
  // staff means editing. The dialog must therefore be shown by testing editor and not
  // editor.staff. Closing unmounts it, so the next opening starts with a fresh form.
  const [editor, setEditor] = useState<{ staff?: Staff } | null>(null);
  // One right governs both the add button and opening a row; without it the rows get no click
  // handler. The login history depends on the separate audit right.
  const mayManage = special('manageStaff');

  return (
    <>
      <PageHeader
        title={t('staff.title')}
        actions={mayManage && <AddButton label={t('staff.add')} variant="contained" onClick={() => setEditor({})} />}
      />
      <Loaded query={list}>
        {(people) => (
          <ListCard>
            {people.map((staff) => (
              <StaffRow key={staff.id} staff={staff} onOpen={mayManage ? () => setEditor({ staff }) : undefined} />
            ))}
          </ListCard>
        )}
      </Loaded>
      {can('audit') && <LoginHistory />}
      {editor && <StaffEditorDialog staff={editor.staff} onClose={() => setEditor(null)} />}
    </>
  );
}

function StaffRow({ staff, onOpen }: { staff: Staff; onOpen?: () => void }) {
  const t = useT();
  const devices = staff.permissions.devices.map((kind) => t(`common.deviceKinds.${kind}`)).join(', ');
  // An email takes precedence over a PIN: someone with both shows the Google chip alone. Without
  // an email, a set PIN gives a neutral chip and a missing one a warning. The owner's row leaves
  // this chip out.
  const signIn = staff.email ? (
    <GoogleLinkChip linked={staff.googleLinked} />
  ) : (
    <ToneChip tone={staff.hasPin ? 'default' : 'warning'} label={t(staff.hasPin ? 'staff.pinOnly' : 'staff.noPin')} />
  );
  return (
    <ListRow
      title={
        <TitleWithChips title={staff.name}>
          <ToneChip tone="accent" label={t(`staff.roles.${staff.role}`)} />
          {!staff.active && <ToneChip tone="error" label={t('staff.inactive')} />}
          {!staff.isOwner && signIn}
        </TitleWithChips>
      }
      sub={joinParts(staff.email, staff.phone, devices)}
      onClick={onOpen}
    />
  );
}
