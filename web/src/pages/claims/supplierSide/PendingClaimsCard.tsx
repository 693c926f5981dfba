/*
 * Shows the claims pending with one supplier and lets staff with the edit right select unsent ones
 * for sending. The card stores only the ticked ids; which claims count is worked out on each
 * render from the entry passed in. Pressing the send button hands the selected claims to the
 * parent, which does the rest. Claims already sent get buttons for the supplier's answer instead
 * of a checkbox.
 */
import type { Claim, PendingWithSupplier } from '@mirvo/domain/api/claims.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Checkbox from '@mui/material/Checkbox';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { SupplierClaimChip } from '#topics/claims/ClaimChips.tsx';
import { describePair } from '#topics/footwear/describePair.ts';
import { joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { SupplierAnswerButtons } from './SupplierAnswer.tsx';

/**
 * The limit itself is not yet a long wait: 30 days shows the warning tone, 31 the error tone.
 */
const LONG_WAIT_DAYS = 30;
const WRAPPING = { display: 'flex', flexWrap: 'wrap', alignItems: 'center' };

export function PendingClaimsCard({
  entry,
  onSend,
}: {
  entry: PendingWithSupplier;
  /**
   * Gets whole claims, all of them still NOT_SENT in the entry shown at that moment.
   */
  onSend: (claims: Claim[]) => void;
}) {
  const t = useT();
  const mayEdit = useCurrentStaffRights().can('claims', 'edit');
  // Ids are kept and not claims, because claim objects held here would go stale when the entry is
  // fetched again.
  const [ticks, setTicks] = useState<string[]>([]);
  const { pairs, value, oldestDays, sent, claims } = entry;
  // Empty without the edit right, which takes away the send button, the checkboxes and the
  // select-all button in one go.
  const unsent = mayEdit ? claims.filter((claim) => claim.supplierStatus === 'NOT_SENT') : [];
  // A tick on a claim that has been sent meanwhile no longer counts.
  const ticked = unsent.filter(({ id }) => ticks.includes(id));
  // Also true when there is nothing unsent, as 0 equals 0, but the button that reads it appears
  // only from two unsent claims on. With three unsent and two ticked it is false, so the button
  // ticks all three; pressed again, it clears them.
  const allTicked = ticked.length === unsent.length;

  // The value is turned into a boolean before the && because React would print a bare 0. A missing
  // or zero value thus shows no chip, whereas an oldestDays of 0 does show one, being tested
  // against null.
  return (
    <SectionCard
      flush
      title={entry.supplierName ?? t('claims.noSupplier')}
      actions={
        unsent.length > 0 && (
          <Button variant="contained" disabled={ticked.length === 0} onClick={() => onSend(ticked)}>
            {t('claims.act.sendN', { count: ticked.length })}
          </Button>
        )
      }
    >
      <Box sx={{ ...WRAPPING, gap: 0.75, px: 2, pb: 1.5 }}>
        <ToneChip tone="accent" label={t('claims.send.pairs', { count: pairs })} />
        {Boolean(value) && <ToneChip tone="error" label={formatRupees(value, 0)} />}
        {oldestDays != null && (
          <ToneChip
            tone={oldestDays > LONG_WAIT_DAYS ? 'error' : 'warning'}
            label={t('claims.sup.oldest', { count: oldestDays })}
          />
        )}
        {sent > 0 && <ToneChip tone="warning" label={t('claims.sup.sentN', { count: sent })} />}
        {unsent.length > 1 && (
          <Button size="small" onClick={() => setTicks(allTicked ? [] : unsent.map(({ id }) => id))}>
            {t(allTicked ? 'claims.sup.clearAll' : 'claims.sup.selectAll')}
          </Button>
        )}
      </Box>
      {claims.map((claim) => (
        <Box
          key={claim.id}
          role="group"
          aria-label={claim.number}
          sx={{ ...WRAPPING, justifyContent: 'flex-end', borderTop: 1, borderColor: 'divider' }}
        >
          {unsent.includes(claim) && (
            <Checkbox
              checked={ticked.includes(claim)}
              onChange={(_, on) => setTicks(on ? [...ticks, claim.id] : ticks.filter((id) => id !== claim.id))}
              slotProps={{ input: { 'aria-label': claim.number } }}
              sx={{ ml: 0.75, mr: -1, zIndex: 1 }}
            />
          )}
          <Box sx={{ flex: '1 1 260px', minWidth: 0 }}>
            <PendingClaimRow claim={claim} />
          </Box>
          {mayEdit && claim.supplierStatus === 'SENT' && (
            <Box sx={{ display: 'flex', gap: 1, px: 2, py: 1 }}>
              <SupplierAnswerButtons claim={claim} />
            </Box>
          )}
        </Box>
      ))}
    </SectionCard>
  );
}

/**
 * The days shown are supplierDays where there is a figure, even 0, and otherwise the age of the
 * claim. The cost is tested against null for the same reason: a cost of 0 is shown as an amount, a
 * missing one leaves the place empty.
 */
function PendingClaimRow({ claim }: { claim: Claim }) {
  const t = useT();
  return (
    <ListRow
      to={path`/claims/${claim.id}`}
      title={joinParts(claim.number, describePair(claim))}
      sub={joinParts(t(`claims.defect.${claim.defectType}`), claim.customerName)}
      chips={<SupplierClaimChip status={claim.supplierStatus} />}
      right={claim.cost != null && formatRupees(claim.cost, 0)}
      rightSub={t('claims.ageDays', { count: claim.supplierDays ?? claim.ageDays })}
    />
  );
}
