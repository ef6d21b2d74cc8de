/** Opens the link dialog of a rich-text editor. Each editor has its own, which knows it by the event's detail. */
export function requestLinkEdit(editor: object): void {
  window.dispatchEvent(new CustomEvent('zezar-edit-link', { detail: { editor } }));
}
