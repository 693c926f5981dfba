/*
 * Shows whether a staff member's Google account is linked, as a success or warning chip.
 */
import { useT } from '#platform/messages.ts';
import { ToneChip } from '#ui/ToneChip.tsx';

export function GoogleLinkChip({ linked }: { linked: boolean }) {
  const t = useT();
  return (
    <ToneChip
      tone={linked ? 'success' : 'warning'}
      label={t(linked ? 'staff.googleLinked' : 'staff.googleNotLinked')}
    />
  );
}
