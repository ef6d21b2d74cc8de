import { type RefObject, useEffect, useState } from 'react';

/** Where the panels of a note's own window lie. One that changes its place is drawn anew, and loses the keyboard. */
export function usePanelPlace(editor: RefObject<HTMLElement | null>): HTMLElement | null {
  const [place, setPlace] = useState<HTMLElement | null>(null);
  useEffect(() => setPlace(editor.current), [editor]);
  return place;
}
