import { useRef } from 'react';

type Figure = number | null | undefined;

/**
 * Tells a figure that the person has left in a field, to be put right by the next press, from one that the form proposes.
 * A scan that strayed there has been taken back by then.
 */
export function useOwnFigure(value: Figure) {
  const own = useRef<Figure>(undefined);
  const typedOver = useRef<{ value: Figure }>(null);
  return {
    isOwn: () => value === own.current,
    noteTyping: () => void (typedOver.current ??= { value }),
    noteLeaving() {
      if (typedOver.current && typedOver.current.value !== value) own.current = value;
      typedOver.current = null;
    },
  };
}
