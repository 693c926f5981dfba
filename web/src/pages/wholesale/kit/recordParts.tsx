/*
 * Small building blocks for the pages that show a single wholesale record: its title with a status
 * chip, coloured notices, and a card that links to the party. They hold no state and draw only
 * what they are given.
 */
import Alert from '@mui/material/Alert';
import MuiLink from '@mui/material/Link';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { WholesaleStatusChip, type StatusGroup } from '../frame/WholesaleStatusChip.tsx';

// What the pages of a bill, an order and a challan have in common.

export function RecordTitle({ group, number, status }: { group: StatusGroup; number: string; status: string }) {
  return (
    <TitleWithChips title={number}>
      <WholesaleStatusChip group={group} status={status} />
    </TitleWithChips>
  );
}

export function Notice({ severity, children }: { severity: 'error' | 'warning' | 'info'; children: ReactNode }) {
  return (
    <Alert severity={severity} sx={{ mb: 2 }}>
      {children}
    </Alert>
  );
}

/**
 * Without a reason it draws nothing, so a page can place it whatever the record's status.
 */
export function CancelledNotice({ reason }: { reason: string | null | undefined }) {
  const t = useT();
  return reason && <Notice severity="error">{t('wholesale.bill.cancelledWhy', { reason })}</Notice>;
}

export function PartyCard({
  party,
  lines,
}: {
  party: { id: string; name: string };
  /**
   * Empty lines are skipped, so callers can pass optional details as they are.
   */
  lines: (string | null | undefined)[];
}) {
  // The lines have no identity beyond their place, so the index serves as key.
  return (
    <SectionCard dense>
      <MuiLink component={Link} to={path`/wholesale/parties/${party.id}`} underline="hover" sx={{ fontWeight: 700 }}>
        {party.name}
      </MuiLink>
      {lines.map((line, index) => line && <Hint key={index}>{line}</Hint>)}
    </SectionCard>
  );
}
