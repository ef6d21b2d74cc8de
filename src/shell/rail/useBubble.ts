import { useEffect, useRef, useState } from 'react';

type BubbleKind = 'greeting' | 'devMode';

interface Bubble {
  readonly kind: BubbleKind;
  /** Stays while the bubble fades out. */
  readonly text: string;
  readonly isOpen: boolean;
}

const SHOWN_FOR = 3000;

/** One bubble at a time. Clicking on doesn't keep it open: it goes three seconds after it came. */
export function useBubble() {
  const [bubble, setBubble] = useState<Bubble>({ kind: 'greeting', text: '', isOpen: false });
  const timers = useRef(new Set<ReturnType<typeof setTimeout>>());
  useEffect(() => {
    const running = timers.current;
    return () => {
      for (const timer of running) clearTimeout(timer);
    };
  }, []);

  const show = (kind: BubbleKind, text: string) => {
    setBubble({ kind, text, isOpen: true });
    const timer = setTimeout(() => {
      timers.current.delete(timer);
      setBubble((now) => (now.kind === kind ? { ...now, isOpen: false } : now));
    }, SHOWN_FOR);
    timers.current.add(timer);
  };
  return { bubble, show };
}
