import { PAGE_KEY_EVENT, type PageAction } from '../../../common/pageKeys';

/** Does what the system-wide keys ask for in the moment when they are pressed in this page. Answers how to end it. */
export function hearPageKeys(actions: Readonly<Record<PageAction, () => unknown>>): () => void {
  const hear = (event: Event) => {
    event.preventDefault(); // or the core acts, too
    void actions[(event as CustomEvent<PageAction>).detail]();
  };
  addEventListener(PAGE_KEY_EVENT, hear);
  return () => removeEventListener(PAGE_KEY_EVENT, hear);
}
