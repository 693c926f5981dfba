/*
 * Shows a card for each kind of reminder, with its switch, and the setting for how often the
 * udhaar reminder repeats. Edits are kept apart from the stored settings and laid over them for
 * display. A switch saves at once, while the number of days waits for the Save button. Each card
 * can also open the dialog with today's list, which does not depend on the settings having loaded.
 */
import type { ReminderSettings } from '@mirvo/domain/api/messages.ts';
import { REMINDER_KINDS, REMINDER_SWITCHES, type ReminderKind } from '@mirvo/domain/messaging.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Switch from '@mui/material/Switch';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { messagingSettingsQuery } from '#topics/whatsapp/api.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { Hint } from '#ui/Hint.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { isSame } from '#ui/merge.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { saveMessagingSettings } from '../api.ts';
import { ReminderRunDialog } from './ReminderRunDialog.tsx';

/**
 * Gives every field a value, so that the form and the saved object are complete. Missing switches
 * are off, and missing or zero days become 7.
 */
function normaliseReminderSettings(stored: Partial<ReminderSettings> | null | undefined): ReminderSettings {
  return {
    udhaar: Boolean(stored?.udhaar),
    birthday: Boolean(stored?.birthday),
    udhaarRepeatDays: stored?.udhaarRepeatDays || 7,
  };
}

/** The settings as shown. After a failed save they stay as they were set, so that Save can try again. */
function useReminderSettings() {
  const t = useT();
  const queryClient = useQueryClient();
  // Without the settings right nothing is fetched. Until there is data, the switches and the
  // settings card are left out.
  const { data } = useQuery({ ...messagingSettingsQuery, enabled: useCurrentStaffRights().can('settings') });
  // Holds only the fields that were touched, so an untouched field goes on following the stored
  // value.
  const [changes, setChanges] = useState<Partial<ReminderSettings>>({});
  const stored = data && normaliseReminderSettings(data.reminders);
  const set = (change: Partial<ReminderSettings>) => setChanges((old) => ({ ...old, ...change }));
  const saving = usePosting(
    async (change: Partial<ReminderSettings>) => {
      set(change);
      // The state set just above is not visible in this closure before the next render, so the
      // change is merged in again by hand.
      const sent = { ...changes, ...change };
      // The settings go out whole, and another of them may have been changed since.
      const { reminders } = await readAgain(messagingSettingsQuery);
      // The edits are laid over a fresh read. If someone else has just turned birthday on and the
      // days were set to 10 here, both are saved.
      await saveMessagingSettings({ reminders: { ...normaliseReminderSettings(reminders), ...sent } });
      // Awaited before the edits are cleared, since otherwise the old values would show for a
      // moment.
      await queryClient.invalidateQueries({ queryKey: messagingSettingsQuery.queryKey });
      // Clears only what was sent. If the days were saved as 10 and changed to 12 meanwhile, the
      // 12 stays as an unsaved edit.
      setChanges((now) => (isSame(now, sent) ? {} : now));
    },
    { inline: true, endsForm: true, success: t('common.saved') },
  );
  const shown = stored && { ...stored, ...changes };
  // Compares values instead of asking whether there are edits, so going from 7 to 10 and back to 7
  // leaves nothing to save.
  return { shown, set, saving, changed: !isSame(shown, stored) };
}

export function RemindersTab() {
  const t = useT();
  const mayEdit = useCurrentStaffRights().can('settings', 'edit');
  const { shown, set, saving, changed } = useReminderSettings();
  // The kind whose dialog is open, or null. Closing unmounts the dialog, and with it the outcome
  // of its run.
  const [openKind, setOpenKind] = useState<ReminderKind | null>(null);

  // Without the right to edit, the state is shown as a chip. A switch saves through the same
  // posting as the button, so a number of days not yet saved goes out with it.
  function switchOf(kind: ReminderKind, settings: ReminderSettings) {
    const on = settings[REMINDER_SWITCHES[kind]];
    if (!mayEdit)
      return <ToneChip label={t(on ? 'messages.rem.on' : 'messages.rem.off')} tone={on ? 'success' : 'default'} />;
    return (
      <Switch
        checked={on}
        onChange={() => void saving.run({ [REMINDER_SWITCHES[kind]]: !on })}
        slotProps={{ input: { role: 'switch', 'aria-label': t(`messages.rem.kinds.${kind}`) } }}
      />
    );
  }

  return (
    <>
      <Box sx={{ display: 'grid', gridTemplateColumns: { sm: '1fr 1fr' }, columnGap: 2, '& > *': { minHeight: 150 } }}>
        {REMINDER_KINDS.map((kind) => (
          <SectionCard key={kind} title={t(`messages.rem.kinds.${kind}`)} actions={shown && switchOf(kind, shown)}>
            <Hint>{t(`messages.rem.desc.${kind}`)}</Hint>
            <Button variant="outlined" sx={{ mt: 1.5 }} onClick={() => setOpenKind(kind)}>
              {t('messages.rem.checkToday')}
            </Button>
          </SectionCard>
        ))}
      </Box>
      {shown && (
        <SectionCard title={t('messages.rem.settingsTitle')}>
          <ErrorAlert error={saving.error} />
          <Stack spacing={2}>
            <Hint>{t('messages.rem.daily')}</Hint>
            <ButtonRow>
              <IntegerField
                label={t('messages.rem.repeatDays')}
                min={1}
                max={60}
                htmlInput={{ readOnly: !mayEdit }}
                sx={{ maxWidth: 320 }}
                value={shown.udhaarRepeatDays}
                onChange={(days) => set({ udhaarRepeatDays: days ?? 1 })}
              />
              {mayEdit && (
                <Button variant="contained" disabled={!changed || saving.busy} onClick={() => void saving.run({})}>
                  {t('common.save')}
                </Button>
              )}
            </ButtonRow>
          </Stack>
        </SectionCard>
      )}
      {openKind && <ReminderRunDialog kind={openKind} onClose={() => setOpenKind(null)} />}
    </>
  );
}
