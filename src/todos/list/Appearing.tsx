import { keyframes, styled } from '@mui/material/styles';
import { type ReactNode, useState } from 'react';

interface AppearingProps {
  readonly isScrolling: boolean;
  readonly children: ReactNode;
}

/** A new row fades in; one that is scrolled into sight is simply there. */
export function Appearing({ isScrolling, children }: AppearingProps) {
  const [isNew] = useState(!isScrolling);
  return isNew ? <FadingIn>{children}</FadingIn> : children;
}

const fadeIn = keyframes({ from: { opacity: 0 } });

const FadingIn = styled('div')({
  '@media (prefers-reduced-motion: no-preference)': { animation: `${fadeIn} 200ms ease` },
});
