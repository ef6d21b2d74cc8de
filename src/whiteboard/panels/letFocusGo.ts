import { findPart } from './componentParts';

/**
 * When the writing of a text ends, the component takes the focus, also from the field elsewhere to which it is just going: the
 * next letters would choose drawing tools. Answers how to end it.
 */
export function letFocusGo(container: HTMLElement): () => void {
  const hear = ({ relatedTarget }: FocusEvent) => {
    const component = findPart(container, 'root');
    if (!component || !(relatedTarget instanceof Node) || container.contains(relatedTarget)) return;
    component.focus = () => {};
    // Once the component has heard of it, too. After a click, a microtask would come before that.
    setTimeout(() => Reflect.deleteProperty(component, 'focus'));
  };
  container.addEventListener('blur', hear, true);
  return () => container.removeEventListener('blur', hear, true);
}
