import { useLayoutEffect, useRef, type CSSProperties } from 'react';

const STEP_PX = 0.5;
const ONE_LINE: CSSProperties = {
  display: 'block',
  width: '100%',
  textAlign: 'center',
  whiteSpace: 'nowrap',
  overflow: 'hidden',
  textOverflow: 'ellipsis',
};

interface Props {
  text: string;
  largest: number;
  smallest?: number;
  weight: number;
}

/** One line whose type shrinks until it fits, since a Tamil or Malayalam label can be twice as long as the English. */
export function FitText({ text, largest, smallest = 9, weight }: Props) {
  const ref = useRef<HTMLSpanElement>(null);

  useLayoutEffect(() => {
    const line = ref.current;
    if (!line) return;
    const fit = () => {
      for (let size = largest; size >= smallest; size -= STEP_PX) {
        line.style.fontSize = `${size}px`;
        if (line.scrollWidth - line.clientWidth <= STEP_PX) break;
      }
    };
    fit();
    document.fonts.ready.then(fit, () => undefined);
    const observer = new ResizeObserver(fit);
    observer.observe(line);
    return () => observer.disconnect();
  }, [text, largest, smallest, weight]);

  // The height is fixed, so that fitting never resizes what is being observed.
  return (
    <span ref={ref} title={text} style={{ ...ONE_LINE, fontWeight: weight, lineHeight: `${largest * 1.5}px` }}>
      {text}
    </span>
  );
}
