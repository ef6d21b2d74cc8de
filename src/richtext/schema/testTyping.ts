import type { Editor } from '@tiptap/core';

/** For tests: what the keys do to the text, one by one. "\n" is Enter. */
export function typeInto({ view }: Editor, text: string): void {
  for (const key of text) {
    if (key === '\n') {
      const enter = new KeyboardEvent('keydown', { key: 'Enter' });
      view.someProp('handleKeyDown', (handle) => handle(view, enter));
      continue;
    }
    const { from, to } = view.state.selection;
    const insert = () => view.state.tr.insertText(key);
    if (!view.someProp('handleTextInput', (handle) => handle(view, from, to, key, insert)))
      view.dispatch(insert());
  }
}
