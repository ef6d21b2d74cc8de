import { findLeftText, isInSight, isText } from './leftText';
import { giveKeyboard } from './rememberFocus';
import { returnFocus } from './returnFocus';

/** They take no words, and a press is all that they need. */
const CONTROLS = `a, button, summary, input, audio, video,
  [role="button"], [role="tab"], [role="switch"], [role="separator"], [role="slider"], [role="combobox"]`;
/** The Tab key reaches only one of them. */
const ROWS = '[role="listitem"], [role="option"], [role="gridcell"], [role^="menuitem"]';
/** A hidden field in it takes the focus, with every move and also a moment after the press. */
const SLIDER = '.MuiSlider-root';
/** What loses the focus during its press can't be dragged. */
const DRAGGED = `[draggable="true"], ${SLIDER}`;
const SHOWN = '[data-view-only]';
const OPEN = '[role="dialog"], [role="menu"], [data-radix-popper-content-wrapper]';
/** When a press has moved the keyboard. A label hands its click on, and only then moves it. */
const MOMENTS = ['focusin', 'mouseup', 'contextmenu'] as const;
/** Until the next picture the browser leaves the focus on a control that was switched off. */
const SWITCHED_OFF_MS = 50;
/**
 * Keys that begin a word. An input method has the first letter in hand, and doesn't tell it. The others that write are more likely
 * meant for the selected words, and would change the text at its caret, perhaps out of sight.
 */
const WRITING = /^(?:\S|Process)$/u;

/** Places that hear keys only while they have the keyboard themselves. */
const homes = new Map<Element, () => void>();

/**
 * The rule of every window: what takes no words itself leaves the keyboard where it was, and what closes gives it back. A field
 * hears all the same that it is left, as some are saved only then. Who uses the keyboard alone stays on each control.
 */
export function keepKeyboard(): void {
  let holder: Element | null = null;
  let holdersHome: Element | undefined;
  let pressed: Element | null = null;
  let isHeld = false;
  /** Leads back to the text of who has selected words beside it. */
  let writeOn: (() => void) | undefined;

  const press = ({ target }: PointerEvent) => {
    const present = document.activeElement;
    writeOn = undefined;
    pressed = target instanceof Element ? target : null;
    isHeld = true;
    holder = present && usesKeys(present) ? present : findLeftText(present);
    // Its arrow keys are worth more than those of a list, but no words.
    if (pressed?.closest(SLIDER) && !isText(present)) holder = null;
    holdersHome = holder ? findHome(holder) : undefined;
  };
  const settle = ({ type, target }: Event) => {
    if (type === 'click' && target instanceof Element) pressed = target;
    if (type !== 'focusin') isHeld = false;
    const present = document.activeElement;
    // A panel that closes with the press has given it back.
    if (holder && type === 'focusin' && isText(present)) holder = present;
    // What the press has opened may have the keyboard by now.
    if (!holder || !pressed || !present || !isPartOf(present, pressed) || usesKeys(present)) return;
    if (findHome(pressed)) return;
    // The press of a layer, which takes the focus too, may begin to select words there.
    if (isHeld && (pressed.closest(DRAGGED) || !present.matches(CONTROLS))) return;
    const [former, home] = [holder, holdersHome];
    const giveBack = () => {
      // It may have closed with the press, such as a choice of colours.
      if (!giveKeyboard(former) && home) homes.get(home)?.();
    };
    if (!isReading(pressed, holder)) giveBack();
    else
      writeOn = () => {
        const isThere = !former.isConnected || isInSight(former);
        if (isThere && document.activeElement === present) giveBack();
      };
  };
  const act = (event: Event) => {
    settle(event);
    // From now on, what acts may take the keyboard itself.
    if (!pressed?.closest(`label, ${SLIDER}`)) forget();
  };
  const forget = () => {
    holder = null;
  };
  const type = (event: KeyboardEvent) => {
    forget();
    if (!isWriting(event) || !writeOn) return;
    writeOn();
    writeOn = undefined;
    handOn(event);
  };
  const endDrag = () => {
    const [former, dragged] = [holder, pressed];
    if (!former || !dragged || findHome(dragged)) return;
    // The drop may have opened something, or gone into a text.
    setTimeout(() => {
      const { activeElement: present, body } = document;
      if (present === body || (present?.contains(dragged) && !isText(present))) giveKeyboard(former);
    });
  };
  const leadHome = ({ detail, target }: MouseEvent) => {
    const home = detail > 0 && target instanceof Element && findHome(target);
    if (home && isIdleControl(document.activeElement, home, target)) homes.get(home)?.();
  };
  window.addEventListener('pointerdown', press, true);
  window.addEventListener('keydown', type, true);
  for (const moment of MOMENTS) window.addEventListener(moment, settle, true);
  // What is dropped elsewhere can be drawn anew there, and its end isn't heard.
  for (const end of ['drop', 'dragend']) window.addEventListener(end, endDrag, true);
  window.addEventListener('click', act, true);
  // Once it has opened what it opens, and before the next key. Some of it ends a text only later.
  window.addEventListener('click', leadHome);
  window.addEventListener('click', (event) => setTimeout(leadHome, 0, event), true);
  returnFocus();
}

