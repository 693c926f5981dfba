/*
 * Turns a karigar's statement into labelled figures and into a WhatsApp message, and swaps stage
 * codes for names. The summary on screen and the message share the same figures, and both depend
 * on their order. Names have to be put in before a message is built, because it prints the stage
 * as it finds it.
 */
import type { KarigarStatement } from '@mirvo/domain/api/production/karigars.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { whatsAppChatLink } from '@mirvo/domain/whatsApp.ts';
import { openExternalUrl } from '#platform/links.ts';
import { t } from '#platform/messages.ts';
import { showToast } from '#platform/toast.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { formatDate } from '#ui/format.ts';

/** The figures of a statement, in the order in which they are read. The last is the closing balance. */
export function statementFigures({
  opening,
  earned,
  pairs,
  advances,
  paid,
  recovered,
  closing,
}: KarigarStatement): [label: string, figure: string][] {
  // The recovery line appears only when something was recovered, and it goes in before the closing
  // balance, so that the balance remains last.
  const recoveries: [string, string][] =
    recovered === 0 ? [] : [[t('production.statement.recovered'), formatRupees(recovered)]];
  // The sign of the closing balance picks its label, and the figure is shown without it: -15000
  // reads as 15000 of advance left, while 0 counts as to pay.
  return [
    [t('production.statement.opening'), formatRupees(opening)],
    [t('production.statement.earned'), `${formatRupees(earned)} (${pairsText(pairs)})`],
    [t('production.statement.advances'), formatRupees(advances)],
    [t('production.statement.paid'), formatRupees(paid)],
    ...recoveries,
    [
      t(closing < 0 ? 'production.statement.advanceLeft' : 'production.statement.toPay'),
      formatRupees(Math.abs(closing)),
    ],
  ];
}

/** For a statement whose stages are named. */
export function statementMessage(statement: KarigarStatement): string {
  const { karigar, from, to, byStage } = statement;
  // Relies on opening and earned being the first two figures, so that the stages can follow
  // directly under what was earned. The rest ends with the closing balance, which is split off and
  // put between asterisks, WhatsApp's sign for bold.
  const [opening, earned, ...rest] = statementFigures(statement).map(([label, figure]) => `${label}: ${figure}`);
  return [
    t('production.statement.waTitle', { name: karigar.name }),
    `${formatDate(from)} – ${formatDate(to)}`,
    '',
    opening,
    earned,
    ...byStage.map(({ stage, pairs, amount }) => `  • ${stage}: ${pairs} = ${formatRupees(amount)}`),
    ...rest.slice(0, -1),
    `*${rest.at(-1)}*`,
  ].join('\n');
}

export function shareKarigarStatement(statement: KarigarStatement): void {
  const { phone } = statement.karigar;
  // Without a phone number no chat link is built. A falsy answer from openExternalUrl means the
  // chat did not open, and the user is told instead of seeing nothing happen.
  if (!phone) showToast(t('production.statement.noPhone'), 'warning');
  else if (!openExternalUrl(whatsAppChatLink(phone, statementMessage(statement))))
    showToast(t('production.statement.popup'), 'warning');
}

/** Puts the names of the stages in place of their codes, wherever a statement has one. */
export function withStageNames(statement: KarigarStatement, nameOfStage: (code: string) => string): KarigarStatement {
  // Copies the row with its stage replaced. Apply this to the raw answer once, as a second pass
  // would look up a name as if it were a code.
  const named = <Row extends { stage: string }>(row: Row) => ({ ...row, stage: nameOfStage(row.stage) });
  return {
    ...statement,
    byStage: statement.byStage.map(named),
    work: statement.work.map(named),
    entries: statement.entries.map((entry) => {
      // Note parameters are optional and need not hold a stage. An entry without a text stage is
      // passed through as the same object.
      const stage = entry.noteParams?.stage;
      return typeof stage === 'string' ? { ...entry, noteParams: named({ ...entry.noteParams, stage }) } : entry;
    }),
  };
}
