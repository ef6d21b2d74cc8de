const EVENT = 'zezar-edit-link';

/** Opens the link dialog of a rich-text editor. Each editor has its own, which knows it by the event's detail. */
export function requestLinkEdit(editor: object): void {
  window.dispatchEvent(new CustomEvent(EVENT, { detail: { editor } }));
}

/** Answers how to stop listening. */
export function onLinkEditRequest(editor: object, open: () => void): () => void {
  const hear = (event: Event) => {
    if (event instanceof CustomEvent && event.detail?.editor === editor) open();
  };
  window.addEventListener(EVENT, hear);
  return () => window.removeEventListener(EVENT, hear);
}
