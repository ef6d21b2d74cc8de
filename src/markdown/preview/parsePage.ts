import { storedFileKind } from './storedFiles/storedFileKind';

/** Makes elements of clean HTML. Images that the browser can't load by themselves keep their address for later. */
export function parsePage(html: string): DocumentFragment {
  // Nothing in the content of a template loads.
  const template = document.createElement('template');
  template.innerHTML = html;
  for (const image of template.content.querySelectorAll('img')) {
    const address = image.getAttribute('src');
    if (!address || !storedFileKind(address)) continue;
    image.dataset.originalSrc = address;
    image.removeAttribute('src');
  }
  for (const checkbox of template.content.querySelectorAll<HTMLInputElement>('.task-list-checkbox > input')) {
    // Ticking it would change nothing but its look. The style keeps the pointer away, and this the keyboard.
    const isLinked = checkbox.closest('.task-list-item')?.hasAttribute('data-todo-ref');
    if (!isLinked) checkbox.tabIndex = -1;
  }
  return template.content;
}
