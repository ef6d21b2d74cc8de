import { Suspense, useDeferredValue, useState } from 'react';
import { lazily } from '../../utils/lazily';
import type { AiCommandCenterProps } from './AiCommandCenter';

const AiCommandCenter = lazily(() => import('./AiCommandCenter'), 'AiCommandCenter');

/** Loads the panel when it is first opened. From then on it stays, with its place and what was typed. */
export function LazyAiCommandCenter(props: AiCommandCenterProps) {
  const [isWanted, setIsWanted] = useState(false);
  if (props.open && !isWanted) setIsWanted(true);
  // Deferred, it shows the moment it has loaded: behind a fallback React would hold it back for a while.
  const isDrawn = useDeferredValue(isWanted);
  return <Suspense>{isDrawn && <AiCommandCenter {...props} />}</Suspense>;
}
