/*
 * Moves pairs between two locations of a shop in two steps, with the goods on neither location's
 * books in between. Sending books the pairs out at the sender and stores a transfer with its lines
 * as IN_TRANSIT. Later a receipt books them in at the receiver and writes off what is missing, or
 * a cancel turns the first booking round. Both pass the same status check, so a transfer is closed
 * once. Readers work from the stored lines, the status and closedAt, and the three writers end by
 * emitting a change and answering the stored detail.
 */
import { allDifferent } from '@mirvo/domain/api/fields.ts';
import type { StockItem, StockMove } from '@mirvo/domain/api/journals.ts';
import type {
  InTransitPair,
  ReceiveTransferRequest,
  StockTransfer,
  TransferDetail,
  TransferGroup,
  TransferLine,
  TransferListRow,
  TransferRequest,
} from '@mirvo/domain/api/transfers.ts';
import { shownSize } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { TransferStatus } from '@mirvo/domain/stockops.ts';
import { pairsOfLine, stockItemOf } from '#articles/pairs.ts';
import { articles } from '#articles/records.ts';
import { namedGoods } from '#core/approvals.ts';
import { audit } from '#core/audit.ts';
import { collection } from '#core/collection.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock, reverseStock, stockMoves } from '#core/stockJournal.ts';
import { activeLocation, brands, locations } from '#masters/records.ts';
import { titleOf } from '#stock/holdings.ts';
import { countStickersBack, sendStickers, type Stickers } from '#stock/marks.ts';

interface StoredLine extends TransferLine, StockItem {
  /**
   * Copied from the article at sending, so the value of a transfer does not follow later changes
   * of the article's cost.
   */
  cost: number;
  /** Null until the transfer is received. */
  received: number | null;
  /** What its pairs bore when they left, the older ones first. Unknown for old transfers. */
  stickers?: Stickers[];
}

interface StoredTransfer extends StockTransfer {
  receivedPairs: number;
  lossPairs: number;
  /** The moment at which it was received or cancelled. */
  closedAt?: string;
  lines: StoredLine[];
}

export const transfers = collection<StoredTransfer>('transfers', { what: 'transfer', indexes: ['status'] });

const headOf = ({ lines, ...transfer }: StoredTransfer): StockTransfer => transfer;
/**
 * The refId ties a stock move to its transfer; sentMoves finds the outgoing moves by it.
 */
const sourceOf = ({ id, number }: Pick<StockTransfer, 'id' | 'number'>) => ({
  refType: 'transfer',
  refId: id,
  refNo: number,
});
const logged = (id: string) => ({ entity: 'transfer', entityId: id });
const valueOf = (lines: readonly StoredLine[]) => sumOf(lines, (line) => line.qty * line.cost);
/**
 * Until the receipt, received is null and the loss is 0. With 12 sent, a count of 10 gives 2 and a
 * count of 0 gives 12, because ?? replaces null but not zero.
 */
const lossOf = ({ qty, received }: StoredLine) => qty - (received ?? qty);

export function listTransfers(shop: ShopContext, status: TransferStatus | undefined, limit: number): TransferListRow[] {
  return transfers
    .list(shop, { where: { status }, orderBy: '-date', newestFirst: true, limit })
    .map(({ id, number, fromName, toName, date, pairs, status, lossPairs }) => ({
      id,
      number,
      fromName,
      toName,
      date,
      pairs,
      status,
      lossPairs,
    }));
}

function groupOf(shop: ShopContext, { articleId, colour }: StoredLine, lines: StoredLine[]): TransferGroup {
  const article = articles.get(shop, articleId);
  // A size that came twice would keep its last number here, while pairs and value add up both, so
  // a group relies on having one line per size.
  const bySize = (pairsOf: (line: StoredLine) => number) =>
    Object.fromEntries(lines.map((line) => [line.size, pairsOf(line)]));
  // Before the receipt, received and loss are both 0 for a size: the first turns null into 0, the
  // second takes null as nothing missing.
  return {
    ...titleOf(article),
    brand: brands.find(shop, article.brandId)?.name ?? null,
    colour,
    sizes: article.sizes,
    qty: bySize((line) => line.qty),
    pairs: sumOf(lines, (line) => line.qty),
    value: valueOf(lines),
    received: bySize((line) => line.received ?? 0),
    loss: bySize(lossOf),
  };
}

