import type { ReactNode } from 'react';

const NUMBER = /((?:[A-Z\d]+\/)+\d\d-\d\d\/\d+)/;

/** The number of a bill, such as MF/C1/26-27/0012, would break at its hyphen. */
export function withWholeNumbers(text: ReactNode): ReactNode {
  if (typeof text !== 'string') return text;
  return text.split(NUMBER).map((part, index) =>
    index % 2 === 0 ? (
      part
    ) : (
      <span key={index} style={{ whiteSpace: 'nowrap' }}>
        {part}
      </span>
    ),
  );
}
