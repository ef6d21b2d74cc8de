import { findScrollElement } from './findScrollElement';

/** At the first visit the code that draws the text may come late. */
const LONGEST_SEARCH_MS = 2500;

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
  let frame = 0;
  const start = performance.now();
  // What the browser reports while the text is still being drawn would overwrite the place.
  let isRestoring = lastPlace > 0;

  // Before the first picture of the text, so that its beginning is never seen.
  const restore = () => {
    if (!isRestoring) return;
    isRestoring = !scrollTo(editor, lastPlace) && performance.now() - start < LONGEST_SEARCH_MS;
    if (isRestoring) frame = requestAnimationFrame(restore);
  };
  const tell = () => {
    const element = findScrollElement(editor);
    if (element) remember(element.scrollTop / scrollRange(element));
  };
  const onScroll = () => {
    if (isRestoring) return;
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(tell);
  };

  if (isRestoring) frame = requestAnimationFrame(restore);
  // The text area may still stand where the note before was left.
  else scrollTo(editor, 0);

  // Scrolling doesn't bubble. Listening from outside serves every view that the user switches to.
  const area = editor.parentElement ?? editor;
  area.addEventListener('scroll', onScroll, true);
  return {
    stopRestoring: () => {
      isRestoring = false;
    },
    stop: () => {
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
