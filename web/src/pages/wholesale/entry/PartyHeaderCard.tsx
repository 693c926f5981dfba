/*
 * Heads an entry screen with the party picker and, once a party is chosen, its balance, credit
 * use, rate basis and GSTIN. The caller holds the party: it comes in as `party`, and the picker
 * answers through the props that are passed on to it. Overdue money shows twice, in the colour of
 * the outstanding figure and in a red alert below the facts.
 */
import type { PartyRow } from '@mirvo/domain/api/wholesale/parties.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import type { ComponentProps, ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { MoneyText } from '#ui/MoneyText.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { CreditLimitBar } from '../kit/CreditLimitBar.tsx';
import { PartyPicker } from '../kit/PartyPicker.tsx';

/**
 * `value` is left out since the card sets it from `party`; a caller cannot give the picker a
 * second one.
 */
type Props = { party: PartyRow | null } & Omit<ComponentProps<typeof PartyPicker>, 'value'>;

export function PartyHeaderCard({ party, ...picker }: Props) {
  const t = useT();
  return (
    <SectionCard dense>
      <Stack spacing={1.5}>
        <PartyPicker whenLeft value={party} {...picker} />
        {party && <PartyFacts party={party} />}
        {party && party.overdue > 0 && (
          <Alert severity="error">
            {t('wholesale.party.overdueWarn', { amount: formatRupees(party.overdue, 0), count: party.daysOverdue })}
          </Alert>
        )}
      </Stack>
    </SectionCard>
  );
}

function PartyFacts({ party }: { party: PartyRow }) {
  const t = useT();
  const { outstanding, overdue, creditLimit, rateBasis, discountBp, gstin } = party;
  // Any overdue amount colours the whole outstanding figure, not just the overdue part.
  const color = overdue > 0 ? THEME_COLOURS.alert : undefined;
  // A basis other than 'MRP' gets the WSP label. `Boolean()` is needed because a bare `0 &&` would
  // print a 0 after the basis.
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', columnGap: 4, rowGap: 1, px: 0.5 }}>
      <Fact label={t('wholesale.outstanding')}>
        <MoneyText value={outstanding} decimals={0} bold size={18} color={color} />
      </Fact>
      <Fact label={t('wholesale.limitUsed')}>
        <CreditLimitBar outstanding={outstanding} limit={creditLimit} />
      </Fact>
      <Fact label={t('wholesale.party.rateBasis')}>
        {t(rateBasis === 'MRP' ? 'common.mrp' : 'wholesale.rates.wsp')}
        {Boolean(discountBp) && ` − ${formatPercent(discountBp)}`}
      </Fact>
      {gstin && <Fact label={t('common.gstin')}>{gstin}</Fact>}
    </Box>
  );
}

function Fact({ label, children }: { label: string; children: ReactNode }) {
  return (
    <Box sx={{ fontWeight: 600 }}>
      <Typography variant="caption" component="div" color="textSecondary">
        {label}
      </Typography>
      {children}
    </Box>
  );
}
