/*
 * Draws the step where the customer's new pairs are chosen. The picker adds to the taken list, and
 * each entry gets a card to change its quantity or remove it. Edits go into the exchange, and its
 * preview and shortages come back as the total and the warning on a card.
 */
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { PairPicker } from '#topics/footwear/PairPicker.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { TakenPairCard } from './PairCards.tsx';
import { addTakenPair, removeTakenPair, setTakenQty } from './pendingExchange.ts';
import { StepTitle } from './StepStrip.tsx';
import type { Exchange } from './useExchange.ts';

export function TakeStep({ exchange }: { exchange: Exchange }) {
  const t = useT();
  // On a phone, focusing a field can bring up the keyboard over the page, so the picker is left
  // unfocused there.
  const narrow = useIsNarrowScreen();
  // Preview lines are matched to taken pairs by position, which holds only while isCurrent: after
  // a removal, the old second line would stand beside another pair. Shortages are matched by
  // variantId and need no such check.
  const { pending, edit, preview, isCurrent, shortages, locationId } = exchange;
  return (
    <>
      <StepTitle>{t('exchange.take.title')}</StepTitle>
      <PairPicker
        autoFocus={!narrow}
        label={t('exchange.take.add')}
        locationId={locationId}
        onPick={(pair) => edit((now) => addTakenPair(now, pair))}
      />
      {pending.taken.length === 0 && <Typography color="textSecondary">{t('exchange.take.none')}</Typography>}
      {pending.taken.map((pair, index) => (
        <TakenPairCard
          key={pair.key}
          pair={pair}
          total={isCurrent ? preview?.exchange?.lines[index]?.total : undefined}
          available={shortages.find(({ variantId }) => variantId === pair.variantId)?.available}
          onQty={(qty) => edit((now) => setTakenQty(now, pair.key, qty))}
          onRemove={() => edit((now) => removeTakenPair(now, pair.key))}
        />
      ))}
    </>
  );
}
