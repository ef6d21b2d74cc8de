/** After that an unfinished picture tells the user more than the former one. */
const LONGEST_MS = 1000;

/** Only newer browsers can hold a single element. In others the change is seen while it goes on. */
type Holdable = HTMLElement & Pick<Document, 'startViewTransition'>;

/** The browser's own picture of an element, which stays on the screen while all in the element changes behind it. */
export class HeldPicture {
  private end?: () => void;
  private timer?: ReturnType<typeof setTimeout>;

  /** Fulfilled when the picture is taken, a frame later. Answers nothing when there is nothing to wait for. */
  hold(element: HTMLElement | null): Promise<void> | undefined {
    clearTimeout(this.timer);
    this.timer = setTimeout(this.release, LONGEST_MS);
    if (this.end || !element || !isHoldable(element)) return undefined;
    return new Promise((resolve) => {
      const transition = element.startViewTransition(() => {
        resolve();
        return released;
      });
      const released = new Promise<void>((letGo) => {
        this.end = () => {
          transition.skipTransition();
          element.style.pointerEvents = '';
          letGo();
        };
      });
      transition.ready.catch(() => undefined); // It tells that nothing was animated.
      // A click on what the picture shows would meet what has come in its place.
      element.style.pointerEvents = 'none';
    });
  }

  /** Shows the element as it is now. */
  readonly release = (): void => {
    clearTimeout(this.timer);
    this.end?.();
    this.end = undefined;
  };
}

function isHoldable(element: HTMLElement): element is Holdable {
  return 'startViewTransition' in element;
}
