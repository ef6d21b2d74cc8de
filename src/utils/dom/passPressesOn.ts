/**
 * Behind its picture nothing in an element can be hit. A press there takes the picture away, and counts where nothing is
 * changing. Ends with the answered function.
 */
export function passPressesOn(changing: Element, pictured: Element, takeAway: () => void): () => void {
  const passOn = (press: PointerEvent) => {
    if (!(press.target as Node).contains(pictured) || isWithin(changing, press)) return;
    takeAway();
    const button = findButton(press);
    if (button && press.button === 0) clickOnRelease(button);
  };
  window.addEventListener('pointerdown', passOn);
  return () => window.removeEventListener('pointerdown', passOn);
}

function isWithin(element: Element, { clientX, clientY }: PointerEvent): boolean {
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