export function transferDetail(shop: ShopContext, id: string): TransferDetail {
  const transfer = transfers.get(shop, id);
  const groups = Map.groupBy(transfer.lines, (line) => `${line.articleId}|${line.colour}`);
  // The names are those stored at sending, while the addresses are read from the locations as they
  // are now.
  return {
    transfer: headOf(transfer),
    from: { name: transfer.fromName, address: locations.get(shop, transfer.fromLocationId).address },
    to: { name: transfer.toName, address: locations.get(shop, transfer.toLocationId).address },
    groups: [...groups.values()].flatMap((lines) => (lines[0] ? [groupOf(shop, lines[0], lines)] : [])),
    lines: transfer.lines.map(({ id, articleId, colour, size, qty }) => ({ id, articleId, colour, size, qty })),
  };
}

interface ExpectedPair extends InTransitPair {
  toLocationId: string;
}

export function pairsInTransit(shop: ShopContext): ExpectedPair[] {
  const pairs = new Map<string, ExpectedPair>();
  for (const { id, number, toLocationId, toName, lines } of transfers.list(shop, { where: { status: 'IN_TRANSIT' } }))
    for (const { variantId, articleNo, colour, size, qty } of lines) {
      // Pairs are added up by variant and destination. With 3 in one transfer and 5 in another to
      // the same location, the entry ends with qty 8 and both transfers listed; a second
      // destination gets an entry of its own.
      const key = `${variantId}@${toLocationId}`;
      const known = pairs.get(key) ?? {
        variantId,
        articleNo,
        colour,
        size,
        toLocationId,
        toName,
        qty: 0,
        transfers: [],
      };
      pairs.set(key, { ...known, qty: known.qty + qty, transfers: [...known.transfers, { id, number }] });
    }
  return [...pairs.values()];
}

export const pairsOnTheWay = (shop: ShopContext, variantId: string): number =>
  sumOf(pairsInTransit(shop), (pair) => (pair.variantId === variantId ? pair.qty : 0));

/**
 * Joins the transfers still in transit with those closed after the moment. A transfer closed at
 * noon thus counts for ten o'clock but not for two. No transfer is in both lists, since closing
 * sets closedAt and changes the status in one update, so nothing is counted twice.
 */
const onTheWayAt = (shop: ShopContext, locationId: string, moment = shop.now) =>
  [{ status: 'IN_TRANSIT' } as const, { closedAt: { above: moment } }]
    .flatMap((where) => transfers.list(shop, { where }))
    .filter(({ fromLocationId, toLocationId }) => [fromLocationId, toLocationId].includes(locationId));

/** The pairs on their way to or from a location. They may come back to the sender, so both still need theirs. */
export const pairsMoving = (shop: ShopContext, locationId: string): number =>
  sumOf(onTheWayAt(shop, locationId), ({ pairs }) => pairs);

/** The moves by which the pairs that were on their way at that moment had left the sender's books. */
export const sentMoves = (shop: ShopContext, locationId: string, moment?: string): StockMove[] =>
  stockMoves.list(shop, {
    where: { refId: { in: onTheWayAt(shop, locationId, moment).map(({ id }) => id) }, type: 'TRANSFER_OUT' },
  });

/**
 * Reads the transfer again by its id, so the answer shows what was stored and not what the caller
 * had in hand.
 */
function announced(shop: ShopContext, { id }: StoredTransfer): TransferDetail {
  shop.emit('transfer.changed');
  return transferDetail(shop, id);
}

