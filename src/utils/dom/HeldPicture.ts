import { keepHover } from './keepHover';
import { passPressesOn } from './passPressesOn';

/** After that an unfinished picture tells the user more than the former one. */
const LONGEST_MS = 1000;

/** Only newer browsers can hold a single element. In others the change is seen while it goes on. */
type Holdable = HTMLElement & Pick<Document, 'startViewTransition'>;

/** The browser's own picture of an element, which stays on the screen while something in the element changes behind it. */
class HeldPicture {
  private taken?: Promise<void>;
  private end?: () => void;
  private timer?: ReturnType<typeof setTimeout>;

  /**
   * Fulfilled when the picture is taken, a frame later. One that is already held stays: it shows what the user saw last.
   * Answers nothing when there is nothing to wait for.
   */
  hold(changing: HTMLElement | null, pictured = changing): Promise<void> | undefined {
    clearTimeout(this.timer);
    this.timer = setTimeout(this.release, LONGEST_MS);
    if (!this.taken && changing && pictured && isHoldable(pictured))
      this.taken = this.take(changing, pictured);
    return this.taken;
  }

  /** Shows the element as it is now. */
  readonly release = (): void => {
    clearTimeout(this.timer);
    this.end?.();
    this.end = undefined;
    this.taken = undefined;
  };

  private take(changing: HTMLElement, pictured: Holdable): Promise<void> {
    return new Promise((resolve) => {
      const transition = pictured.startViewTransition(() => {
        resolve();
        return released;
      });
      transition.ready.catch(() => undefined); // It tells that nothing was animated.
      const endings = [keepHover(), passPressesOn(changing, pictured, this.release)];
      const released = new Promise<void>((letGo) => {
        this.end = () => {
          transition.skipTransition();
          letGo();
          changing.style.pointerEvents = '';
          for (const end of endings) end();
        };
      });
      // A click on what the picture shows would meet what has come in its place.
      changing.style.pointerEvents = 'none';
    });
  }
}

function isHoldable(element: HTMLElement): element is Holdable {
  return 'startViewTransition' in element;
}

/** The one of this window. */
export const heldPicture = new HeldPicture();
