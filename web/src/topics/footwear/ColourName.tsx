import { useLookupMasters } from '#platform/masters.ts';
import { ColourDot } from './ColourDot.tsx';
import { colourLabel } from './labels.ts';

/** A colour's name after its swatch from the masters. */
export function ColourName({ colour }: { colour: string }) {
  const { colourHex } = useLookupMasters();
  return (
    <span>
      <ColourDot hex={colourHex(colour)} size={12} /> {colourLabel(colour)}
    </span>
  );
}
