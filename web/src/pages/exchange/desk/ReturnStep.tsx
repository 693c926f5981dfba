/*
 * Draws the step where returned pairs are chosen, in one of two forms. With a bill, its lines are
 * switched on and off; without one, pairs are picked and listed as cards. Both forms show the same
 * reason, swap and condition controls. The state is kept in the exchange: each edit hands over a
 * function that turns the present pending exchange into the next one.
 */
import type { ReturnableBill } from '@mirvo/domain/api/exchange.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { pricingSettingsOf, totalOfPairs } from '@mirvo/domain/salePricing.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import { useT } from '#platform/messages.ts';
import { type ChosenPair, PairPicker } from '#topics/footwear/PairPicker.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { customerText } from '../texts.ts';
import { BillLineCard } from './BillLineCard.tsx';
import { ExchangeWindowChip } from './DeskChips.tsx';
import { NoBillReturnCard } from './PairCards.tsx';
import {
  addUnbilledPair,
  changeItem,
  isExchangeAllowed,
  removeItem,
  setSwap,
  toggleLine,
  type ReturnChange,
  type ReturnItem,
} from './pendingExchange.ts';
import { ReturnLineDetails } from './ReturnLineDetails.tsx';
import { StepTitle } from './StepStrip.tsx';
import type { Exchange } from './useExchange.ts';

export function ReturnStep({ exchange, onNext }: { exchange: Exchange; onNext: () => void }) {
  const t = useT();
  const { pending, edit, locationId, shop } = exchange;
  const { bill, items, taken } = pending;
  // When false, the step is for returning only: no swap is offered, the button to the next step is
  // absent, and a bill gets a notice that explains it.
  const mayExchange = isExchangeAllowed(pending);
  // Prices one pair by the shop's pricing settings as of today. The result replaces the pair's own
  // mrp before addUnbilledPair receives it.
  const priceToday = (pair: ChosenPair) =>
    totalOfPairs({ qty: 1, price: pair.mrp }, pair, pricingSettingsOf(shop), todayIst());
  // Binds the key first, so the controls need to pass only the fields that changed. A bill line
  // uses its lineId as key, the same value its item carries.
  const changer = (key: string) => (change: ReturnChange) => edit((now) => changeItem(now, key, change));

  // The swap is looked up among the taken pairs, by the forKey that ties it to this item, so the
  // picker and the taken list show the same pair.
  const detailsOf = (item: ReturnItem) => (
    <ReturnLineDetails
      item={item}
      locationId={locationId}
      offersSwap={mayExchange}
      swap={taken.find((pair) => pair.forKey === item.key)}
      onChange={changer(item.key)}
      onSwap={(swap) => edit((now) => setSwap(now, item, swap))}
    />
  );

  return (
    <>
      <StepTitle>{t('exchange.ret.title')}</StepTitle>
      {bill ? (
        <>
          <BillCard {...bill} />
          {!mayExchange && <Alert severity="info">{t('exchange.wholesaleOnlyReturn')}</Alert>}
          {bill.lines.map((line, index) => {
            // Undefined means that the line is not among the returned items; its card then gets no
            // detail controls.
            const item = items.find(({ key }) => key === line.lineId);
            return (
              <BillLineCard
                key={line.lineId}
                line={line}
                position={index + 1}
                item={item}
                onToggle={() => edit((now) => toggleLine(now, line))}
                onChange={changer(line.lineId)}
              >
                {item && detailsOf(item)}
              </BillLineCard>
            );
          })}
        </>
      ) : (
        <>
          <Alert severity="info">{t('exchange.noBill.note')}</Alert>
          <PairPicker
            autoFocus
            allowOut
            label={t('exchange.noBill.add')}
            locationId={locationId}
            onPick={(pair) => edit((now) => addUnbilledPair(now, { ...pair, mrp: priceToday(pair) }))}
          />
          {items.map((item) => (
            <NoBillReturnCard
              key={item.key}
              item={item}
              onChange={changer(item.key)}
              onRemove={() => edit((now) => removeItem(now, item.key))}
            >
              {detailsOf(item)}
            </NoBillReturnCard>
          ))}
        </>
      )}
      {mayExchange && (
        <Button variant="outlined" disabled={!exchange.returnsValid} onClick={onNext}>
          {t('exchange.ret.other')}
        </Button>
      )}
    </>
  );
}

/**
 * An expired window adds a warning with the last day in it, worded by whether canOverrideWindow is
 * set. The card itself only informs: what may go on is decided by the exchange.
 */
function BillCard({ invoice, window, canOverrideWindow }: ReturnableBill) {
  const t = useT();
  return (
    <>
      <Card>
        <ListRow
          title={t('exchange.bill', { number: invoice.number })}
          sub={joinParts(formatDate(invoice.date), customerText(invoice.customer))}
          right={<ExchangeWindowChip window={window} />}
        />
      </Card>
      {window.status === 'EXPIRED' && (
        <Alert severity="warning">
          {t(canOverrideWindow ? 'exchange.window.lateOk' : 'exchange.window.lateAsk', {
            date: formatDate(window.lastDay),
          })}
        </Alert>
      )}
    </>
  );
}
