import type { PartyRow } from '@mirvo/domain/api/wholesale/parties.ts';
import { partyRowOf } from '@mirvo/domain/partyRow.ts';
import { useQuery } from '@tanstack/react-query';
import { useLayoutEffect, useRef, useState, type ComponentType } from 'react';
import { useSearchParams } from 'react-router';
import { endVisit } from '#platform/pageVisit.ts';
import { wholesaleQueries } from '../api.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import type { EntryDraft } from './entryDraft.ts';

export interface ChosenParty {
  party: PartyRow | null;
  setParty: (party: PartyRow | null) => void;
}

/**
 * Holds the party of an entry screen. The address names it, so whoever comes back finds what waits for it. Another name on a
 * typed entry takes all of it along, unless something waits for that party already: this is then shown, and Back leads to
 * what was typed.
 */
export function perParty(
  draft: Pick<EntryDraft<unknown>, 'of' | 'rename'>,
  Screen: ComponentType<ChosenParty>,
): ComponentType {
  return function PerParty() {
    const [params, setParams] = useSearchParams();
    const named = params.get('party') ?? '';
    /** The screen is drawn anew for each `turn`. `party` is undefined until one is chosen here, null in an emptied field. */
    const [shown, setShown] = useState<{ named: string; turn: number; party?: PartyRow | null }>({ named, turn: 0 });
    if (shown.named !== named) setShown({ named, turn: shown.turn + 1 });
    // What is still being saved then must not end on the next entry.
    const drawnTurn = useRef(shown.turn);
    useLayoutEffect(() => {
      if (drawnTurn.current !== shown.turn) endVisit();
      drawnTurn.current = shown.turn;
    }, [shown.turn]);
    const isPreset = named !== '' && shown.party === undefined;
    const preset = useQuery({ ...wholesaleQueries.party(named), select: partyRowOf, enabled: isPreset });

    function setParty(party: PartyRow | null) {
      // An emptied field still stands for the party that is then corrected.
      if (!party || party.id === named) return setShown({ ...shown, party });
      const waits = draft.of(party.id) !== undefined;
      if (!waits) draft.rename(named, party.id);
      setShown({ named: party.id, turn: shown.turn + (waits ? 1 : 0), party });
      // A lot that the address names has gone on the first party's bill.
      const address = new URLSearchParams(named ? undefined : params);
      address.set('party', party.id);
      setParams(address, { replace: !waits || !named });
    }

    if (isPreset && !preset.data)
      return (
        <WholesaleFrame>
          <WholesaleLoaded query={preset}>{() => null}</WholesaleLoaded>
        </WholesaleFrame>
      );
    return <Screen key={shown.turn} party={(isPreset ? preset.data : shown.party) ?? null} setParty={setParty} />;
  };
}
