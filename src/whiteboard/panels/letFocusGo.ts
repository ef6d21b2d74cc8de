import { findPart } from './componentParts';

/**
 * When the writing of a text ends, the component takes the focus, also from the field elsewhere to which it is just going: the
 * next letters would choose drawing tools. Answers how to end it.
 */
export function letFocusGo(container: HTMLElement): () => void {
  const hear = ({ target, relatedTarget }: FocusEvent) => {
    const component = findPart(container, 'root');
    if (!component || !(relatedTarget instanceof Node) || container.contains(relatedTarget)) return;
    if (target === component) return; // Nothing was being written, and what was pressed may give the keys back at once.
    component.focus = () => {};
    // Once the component has heard of it, too. After a click, a microtask would come before that.
    setTimeout(() => Reflect.deleteProperty(component, 'focus'));
    if (target instanceof HTMLTextAreaElement && !target.onblur) endLater(target, relatedTarget);
  };
  container.addEventListener('blur', hear, true);
  return () => container.removeEventListener('blur', hear, true);
}

/**
 * The component listens for the end of a text only some time after it has opened it, and takes the focus in the same moment. Who
 * was quicker has left by then, so the text ends instead.
 */
function endLater(text: HTMLTextAreaElement, next: Node): void {
  text.focus = (options) => {
    Reflect.deleteProperty(text, 'focus');
    if (text.onblur) text.dispatchEvent(new FocusEvent('blur', { relatedTarget: next }));
    else text.focus(options); // The user comes back.
  };
}