export function sendTransfer(shop: ShopContext, request: TransferRequest): TransferDetail {
  const { id, fromLocationId, toLocationId, date = shop.today, cartons = null, carrier = null, notes = null } = request;
  if (fromLocationId === toLocationId) throw refusal('TRANSFER_SAME_LOCATION');
  if (date > shop.today) throw refusal('DATE_IN_FUTURE');
  const [fromName, toName] = [activeLocation(shop, fromLocationId).name, activeLocation(shop, toLocationId).name];
  // One line of the request can become several stored lines, one for each pair that pairsOfLine
  // gives. The line takes the variant's id as its own.
  const lines = request.lines
    .flatMap((line) => pairsOfLine(shop, line))
    .map(({ pair, qty }) => ({
      ...stockItemOf(pair),
      id: pair.variant.id,
      qty,
      cost: pair.article.cost,
      received: null,
    }));
  if (lines.length === 0) throw refusal('TRANSFER_EMPTY');
  // A receipt matches its counts to lines by this id, so two lines with the same variant could not
  // be told apart.
  if (!allDifferent(lines.map((line) => line.id))) throw refusal('VALIDATION');

  const { number } = takeNumber(shop, 'TRF', { date });
  const pairs = sumOf(lines, (line) => line.qty);
  // The quantities are negated because the pairs leave the sender's stock now. Nothing is booked
  // at the receiver until the receipt; meanwhile pairsInTransit reports them from the stored
  // lines.
  moveStock(
    shop,
    { ...sourceOf({ id, number }), date, noteCode: 'TRANSFER_OUT', noteParams: { location: toName } },
    lines.map((line) => ({ ...line, type: 'TRANSFER_OUT', locationId: fromLocationId, qty: -line.qty })),
  );
  audit(shop, 'TRANSFER_CREATE', { number, fromLocation: fromName, toLocation: toName, pairs }, logged(id));
  // What sendStickers answers is kept on the line, because bringStickers needs it when the
  // transfer is closed.
  const transfer = transfers.insert(shop, {
    id,
    number,
    date,
    fromLocationId,
    toLocationId,
    fromName,
    toName,
    status: 'IN_TRANSIT',
    pairs,
    value: valueOf(lines),
    cartons,
    carrier,
    notes,
    staffName: shop.staff.name,
    receivedOn: null,
    receivedByName: null,
    receivedPairs: 0,
    lossPairs: 0,
    receiveNote: null,
    cancelReason: null,
    lines: lines.map((line) => ({ ...line, stickers: sendStickers(shop, line.variantId, line.qty) })),
  });
  return announced(shop, transfer);
}

function onTheWay(shop: ShopContext, id: string): StoredTransfer {
  const transfer = transfers.get(shop, id);
  // Without this check a second receipt, or a cancel after a receipt, would book the same pairs
  // again.
  if (transfer.status !== 'IN_TRANSIT') throw refusal('TRANSFER_NOT_IN_TRANSIT');
  return transfer;
}

/** An MRP that was changed meanwhile, and new labels, have missed the pairs that were on their way. */
function bringStickers(shop: ShopContext, lines: readonly StoredLine[]): void {
  // A line without stickers brings none back. On a cancel received is still null, so the limit for
  // an entry is the quantity sent; after a short receipt it is the number that came.
  for (const { variantId, qty, received, stickers = [] } of lines)
    for (const { mrp, pairs } of stickers) countStickersBack(shop, variantId, mrp, Math.min(pairs, received ?? qty));
}

