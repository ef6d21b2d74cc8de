import { useFullScreenElement } from '../../utils/dom/useFullScreenElement';

/** The note editor while it fills the whole screen: panels have to be drawn inside it then. */
export function useFullScreenEditor(): Element | null {
  const element = useFullScreenElement();
  return element?.getAttribute('data-zezar-note-editor') === 'true' ? element : null;
}
