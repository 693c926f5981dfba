/*
 * Shows what one party owes: tiles of the dues by age, the open bills below them, and a link to
 * the party's invoices. All figures come ready in the overview passed in; nothing is fetched or
 * kept here. A tile turns to the error colours when a late bucket holds money, and a bill's row is
 * alerted when it is overdue.
 */
import type { OpenBill, PartyOverview } from '@mirvo/domain/api/wholesale/parties.ts';
import { AGEING_BUCKETS } from '@mirvo/domain/wholesale.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { Hint } from '#ui/Hint.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { TONE_COLOURS } from '#ui/tones.ts';
import { countColumn, dateColumn, paiseColumn } from '../kit/columns.tsx';
import { openBillName } from '../kit/text.tsx';
import { WholesaleTable } from '../kit/WholesaleTable.tsx';

/**
 * An opening balance has no invoice behind it, so its row gets no link. The received column adds
 * adjustments to receipts: 3000 received and 500 adjusted show as 3500.
 */
export function PartyDuesTab({ overview: { party, ageing, bills } }: { overview: PartyOverview }) {
  const t = useT();
  return (
    <>
      <AgeingTiles ageing={ageing} />
      <WholesaleTable<OpenBill>
        rows={bills}
        empty={t('wholesale.bill.noDues')}
        rowLink={(bill) => (bill.opening ? null : path`/wholesale/invoices/${bill.invoiceId}`)}
        alert={(bill) => bill.daysOverdue > 0}
        columns={[
          { label: t('wholesale.bill.no'), text: openBillName, noWrap: true },
          paiseColumn(t('wholesale.outstanding'), (bill) => bill.outstanding, { bold: true, total: true }),
          dateColumn(t('common.date'), (bill) => bill.date),
          dateColumn(t('wholesale.dueDate'), (bill) => bill.dueDate),
          countColumn(t('wholesale.col.daysLate'), (bill) => bill.daysOverdue, { blank: true, alarm: true }),
          paiseColumn(t('wholesale.col.billed'), (bill) => bill.credit),
          paiseColumn(t('wholesale.col.received'), (bill) => bill.received + bill.adjusted, { blank: true }),
        ]}
      />
      <Button component={Link} to={path`/wholesale/invoices?customerId=${party.id}`}>
        {t('wholesale.bill.allOfParty')}
      </Button>
    </>
  );
}

/**
 * Each ageing bucket gets a tile, even at zero, so the grid keeps its shape. Money not yet due is
 * never marked late, however large it is.
 */
function AgeingTiles({ ageing }: { ageing: PartyOverview['ageing'] }) {
  const t = useT();
  // Signed: below zero the party is in credit. So -500 shows as 500 under the in-credit label, 500
  // shows under the on-account label, and 0 gets no tile.
  const { onAccount } = ageing;
  const gridTemplateColumns = { xs: 'repeat(2, 1fr)', sm: 'repeat(auto-fit, minmax(84px, 1fr))' };
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns, gap: 1, mb: 2 }}>
      {AGEING_BUCKETS.map((bucket) => (
        <Tile
          key={bucket}
          label={t(`wholesale.age.${bucket}`)}
          amount={ageing[bucket]}
          late={bucket !== 'notDue' && ageing[bucket] > 0}
        />
      ))}
      {onAccount !== 0 && (
        <Tile
          label={t(onAccount < 0 ? 'wholesale.age.inCredit' : 'wholesale.age.onAccount')}
          amount={Math.abs(onAccount)}
        />
      )}
    </Box>
  );
}

function Tile({ label, amount, late }: { label: string; amount: number; late?: boolean }) {
  // Undefined leaves the card and the amount in their usual colours.
  const tone = late ? TONE_COLOURS.error : undefined;
  return (
    <Card sx={{ px: 1.5, py: 1, bgcolor: tone?.bg }}>
      <Hint>{label}</Hint>
      <MoneyText value={amount} decimals={0} bold color={tone?.fg} />
    </Card>
  );
}
