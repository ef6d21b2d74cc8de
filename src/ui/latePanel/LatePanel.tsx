import {
  type ReactNode,
  type RefObject,
  Suspense,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { catchWords, keepForNext } from './EarlyWords';
import { typeHomeless, typeInPanel } from './typeInPanel';

interface LatePanelProps {
  readonly isOpen: boolean;
  readonly onClose: () => void;
  /** A panel whose code is loaded late, and which shows nothing while it is closed. */
  readonly children: ReactNode;
}

/** The page may never be idle, as under a film. */
const LONGEST_WAIT_MS = 2000;

/**
 * Around a panel that is opened by a key and typed in at once. It is loaded as soon as the page is idle, and what is typed
 * before it stands waits for it: otherwise the first letters would replace what is selected in the note.
 */
export function LatePanel({ isOpen, onClose, children }: LatePanelProps) {
  const [isWanted, setIsWanted] = useState(false);
  if (isOpen && !isWanted) setIsWanted(true);
  useEffect(() => {
    const idle = requestIdleCallback(() => setIsWanted(true), { timeout: LONGEST_WAIT_MS });
    return () => cancelIdleCallback(idle);
  }, []);
  // Deferred, it shows the moment it has loaded: behind a fallback React would hold it back for a while.
  const isDrawn = useDeferredValue(isWanted);

  const stands = useRef(false);
  /** What was typed for it when it was called off too early. */
  const waiting = useRef('');
  const dismiss = useEffectEvent(() => isOpen && onClose());
  useEffect(() => {
    if (!isOpen) return;
    keepForNext(waiting.current);
    waiting.current = '';
    if (stands.current) {
      void typeHomeless();
      return;
    }
    let end = () => {};
    void catchWords(async (words) => {
      end = () => words.leave();
      if (await typeInPanel(words)) return;
      // Without a field it takes no words, but the focus.
      if (stands.current && document.activeElement?.closest('[role="dialog"]')) return;
      waiting.current = await words.takeKeys();
      dismiss();
    });
    return () => end();
  }, [isOpen]);
  return (
    <Suspense>
      {isDrawn && children}
      {isDrawn && <Sign stands={stands} />}
    </Suspense>
  );
}

/** Drawn only together with its loaded neighbour. */
function Sign({ stands }: { readonly stands: RefObject<boolean> }) {
  useLayoutEffect(() => {
    stands.current = true;
    return () => {
      stands.current = false;
    };
  }, [stands]);
  return null;
}
