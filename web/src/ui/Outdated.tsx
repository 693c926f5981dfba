import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';

/** Has no box of its own: its content is laid out as if it were not there. (A `Stack` around it needs `useFlexGap`.) */
const Content = styled('div')({
  display: 'contents',
  '& > *': { flexShrink: 'inherit' },
  // Late enough that a quick answer dims nothing.
  '&[aria-busy="true"] > *': { opacity: 0.55, transition: 'opacity 0.15s 0.3s' },
});

interface Props {
  when: boolean | undefined;
  children: ReactNode;
}

/** Dims what answers an earlier question while the new one is on its way. It can be used as before. */
export function Outdated({ when = false, children }: Props) {
  return <Content aria-busy={when}>{children}</Content>;
}
