import { PAGE_KEY_EVENT, type PageAction } from '../../../common/pageKeys';

/**
 * Hears the system-wide keys in the moment when they are pressed in this page. `act` answers whether it has done everything;
 * otherwise the core acts, too. Answers how to end it.
 */
export function hearPageKeys(act: (action: PageAction) => boolean): () => void {
  const hear = (event: Event) => {
    if (act((event as CustomEvent<PageAction>).detail)) event.preventDefault();
  };
  addEventListener(PAGE_KEY_EVENT, hear);
  return () => removeEventListener(PAGE_KEY_EVENT, hear);
}
