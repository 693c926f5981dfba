/*
 * Words an article's colour and size, and a bill's customer, for the exchange pages. It uses the
 * plain `t`, not the hook, so these work outside components.
 */
import type { BillPrintCustomer } from '@mirvo/domain/api/billPrint.ts';
import { t } from '#platform/messages.ts';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { joinParts } from '#ui/format.ts';

interface Pair {
  articleNo: string;
  colour: string;
  size: string;
}

export const colourAndSizeText = ({ colour, size }: Pair) =>
  joinParts(colourLabel(colour), t('exchange.sizeIs', { size: sizeLabel(size) }));

/**
 * Null and undefined both mean a walk-in.
 */
export const customerText = (customer: BillPrintCustomer | null | undefined) =>
  customer ? joinParts(customer.name, customer.phone) : t('exchange.walkIn');
