/*
 * Draws the parts of an incentive statement on screen: key figures, progress towards targets,
 * earnings by rule, sold lines and payouts. The sections take their data from the same statement,
 * do no fetching and don't depend on each other, so the parent may place them in any order. When
 * there is nothing to show, the targets, sold lines and payouts vanish, while the earnings explain
 * themselves with an empty state. The one piece of state is whether the sold lines are unfolded.
 */
import type { IncentiveSlabProgress, IncentiveStatement } from '@mirvo/domain/api/incentives.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { LabelledProgressBar } from '#ui/LabelledProgressBar.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { wholeRupees } from '#ui/rupees.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { earningTitle, rateText, slabText } from '../labels.ts';

interface Props {
  statement: IncentiveStatement;
}

/**
 * The small text under a figure depends on what is worth telling. Returned pairs take the place of
 * the number of bills, so with 2 pairs returned the bills aren't mentioned here.
 */
export function Figures({ statement }: Props) {
  const t = useT();
  const { pairs, returnedPairs, bills, sales, total, bonus, paid, owed, balance } = statement;
  // The bonus and the paid sum are tested against zero rather than for being positive, so a
  // negative amount is shown too. A balance above zero is marked as an error because money is
  // still due; zero or less counts as settled.
  return (
    <StatGrid>
      <StatCard
        label={t('common.pairs')}
        value={formatCount(pairs)}
        sub={
          returnedPairs ? t('incentives.returnedN', { count: returnedPairs }) : t('incentives.billsN', { count: bills })
        }
      />
      <StatCard label={t('incentives.sales')} value={wholeRupees(sales)} />
      <StatCard
        label={t('incentives.earned')}
        tone="accent"
        value={formatRupees(total)}
        sub={bonus !== 0 && t('incentives.withBonus', { bonus: wholeRupees(bonus) })}
      />
      <StatCard
        label={t('incentives.balance')}
        tone={balance > 0 ? 'error' : 'success'}
        value={formatRupees(balance)}
        sub={joinParts(
          paid !== 0 && t('incentives.paidN', { paid: wholeRupees(paid) }),
          owed ? t('incentives.owedN', { owed: wholeRupees(owed) }) : null,
        )}
      />
    </StatGrid>
  );
}

export function TargetProgress({ statement }: Props) {
  const t = useT();
  // Slabs of different targets run together in one list, and nothing in a row tells which target
  // it came from.
  const slabs = statement.targets.flatMap((target) => target.slabs);
  if (slabs.length === 0) return null;

  // `reached` is checked first, so `toGo` matters only for an open slab. Its unit follows the
  // basis: a `toGo` of 12 reads as 12 pairs for PAIRS and as an amount of money otherwise.
  function stillToGo({ reached, basis, toGo }: IncentiveSlabProgress): string {
    if (reached) return t('incentives.reached');
    return basis === 'PAIRS'
      ? t('incentives.toGoPairs', { count: toGo })
      : t('incentives.toGoValue', { amount: wholeRupees(toGo) });
  }

  // The bar compares `achieved` with `reach`, both in the unit of the slab's basis. Slabs have no
  // id in use here, so their position serves as the key.
  return (
    <SectionCard title={t('incentives.target')}>
      <Stack spacing={1.5}>
        {slabs.map((slab, index) => (
          <LabelledProgressBar
            key={index}
            label={
              <>
                {slabText(slab)} → <b>{wholeRupees(slab.bonus)}</b>
              </>
            }
            right={stillToGo(slab)}
            value={slab.achieved}
            total={slab.reach}
          />
        ))}
      </Stack>
    </SectionCard>
  );
}

/**
 * The key joins rule, kind and value, so the same rule can appear in several rows as long as its
 * rate differs.
 */
export function Earnings({ statement: { byRule } }: Props) {
  const t = useT();
  return (
    <SectionCard flush title={t('incentives.byRule')}>
      {byRule.length === 0 && (
        <EmptyState title={t('incentives.nothingEarned')} sub={t('incentives.nothingEarnedHelp')} />
      )}
      {byRule.map((earning) => (
        <ListRow
          key={`${earning.ruleId} ${earning.kind} ${earning.value}`}
          title={earningTitle(earning)}
          sub={joinParts(rateText(earning), t('footwear.pairs', { count: earning.pairs }))}
          right={formatRupees(earning.amount)}
        />
      ))}
    </SectionCard>
  );
}

/** A month has hundreds of lines, so they are drawn only when asked for. */
export function SoldLines({ statement: { lines, bills } }: Props) {
  const t = useT();
  const [open, setOpen] = useState(false);
  // Must stay below the hooks: React needs them to run in the same order on each render, even when
  // the list turns from empty to filled.
  if (lines.length === 0) return null;
  // A row gives the sold quantity and the returns separately: 3 sold with 1 returned reads as 3
  // pairs and 1 returned, where the printed table says 2.
  return (
    <SectionCard
      flush={open}
      title={t('incentives.billsN', { count: bills })}
      actions={
        <Button aria-expanded={open} onClick={() => setOpen(!open)}>
          {t(open ? 'common.showLess' : 'common.showMore')}
        </Button>
      }
    >
      {open ? (
        lines.map((line) => (
          <ListRow
            key={line.lineId}
            title={joinParts(line.articleNo, colourLabel(line.colour), sizeLabel(line.size))}
            sub={joinParts(
              line.number,
              formatDate(line.date),
              t('footwear.pairs', { count: line.qty }),
              line.returnedQty !== 0 && t('incentives.returnedN', { count: line.returnedQty }),
            )}
            right={formatRupees(line.incentive)}
            rightSub={wholeRupees(line.taxable)}
          />
        ))
      ) : (
        <Hint>{t('incentives.billsHelp')}</Hint>
      )}
    </SectionCard>
  );
}

/**
 * Cancelled payouts stay listed with their full amount and are told apart by the chip alone, so
 * the rows must not be added up to get the sum paid.
 */
export function Payouts({ statement: { payouts } }: Props) {
  const t = useT();
  if (payouts.length === 0) return null;
  return (
    <SectionCard flush title={t('incentives.tab.payouts')}>
      {payouts.map(({ id, date, mode, status, amount }) => (
        <ListRow
          key={id}
          title={
            <TitleWithChips title={joinParts(formatDate(date), t(`common.payModes.${mode}`))}>
              {status === 'CANCELLED' && <ToneChip label={t('incentives.cancelled')} />}
            </TitleWithChips>
          }
          right={formatRupees(amount)}
        />
      ))}
    </SectionCard>
  );
}