/**
 * For a place such as a whiteboard, which hears keys only while it has the focus: its tools and panels hand that on after a press,
 * and when they go. Answers how to end it.
 */
export function leadKeysTo(home: Element, focus: () => void): () => void {
  const ending = new AbortController();
  let isHere = false;
  const follow = ({ target }: Event) => {
    isHere = target instanceof Node && home.contains(target);
  };
  const takeBack = () => {
    if (isHere && document.activeElement === document.body) focus();
  };
  const observer = new MutationObserver(() => {
    takeBack();
    setTimeout(takeBack, SWITCHED_OFF_MS);
  });
  for (const event of ['pointerdown', 'focusin'])
    document.addEventListener(event, follow, { capture: true, signal: ending.signal });
  observer.observe(home, { childList: true, subtree: true, attributeFilter: ['disabled'] });
  homes.set(home, focus);
  return () => {
    homes.delete(home);
    ending.abort();
    observer.disconnect();
  };
}

/** Words, or keys that have a meaning of their own there, as in a list. */
function usesKeys(element: Element): boolean {
  // A board that is only shown can be reached, and moved by the pointer alone.
  const isReached = element instanceof HTMLElement && element.tabIndex >= 0 && !element.closest(SHOWN);
  return element.matches(ROWS) || (isReached && !element.matches(CONTROLS)) || isText(element);
}

/** The user has selected words that can only be read, perhaps to copy them. A double click on a blank selects a mere line break. */
function isReading(pressed: Element, holder: Element): boolean {
  const selection = getSelection();
  const start = selection?.anchorNode ?? null;
  return pressed.contains(start) && !holder.contains(start) && /\S/.test(String(selection));
}

/** Other keys can be for words that were selected to be copied. */
function isWriting({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean {
  return ctrlKey || metaKey ? /^[vyz]$/i.test(key) : !altKey && WRITING.test(key);
}

/** A key that is pressed already is written where the keyboard is now, but what a text does with it itself begins by hearing it. */
function handOn(event: KeyboardEvent): void {
  const { activeElement: text } = document;
  if (!text || text === event.target) return;
  event.stopImmediatePropagation();
  if (!text.dispatchEvent(new KeyboardEvent(event.type, event))) event.preventDefault();
}

const isPartOf = (control: Element, pressed: Element) =>
  (control.closest(SLIDER) ?? control).contains(pressed);

const findHome = (element: Element) => [...homes.keys()].find((home) => home.contains(element));

/** What the press has opened keeps the keyboard, but not the layer in which something was only chosen. */
function isIdleControl(element: Element | null, home: Element, pressed: Element): boolean {
  const layer = element?.closest(OPEN);
  const isOpened = layer && home.contains(layer) && !layer.contains(pressed);
  return element !== null && home.contains(element) && !usesKeys(element) && !isOpened;
}
