import { type RefObject, useEffect, useEffectEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import type { PanelName } from '../../../common/types/widgets/desktopCard';
import { findDialog, findLayer } from '../../utils/dom/findFocusTrap';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { isText } from '../../utils/dom/leftText';
import { rememberFocus } from '../../utils/dom/rememberFocus';
import { isTypingAhead } from '../latePanel/EarlyWords';

export interface PanelKeyboard {
  /** By which a key calls the panel. */
  readonly name: PanelName;
  /** The field in which the user types. */
  readonly field: RefObject<HTMLElement | null>;
  /** For a panel that leads somewhere: gives the keyboard to that place. Who was writing before goes on there instead. */
  readonly goOn?: () => void;
}

/** By then a menu that has opened the panel has handed the focus back to its button. */
const FOCUS_DELAY_MS = 120;

const callers = new Map<PanelName, () => boolean>();

/** Gives an open panel the keyboard. Answers false when it has it already, or isn't open. */
export function callPanel(name: PanelName): boolean {
  return callers.get(name)?.() ?? false;
}

/**
 * An open panel has the keyboard, and gives it back when it closes or is left by Escape. A dialog beneath it would not let it
 * go, so the panel stands inside that, which is answered.
 */
export function usePanelKeyboard(isOpen: boolean, keyboard: PanelKeyboard | undefined): Element | null {
  const { name, field } = keyboard ?? {};
  const [state, setState] = useState({ isOpen: false, calls: 0, dialog: findNone() });
  if (state.isOpen !== isOpen) setState({ ...state, isOpen, ...(isOpen && { dialog: findDialog() }) });
  const { calls, dialog } = state;
  const goOn = useEffectEvent(() => {
    // A dialog would not let the keyboard go to what lies beneath it.
    if (!dialog && !isText(document.activeElement)) keyboard?.goOn?.();
  });

  useEffect(() => {
    if (!isOpen || !name || !field) return;
    const callAgain = () => setState((now) => ({ ...now, calls: now.calls + 1, dialog: findDialog() }));
    // In a new place the panel is drawn a moment later.
    if (!field.current) return callAgain();
    const panel = field.current.closest<HTMLElement>('[role="dialog"]');
    const hasKeyboard = () => panel?.contains(document.activeElement) === true;
    let giveFocusBack = rememberFocus();
    const entered = ({ relatedTarget }: FocusEvent) => {
      if (!panel || !(relatedTarget instanceof Element) || panel.contains(relatedTarget)) return;
      // Since it opened, the user may have written elsewhere, but not in the panel's own menus.
      const isElsewhere = isText(relatedTarget) && findLayer(relatedTarget) === findLayer(panel);
      if (isElsewhere) giveFocusBack = rememberFocus(relatedTarget);
    };
    const takeFocus = () => {
      // By then the user may be typing for what the next key opens.
      if (!hasKeyboard() && !isTypingAhead() && findDialog() === dialog) field.current?.focus();
    };
    // At once, or the first keys would go into the note.
    if (!hasKeyboard()) field.current?.focus();
    const timer = setTimeout(takeFocus, FOCUS_DELAY_MS);
    // Whoever clicks before that has gone on.
    const letGo = () => clearTimeout(timer);
    const pressed = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || isImeComposing(event)) return;
      letGo();
      giveFocusBack();
      goOn();
    };
    addEventListener('pointerdown', letGo, true);
    panel?.addEventListener('focusin', entered);
    panel?.addEventListener('keydown', pressed);
    callers.set(name, () => {
      if (hasKeyboard()) return false;
      flushSync(callAgain);
      return true;
    });
    return () => {
      letGo();
      removeEventListener('pointerdown', letGo, true);
      panel?.removeEventListener('focusin', entered);
      panel?.removeEventListener('keydown', pressed);
      callers.delete(name);
      // It lies on nothing after the press of a button that has gone, such as a card's.
      const isFree = () => document.activeElement?.matches('body, .MuiDialog-container') === true;
      if (!isFree() && !hasKeyboard()) return;
      giveFocusBack();
      goOn();
      // A press beside the panel, which has closed it, only now takes the focus away.
      setTimeout(() => isFree() && giveFocusBack());
    };
  }, [isOpen, calls, name, field]);

  useEffect(() => {
    if (!dialog) return;
    const leave = () => dialog.isConnected || setState((now) => ({ ...now, dialog: null }));
    const observer = new MutationObserver(leave);
    const place = dialog.parentElement?.parentElement;
    if (place) observer.observe(place, { childList: true });
    return () => observer.disconnect();
  }, [dialog]);
  return dialog;
}

const findNone = (): Element | null => null;
