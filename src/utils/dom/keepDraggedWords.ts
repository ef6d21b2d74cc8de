const FIELD = 'input, textarea, [contenteditable="true"]';

/**
 * The browser takes words that are dragged into another field of the page out of their own. There they are to stay. In the new
 * one it selects them, and what is typed next would replace them.
 */
export function keepDraggedWords(): void {
  let target: Element | null = null;
  let isCopy = false;
  window.addEventListener(
    'drop',
    (event) => {
      target = findField(event.target);
      isCopy = false;
    },
    true,
  );
  window.addEventListener(
    'beforeinput',
    (event) => {
      if (event.inputType !== 'deleteByDrag' || findField(event.target) === target) return;
      event.preventDefault();
      isCopy = true;
    },
    true,
  );
  window.addEventListener('dragend', () => {
    if (!isCopy || !(target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement)) return;
    const end = target.selectionEnd;
    // Some inputs have no selection to speak of.
    if (end !== null) target.selectionStart = end;
  });
}

function findField(target: EventTarget | null): Element | null {
  return target instanceof Element ? target.closest(FIELD) : null;
}
