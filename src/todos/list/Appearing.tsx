import { keyframes, styled } from '@mui/material/styles';
import { type ReactNode, useState } from 'react';

interface AppearingProps {
  /** It has come while the list was in sight. */
  readonly isNew: boolean;
  readonly children: ReactNode;
}

/** A new row fades in. One that is scrolled into sight, or was there with the list, is simply there. */
export function Appearing({ isNew, children }: AppearingProps) {
  const [wasNew] = useState(isNew);
  return wasNew ? <FadingIn>{children}</FadingIn> : children;
}

const fadeIn = keyframes({ from: { opacity: 0 } });

const FadingIn = styled('div')({
  '@media (prefers-reduced-motion: no-preference)': { animation: `${fadeIn} 200ms ease` },
});