/** Everything that was sent comes into the receiver's stock, and what did not arrive is written off there. */
export function receiveTransfer(
  shop: ShopContext,
  id: string,
  { date = shop.today, note = null, lines: counted = [] }: ReceiveTransferRequest,
): TransferDetail {
  const transfer = onTheWay(shop, id);
  if (date < transfer.date) throw refusal('RECEIVE_DATE_INVALID');
  if (date > shop.today) throw refusal('DATE_IN_FUTURE');
  const came = new Map(counted.map(({ lineId, qty }) => [lineId, qty]));
  // Line ids are distinct within a transfer, so the two numbers agree only if each counted id
  // belongs to it. Two counts with one unknown id give 1 against 2 and are refused.
  if (transfer.lines.filter((line) => came.has(line.id)).length !== came.size) throw refusal('VALIDATION');

  // A line that was not counted is taken to have arrived in full, while a count of 0 stays 0.
  const lines = transfer.lines.map((line) => ({ ...line, received: came.get(line.id) ?? line.qty }));
  // Checked line by line, because in the sum below 2 pairs too many on one line would hide 2
  // missing on another.
  for (const { colour, size, qty, received } of lines)
    if (received > qty) throw refusal('TRANSFER_RECEIVE_EXCEEDS', { colour, size, sent: qty, wanted: received });
  const loss = sumOf(lines, lossOf);
  // A loss has to be explained; an empty note counts as none.
  if (loss > 0 && !note) throw refusal('VALIDATION');

  const { number, pairs, fromName, toName, toLocationId } = transfer;
  // Writing pairs off changes stock, so staff without this right need an approval that names the
  // missing goods. It is asked for before anything is booked.
  if (loss > 0 && !shop.special('adjustStock')) {
    const missing = lines.filter((line) => lossOf(line) > 0);
    const names = missing.map((line) => [line.articleNo, line.colour, shownSize(line.size)].filter(Boolean).join(' '));
    shop.requireApproval('STOCK_ADJUST', { pairs: loss, number, articleNo: namedGoods(names) });
  }
  const source = { ...sourceOf(transfer), date };
  // The full quantity sent is booked in, not the count: 12 sent and 10 received become +12 here
  // and -2 below. If there is a loss, the note goes with the write-off instead of the arrival.
  moveStock(
    shop,
    { ...source, note: loss ? null : note, noteCode: 'TRANSFER_IN', noteParams: { location: fromName } },
    lines.map((line) => ({ ...line, type: 'TRANSFER_IN', locationId: toLocationId })),
  );
  // Booked line by line, since the note of the move states the shortage of that line.
  for (const line of lines)
    moveStock(
      shop,
      { ...source, note, noteCode: 'TRANSFER_IN_SHORT', noteParams: { location: fromName, short: lossOf(line) } },
      [{ ...line, type: 'WRITE_OFF', locationId: toLocationId, qty: -lossOf(line) }],
      { allowNegative: true },
    );
  // Takes the new lines, which carry the counts; in transfer.lines received is still null and the
  // whole quantity would apply.
  bringStickers(shop, lines);
  const received = pairs - loss;
  audit(
    shop,
    loss ? 'TRANSFER_RECEIVE_SHORT' : 'TRANSFER_RECEIVE',
    { number, location: toName, received, pairs, loss },
    logged(id),
  );
  const receipt = {
    receivedOn: date,
    receivedByName: shop.staff.name,
    receivedPairs: received,
    lossPairs: loss,
    receiveNote: note,
  };
  // closedAt is the moment of booking, while receivedOn is the chosen day and may be earlier.
  // onTheWayAt goes by closedAt, so it follows the books.
  return announced(shop, transfers.update(shop, id, { status: 'RECEIVED', closedAt: shop.now, lines, ...receipt }));
}

export function cancelTransfer(shop: ShopContext, id: string, reason: string): TransferDetail {
  const transfer = onTheWay(shop, id);
  // Goes by the transfer's reference and leaves the stored lines as they are, with received null,
  // so a cancelled transfer shows no loss.
  reverseStock(shop, { ...sourceOf(transfer), note: reason }, 'TRANSFER_IN');
  bringStickers(shop, transfer.lines);
  audit(shop, 'TRANSFER_CANCEL', { number: transfer.number, reason }, logged(id));
  return announced(shop, transfers.update(shop, id, { status: 'CANCELLED', closedAt: shop.now, cancelReason: reason }));
}
