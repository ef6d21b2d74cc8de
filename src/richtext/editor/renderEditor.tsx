import type { Editor } from '@tiptap/core';
import { createRef, Fragment, type PropsWithChildren, type ReactNode } from 'react';
import { vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import WYSIWYGEditor, { type WYSIWYGEditorHandle, type WYSIWYGEditorProps } from '../WYSIWYGEditor';

class IdleObserver {
  observe() {}
  unobserve() {}
  disconnect() {}
}

// The document of the tests lays nothing out, and the editor asks where things are.
Object.assign(Range.prototype, { getClientRects: () => [], getBoundingClientRect: () => new DOMRect() });
Object.assign(document, { elementFromPoint: () => null });
Object.assign(window, {
  scrollBy: () => {},
  ResizeObserver: IdleObserver,
  IntersectionObserver: IdleObserver,
});

/** For tests: the whole editor with a text. `show` gives it other props, as its host would. */
export function renderEditor(
  content: string,
  props: WYSIWYGEditorProps = {},
  Around: (props: PropsWithChildren) => ReactNode = Fragment,
) {
  const ref = createRef<WYSIWYGEditorHandle>();
  const onChange = vi.fn<(markdown: string) => void>();
  const draw = (changes?: WYSIWYGEditorProps) => (
    <Around>
      <WYSIWYGEditor ref={ref} noteId={1} content={content} onChange={onChange} {...props} {...changes} />
    </Around>
  );
  const { rerender, unmount } = renderInPage(draw());
  const handle = ref.current;
  const editor: Editor | null | undefined = handle?.getEditor();
  if (!handle || !editor) throw new Error('There is no editor');
  return {
    editor,
    handle,
    onChange,
    unmount,
    show: (changes: WYSIWYGEditorProps) => rerender(draw(changes)),
  };
}
