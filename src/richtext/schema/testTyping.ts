import type { Editor } from '@tiptap/core';

/** For tests: what the keys do to the text, one by one. "\n" is Enter. */
export function typeInto({ view }: Editor, text: string): void {
  for (const key of text) {
    const enter = new KeyboardEvent('keydown', { key: 'Enter' });
    // Inside code, Enter is a letter like any other.
    if (key === '\n' && view.someProp('handleKeyDown', (handle) => handle(view, enter))) continue;
    const { from, to } = view.state.selection;
    const insert = () => view.state.tr.insertText(key);
    if (!view.someProp('handleTextInput', (handle) => handle(view, from, to, key, insert)))
      view.dispatch(insert());
  }
}
