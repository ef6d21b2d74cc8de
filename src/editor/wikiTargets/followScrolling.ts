import { findScrollElement } from './findScrollElement';

const FIRST_TRY_MS = 60;
const NEXT_TRY_MS = 80;
const MAX_TRIES = 31;

export interface ScrollFollower {
  /** For when something else has decided what the user sees. */
  stopRestoring(): void;
  stop(): void;
}

/** Brings a note back to where it was left, as a part of its height, and tells from then on where it is. */
export function followScrolling(
  editor: Element,
  lastPlace: number,
  remember: (place: number) => void,
): ScrollFollower {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let frame = 0;
  // What the browser reports while the text is still being drawn would overwrite the place.
  let isRestoring = lastPlace > 0;

  const restore = (triesLeft: number) => {
    const isDone = scrollTo(editor, lastPlace);
    isRestoring = !isDone && triesLeft > 1;
    if (isRestoring) timer = setTimeout(restore, NEXT_TRY_MS, triesLeft - 1);
  };
  const tell = () => {
    const element = findScrollElement(editor);
    if (element && !isRestoring) remember(element.scrollTop / scrollRange(element));
  };
  const onScroll = () => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(tell);
  };

  if (isRestoring) timer = setTimeout(restore, FIRST_TRY_MS, MAX_TRIES);
  // The text area may still stand where the note before was left.
  else scrollTo(editor, 0);

  // Scrolling doesn't bubble. Listening from outside serves every view that the user switches to.
  const area = editor.parentElement ?? editor;
  area.addEventListener('scroll', onScroll, true);
  return {
    stopRestoring: () => {
      clearTimeout(timer);
      isRestoring = false;
    },
    stop: () => {
      clearTimeout(timer);
      cancelAnimationFrame(frame);
      area.removeEventListener('scroll', onScroll, true);
    },
  };
}

/** Answers whether there is anything to scroll yet. */
function scrollTo(editor: Element, place: number): boolean {
  const element = findScrollElement(editor);
  if (element) element.scrollTop = scrollRange(element) * place;
  return element !== undefined;
}

function scrollRange({ scrollHeight, clientHeight }: Element): number {
  return scrollHeight - clientHeight;
}
