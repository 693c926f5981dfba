import type { WholesaleBillLine } from '@mirvo/domain/api/wholesale/bills.ts';
import type { CartonScan, OddSizeLot } from '@mirvo/domain/api/wholesale/cartons.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useSearchParams } from 'react-router';
import { ApiError } from '#platform/apiError.ts';
import { errorMessage, t } from '#platform/messages.ts';
import { wholesaleApi, wholesaleQueries } from '../api.ts';
import type { EntryDraft } from '../entry/entryDraft.ts';

interface Scans {
  /** Whose bill they are on. A carton is priced for its party, so an answer that comes after a change of party is dropped. */
  partyId: string;
  cartons: CartonScan[];
  /** Why the last code did not go on the bill. */
  message: string | null;
}

function withScan(scans: Scans, partyId: string, scan: CartonScan): Scans {
  const { cartons } = scans;
  const { id, barcode: code, status } = scan.carton;
  if (partyId !== scans.partyId) return scans;
  if (status !== 'IN_STOCK') return { ...scans, message: t('wholesale.carton.notInStock', { code }) };
  if (cartons.some(({ carton }) => carton.id === id))
    return { ...scans, message: t('wholesale.carton.already', { code }) };
  return { partyId, cartons: [...cartons, scan], message: null };
}

/** The sealed cartons and odd-size lots of a new bill. A lot named in the address goes on it with the party. */
export function usePackedGoods(customerId: string, draft: Pick<EntryDraft<unknown>, 'of'>) {
  const presetLotId = useSearchParams()[0].get('lot');
  const openLots = useQuery(wholesaleQueries.lots()).data ?? [];
  const presetLot = openLots.find(({ id }) => id === presetLotId);
  const [scans, setScans] = useState<Scans>({ partyId: '', cartons: [], message: null });
  const [chosenLots, setChosenLots] = useState<OddSizeLot[] | null>(null);
  const lots = chosenLots ?? [];
  const say = (message: string | null) => setScans((old) => ({ ...old, message }));

  /** Begins with what waits for the party. */
  function begin(partyId: string) {
    const { cartons = [], lots = null } = draft.of(partyId) ?? {};
    setScans({ partyId, cartons, message: null });
    setChosenLots(lots);
  }
  if (customerId && customerId !== scans.partyId) begin(customerId);
  else if (customerId && !chosenLots && presetLot) setChosenLots([presetLot]);

  /** Answers whether there is such a carton. */
  async function takeCarton(code: string): Promise<boolean> {
    say(null);
    try {
      const scan = await wholesaleApi.cartonScan(code, customerId);
      setScans((old) => withScan(old, customerId, scan));
    } catch (error) {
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
    chosenLots,
    lots,
    otherLots: openLots.filter(({ id }) => !lots.some((lot) => lot.id === id)),
    lines: [
      ...scans.cartons.map(({ carton }): WholesaleBillLine => ({ type: 'CARTON', cartonId: carton.id })),
      ...lots.map((lot): WholesaleBillLine => ({ type: 'LOT', lotId: lot.id })),
    ],
    takeCarton,
    addScannedCarton,
    closeMessage: () => say(null),
    removeCarton: (id: string) =>
      setScans((old) => ({ ...old, cartons: old.cartons.filter(({ carton }) => carton.id !== id) })),
    addLot: (lot: OddSizeLot) => setChosenLots([...lots, lot]),
    removeLot: (id: string) => setChosenLots(lots.filter((lot) => lot.id !== id)),
    clear: () => begin(''),
  };
}

export type PackedGoods = ReturnType<typeof usePackedGoods>;
