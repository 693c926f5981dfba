import { clumsyHands } from './tour/clumsyHands.ts';
import { makeRound } from './tour/round.ts';

makeRound('a scan or a double click at the wrong moment does no harm', clumsyHands);
