/*
 * Checks that a key chosen by the user formats text under the toolbar, even while the toolbar is
 * hidden.
 */
import { fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import { NoteEditorToolbar } from './NoteEditorToolbar';

it.each([false, true])(
  'formats by the key that the user chose, in the text alone (toolbar hidden: %s)',
  async (hidden) => {
    const id = 'format.strike';
    // The default key is empty, so only the user's own choice can set off the format.
    await shortcutManager.initialize({ [id]: { id, type: 'local', defaultKey: '', currentKey: 'Ctrl+E' } });
    const onInsert = vi.fn();
    renderInPage(
      <div>
        <NoteEditorToolbar hidden={hidden} onInsert={onInsert} onClearFormat={() => {}} />
        <input aria-label="other" />
        <textarea aria-label="text" />
      </div>,
    );
    for (const field of ['other', 'text'])
      fireEvent.keyDown(screen.getByLabelText(field), { key: 'e', ctrlKey: true });
    // Exactly one call for two key presses: the one in the other field must do nothing.
    expect(onInsert.mock.calls).toEqual([['~~', '~~', '删除线文本']]);
  },
);
