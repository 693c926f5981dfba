import type { ArticleMove } from '@mirvo/domain/api/stock.ts';
import { BUCKET_REASONS, STOCK_ADJUST_REASONS } from '@mirvo/domain/footwear.ts';
import { t } from '#platform/messages.ts';
import { composeActivityText } from '#topics/activity/activityText.ts';
import { translateCodeOrUnknown } from '#ui/codeLabels.ts';
import { joinParts } from '#ui/format.ts';

const typeLabel = (type: string) => translateCodeOrUnknown('stock.moveType', type, 'stock.moveType.OTHER');

/** The kind of move, with the bucket where the kind does not tell it. */
export function moveLabel({ type, bucket }: Pick<ArticleMove, 'type' | 'bucket'>): string {
  const tagged = bucket !== 'GOOD' && type !== 'DAMAGE' && type !== 'SECONDS';
  return joinParts(
    typeLabel(type),
    tagged && t(bucket === 'DAMAGED' ? 'footwear.marks.damaged' : 'footwear.marks.seconds'),
  );
}

function reasonLabel(code: string): string | undefined {
  const counted = STOCK_ADJUST_REASONS.find((reason) => reason === code);
  const moved = ([...BUCKET_REASONS, 'REPAIRED'] as const).find((reason) => reason === code);
  return counted ? t(`stock.reason.${counted}`) : moved && t(`stock.bucketReason.${moved}`);
}

/** A note without a sentence code may still begin with the code of its reason. */
function stockMoveNoteText(note: string): string {
  const [first = '', ...rest] = note.split(': ');
  return [reasonLabel(first) ?? first, ...rest].join(': ');
}

/** Empty when the note would only repeat the kind of move. */
export function moveNote({
  type,
  note,
  noteCode,
  noteParams,
}: Pick<ArticleMove, 'type' | 'note' | 'noteCode' | 'noteParams'>): string {
  const text = noteCode ? composeActivityText('stockMove', noteCode, noteParams, note) : stockMoveNoteText(note ?? '');
  return text === typeLabel(type) ? '' : text;
}
