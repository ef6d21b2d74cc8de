const PAUSE_MS = 50;
/** What lasts longer is no click, or its end wasn't heard. */
const LONGEST_MS = 2000;
/**
 * A press in a text moves no rows, and the text must be up to date before the next key. What was dragged counts as pressed until
 * the pointer moves again.
 */
const PRESSED = 'body:active:not(:has(:is(:read-write, [draggable="true"]):active))';

/** For what sorts rows anew: a press must end on the row where it began. Answers how to cancel it. */
export function afterPress(run: () => unknown): () => void {
  const end = Date.now() + LONGEST_MS;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const look = () => {
    if (Date.now() < end && document.querySelector(PRESSED)) timer = setTimeout(look, PAUSE_MS);
    else run();
  };
  look();
  return () => clearTimeout(timer);
}

/** The same for what happens as the user comes back: the press that brings them comes right behind the window's focus. */
export function afterComingBack(run: () => unknown): () => void {
  let cancel = () => {};
  const timer = setTimeout(() => {
    cancel = afterPress(run);
  }, PAUSE_MS);
  return () => {
    clearTimeout(timer);
    cancel();
  };
}
