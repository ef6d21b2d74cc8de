/*
 * Mounts the preview inside an ErrorProvider and hands back its container, a strict finder and a
 * way to change the text with the same props. Toasts are read from the whole document instead of
 * the container.
 */
import { vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { MarkdownPreview, type MarkdownPreviewProps } from './MarkdownPreview';

/** For tests: draws a text and finds elements in it by selectors. */
export function renderPreview(content: string, props: Omit<MarkdownPreviewProps, 'content'> = {}) {
  // The stub outlasts this call, so a test file has to undo it with vi.unstubAllGlobals.
  vi.stubGlobal('ResizeObserver', NothingResizes);
  const draw = (text: string) => (
    <ErrorProvider>
      <MarkdownPreview content={text} {...props} />
    </ErrorProvider>
  );
  const { container, rerender } = renderInPage(draw(content));
  const find = <Kind extends HTMLElement = HTMLElement>(selector: string): Kind => {
    const element = container.querySelector<Kind>(selector);
    // Failing here shows the drawn HTML in the message, and callers needn't check for null.
    if (!element) throw new Error(`${selector} is not in ${container.innerHTML}`);
    return element;
  };
  return { container, find, change: (text: string) => rerender(draw(text)) };
}

class NothingResizes {
  observe(): void {}
  disconnect(): void {}
}

export function shownToasts(): readonly (string | null)[] {
  return [...document.querySelectorAll('[role="alert"]')].map((toast) => toast.textContent);
}
