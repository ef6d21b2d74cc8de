import { keepHover } from './keepHover';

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
      const passOn = (press: PointerEvent) => {
        if (!(press.target as Node).contains(pictured) || isWithin(changing, press)) return;
        this.release();
        const button = findButton(press);
        if (button && press.button === 0) clickOnRelease(button);
      };
      const endHover = keepHover();
      const released = new Promise<void>((letGo) => {
        this.end = () => {
          transition.skipTransition();
          letGo();
          window.removeEventListener('pointerdown', passOn);
          changing.style.pointerEvents = '';
          endHover();
        };
      });
      // Behind its picture nothing can be hit, but a press counts where nothing has changed.
      window.addEventListener('pointerdown', passOn);
      // A click on what the picture shows would meet what has come in its place.
      changing.style.pointerEvents = 'none';
    });
  }
}

function isHoldable(element: HTMLElement): element is Holdable {
  return 'startViewTransition' in element;
}

function isWithin(element: HTMLElement, { clientX, clientY }: PointerEvent): boolean {
  const { left, top, right, bottom } = element.getBoundingClientRect();
  return clientX >= left && clientX < right && clientY >= top && clientY < bottom;
}

/** The browser makes no click on the button of a press that has met the picture. */
function clickOnRelease(button: HTMLElement): void {
  const click = () => button.click();
  const follow = (release: PointerEvent) => {
    if (findButton(release) === button) window.addEventListener('click', click, { once: true });
  };
  window.addEventListener('pointerup', follow, { once: true });
}

function findButton({ clientX, clientY }: PointerEvent): HTMLElement | null | undefined {
  return document.elementFromPoint(clientX, clientY)?.closest('button');
}

/** The one of this window. */
export const heldPicture = new HeldPicture();
