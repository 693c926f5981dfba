/*
 * Keeps the sealed cartons and odd-size lots picked for a new bill and turns both into bill lines,
 * cartons first. A scanned code is fetched for the customer, then checked by withScan, which
 * either appends the carton or leaves a message saying why not. Cartons and message share one
 * state, so a refusal leaves the list as it was; lots are a list of their own, offered from the
 * open lots not yet picked.
 */
import type { WholesaleBillLine } from '@mirvo/domain/api/wholesale/bills.ts';
import type { CartonScan, OddSizeLot } from '@mirvo/domain/api/wholesale/cartons.ts';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useSearchParams } from 'react-router';
import { ApiError } from '#platform/apiError.ts';
import { errorMessage, t } from '#platform/messages.ts';
import { wholesaleQueries } from '../api.ts';
import type { TypedEntry } from '../entry/entryDraft.ts';

interface Scans {
  cartons: CartonScan[];
  /** Why the last code did not go on the bill. */
  message: string | null;
}

/**
 * Called from a state updater, so the duplicate check sees cartons whose fetch ended while this
 * one was under way: the same carton scanned twice in a hurry goes on once. Success also clears
 * the former message.
 */
function withScan({ cartons }: Scans, scan: CartonScan): Scans {
  const { id, barcode: code, status } = scan.carton;
  if (status !== 'IN_STOCK') return { cartons, message: t('wholesale.carton.notInStock', { code }) };
  if (cartons.some(({ carton }) => carton.id === id))
    return { cartons, message: t('wholesale.carton.already', { code }) };
  return { cartons: [...cartons, scan], message: null };
}

/** The sealed cartons and odd-size lots of a new bill. A lot that the address names goes on it with the party, and leaves both together. */
export function usePackedGoods(customerId: string, typed: Partial<TypedEntry<unknown>> = {}) {
  const queryClient = useQueryClient();
  const [params, setParams] = useSearchParams();
  const openLots = useQuery(wholesaleQueries.lots()).data ?? [];
  const [scans, setScans] = useState<Scans>({ cartons: typed.cartons ?? [], message: null });
  const [lots, setLots] = useState<OddSizeLot[]>(typed.lots ?? []);
  const otherLots = openLots.filter(({ id }) => !lots.some((lot) => lot.id === id));
  const addLot = (lot: OddSizeLot) => setLots([...lots, lot]);
  const say = (message: string | null) => setScans((old) => ({ ...old, message }));

  const preset = otherLots.find(({ id }) => id === params.get('lot'));
  // Sets state during render, so React renders again at once. The lot is then in lots, which drops
  // it from otherLots, so preset is undefined and the loop ends.
  if (customerId && preset) addLot(preset);

  /** Answers whether there is such a carton. */
  async function takeCarton(code: string): Promise<boolean> {
    say(null);
    try {
      const scan = await queryClient.fetchQuery(wholesaleQueries.carton(code, customerId));
      setScans((old) => withScan(old, scan));
    } catch (error) {
      // Only a 404 answers false. Other failures leave their own message and answer true, so
      // addScannedCarton does not overwrite it with "not found".
      if (error instanceof ApiError && error.status === 404) return false;
      say(errorMessage(error));
    }
    return true;
  }

  async function addScannedCarton(code: string) {
    if (!(await takeCarton(code))) say(t('wholesale.carton.notFound', { code }));
  }

  return {
    ...scans,
    customerId,
    lots,
    otherLots,
    lines: [
      ...scans.cartons.map(({ carton }): WholesaleBillLine => ({ type: 'CARTON', cartonId: carton.id })),
      ...lots.map((lot): WholesaleBillLine => ({ type: 'LOT', lotId: lot.id })),
    ],
    takeCarton,
    addScannedCarton,
    closeMessage: () => say(null),
    removeCarton: (id: string) =>
      setScans((old) => ({ ...old, cartons: old.cartons.filter(({ carton }) => carton.id !== id) })),
    addLot,
    // The address must lose the lot too, or the next render would find it open again and put it
    // back. Deleting by value keeps other lot parameters.
    removeLot(removed: string) {
      setLots(lots.filter(({ id }) => id !== removed));
      const address = new URLSearchParams(params);
      address.delete('lot', removed);
      setParams(address, { replace: true });
    },
  };
}

export type PackedGoods = ReturnType<typeof usePackedGoods>;
