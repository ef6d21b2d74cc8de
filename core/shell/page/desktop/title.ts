import type { DesktopSignal } from './signal';

/** Tells the desktop what the page is called, for the task bar and the window switcher. */
export function watchTitle(signal: DesktopSignal): void {
  let last = '';
  const tell = () => {
    const { title } = document;
    if (title && title !== last) signal({ type: 'title', title });
    last = title;
  };
  new MutationObserver(tell).observe(document.head, { childList: true, subtree: true, characterData: true });
}
