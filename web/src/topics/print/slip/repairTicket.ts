/*
 * Builds the HTML of a repair job ticket in the language and paper size it is given.
 * repairTicketHtml puts the pieces in printing order and hands them to slipDocument, while the
 * helpers above it settle what depends on the ticket: translated service names, the pair's
 * description, barcode or number, and charges. Everything is computed from the arguments, with no
 * shared state. Warranty is read in two places, the charge column and the totals, and these have
 * to agree.
 */
import type { RepairTicket } from '@mirvo/domain/api/repairTicket.ts';
import { isThermalPaper, type Paper, type PrintLanguage } from '@mirvo/domain/print.ts';
import { isRepairOpen, type RepairStatus } from '@mirvo/domain/repair.ts';
import { slipBarcode } from '../barcodes.ts';
import { joinTexts, printRupees } from '../format.ts';
import { block, bold, type Content } from '../html.ts';
import { findLabel, labelsIn } from '../labels.ts';
import { gridTable } from '../table.ts';
import { PAIR_TYPE_NAMES, REPAIR_SERVICE_NAMES, REPAIR_TICKET_LABELS } from './repairTicketLabels.ts';
import {
  slipDocument,
  slipKeyValueTable,
  slipNote,
  type SlipOptions,
  type SlipShop,
  slipShopHeader,
  slipTitle,
  slipTotals,
} from './slipKit.ts';
import { formatSlipDate } from './slipLabels.ts';

/**
 * Without a status the ticket prints like a newly received one: no cancelled stamp, and the
 * closing line is decided as for RECEIVED.
 */
export type PrintedRepairTicket = RepairTicket & { status?: RepairStatus };

/** A standard service is translated only while nobody has changed its name at the counter. */
function repairServiceName({ code, name }: RepairTicket['services'][number], lang: PrintLanguage): string {
  // The saved name is compared with the English label of its code. 'Stitching' under STITCH is
  // translated, but 'Stitching, both sides' does not match and prints as typed.
  return (name === findLabel(REPAIR_SERVICE_NAMES, code, 'en') && findLabel(REPAIR_SERVICE_NAMES, code, lang)) || name;
}

function pairText({ pairType, brand, colour, size }: RepairTicket['pair'], lang: PrintLanguage): string {
  // An empty size stays empty here, so the word for size is not printed without a number after it.
  const sizeText = size && `${labelsIn(REPAIR_TICKET_LABELS, lang)('size')} ${size}`;
  return joinTexts(' · ', findLabel(PAIR_TYPE_NAMES, pairType, lang) ?? pairType, brand, colour, sizeText);
}

function barcodeOrNumber(ticket: RepairTicket, paper: Paper): Content {
  // When slipBarcode yields nothing, the ticket number takes its place in title type, so the slip
  // can still be identified.
  return (
    slipBarcode(ticket.barcode ?? '', paper, isThermalPaper(paper) ? 42 : 48, true) || block('title', ticket.number)
  );
}

function charges(ticket: RepairTicket, lang: PrintLanguage): Content {
  const label = labelsIn(REPAIR_TICKET_LABELS, lang);
  // Returns before the amounts are read, so a warranty ticket shows this one note instead of
  // totals and tax.
  if (ticket.underWarranty) return block('note b', label('warranty'));
  const { estimateTotal, total, advance, balance } = ticket;
  // The rate is kept in hundredths of a percent: 1800 / 100 prints as 18%.
  const gstLine = joinTexts(' · ', `${label('gst')} ${ticket.gstRateBp / 100}%`, ticket.sac && `SAC ${ticket.sac}`);
  // The estimate appears only when it is set and differs from the total. A balance of -100
  // switches the label to money to give back, and Math.abs drops the minus sign that the label
  // already expresses.
  return [
    slipTotals([
      Boolean(estimateTotal) && estimateTotal !== total && [label('estimate'), printRupees(estimateTotal)],
      [label('total'), printRupees(total)],
      advance !== 0 && [label('advance'), printRupees(advance)],
      [label(balance < 0 ? 'toReturn' : 'balance'), bold(printRupees(Math.abs(balance)))],
    ]),
    block('note', ticket.taxMode === 'INCLUSIVE' && gstLine),
  ];
}

export function repairTicketHtml(ticket: PrintedRepairTicket, shop: SlipShop, { paper, lang }: SlipOptions): string {
  const label = labelsIn(REPAIR_TICKET_LABELS, lang);
  return slipDocument(paper, lang, `${label('title')} ${ticket.number}`, [
    slipShopHeader(shop, label('gstin')),
    slipTitle(label('title'), lang, ticket.status === 'CANCELLED'),
    barcodeOrNumber(ticket, paper),
    slipKeyValueTable([
      [label('no'), ticket.number],
      [label('date'), formatSlipDate(ticket.date, lang)],
      [label('promised'), formatSlipDate(ticket.promisedDate, lang)],
      [label('customer'), ticket.customer.name],
      [label('phone'), ticket.customer.phone],
      [label('pair'), pairText(ticket.pair, lang)],
      [label('condition'), ticket.pair.conditionNotes],
      [label('claim'), ticket.claimNo],
      [label('given'), ticket.assignedName],
    ]),
    ticket.services.length > 0 &&
      gridTable({
        rows: ticket.services,
        columns: [
          { head: label('work'), cell: (service) => repairServiceName(service, lang) },
          {
            head: label('charge'),
            className: 'r',
            cell: (service) => (ticket.underWarranty ? '—' : printRupees(service.charge)),
          },
        ],
      }),
    charges(ticket, lang),
    slipNote(label('note'), ticket.notes),
    block('foot', isRepairOpen(ticket.status ?? 'RECEIVED') && label('keep')),
  ]);
}
