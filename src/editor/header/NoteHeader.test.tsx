/*
 * Checks how many actions fit into the header, then operates the rendered header as a user would.
 * Layout is replaced by one fixed width, and the editing store is real, so tags and title can be
 * followed into its state.
 */
import { act, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { toPageNote } from '../../store/main/notes/noteList';
import { renderInPage } from '../../theme/renderInPage';
import { NoteEditing } from '../note/NoteEditing';
import { NoteHeader } from './NoteHeader';
import { visibleActionCount } from './visibleActionCount';

afterEach(() => vi.restoreAllMocks());

// A slot takes 36. Of 600, 600 - 168 - 197 = 235 hold six slots: five actions and the menu's
// button. The third and fourth rows lie on the edge, where one pixel less costs an action. The
// count never falls below zero.
it.each([
  [600, 168, 7, 5],
  [600, 168, 5, 5],
  [197 + 80 + 4 * 36, 80, 3, 3],
  [197 + 80 + 4 * 36 - 1, 80, 3, 2],
  [100, 80, 3, 0],
])(
  'a header of %i px, %i of them for tags, shows of %i actions %i',
  (width, tagsWidth, actionCount, shown) => {
    expect(visibleActionCount({ width, tagsWidth, actionCount })).toBe(shown);
  },
);

function open(width: number, tags = '') {
  // The test page has no layout, so every element reports this width, the row as well as the tags.
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(width);
  const editing = new NoteEditing(
    {
      findNote: () => undefined,
      updateNote: async () => ({ success: true }),
      togglePinNote: async () => ({ success: true }),
    },
    () => {},
  );
  const note = toPageNote(noteRecord({ id: 1, tags }));
  editing.show(note);
  const host = { onOpenWindow: vi.fn(), onTogglePin: vi.fn(), onFullScreen: vi.fn(), onCollapse: vi.fn() };
  renderInPage(
    <NoteHeader
      onTypeChange={vi.fn()}
      editing={editing}
      note={note}
      assistant={{ isOpen: false, setOpen: vi.fn() }}
      isPinned
      isFullScreen={false}
      {...host}
    />,
  );
  return { ...host, editing, user: userEvent.setup() };
}

it('keeps actions within reach that it has no room for', async () => {
  const { user, onFullScreen, onTogglePin } = open(0);
  // The folded button is still mounted, but hidden from roles.
  expect(screen.queryByRole('button', { name: /全屏/ })).toBeNull();
  await user.click(screen.getByRole('button', { name: '更多操作' }));
  expect(screen.getByRole('menuitem', { name: '导出 / 分享笔记' })).toBeDefined();
  // Shift stays down during the click and must reach the handler as true.
  await user.keyboard('{Shift>}');
  await user.click(screen.getByRole('menuitem', { name: /全屏/ }));
  await user.keyboard('{/Shift}');
  expect(onFullScreen).toHaveBeenCalledWith(true);
  expect(onTogglePin).not.toHaveBeenCalled();
});

it('names the first tag, counts the others, and changes them', async () => {
  const { user, editing } = open(0, '旅行,周末,户外');
  await user.click(screen.getByRole('button', { name: /^#旅行 ?\+2$/ }));
  // In the empty field of the tags this takes away the last one.
  await user.keyboard('{Backspace}');
  expect(editing.store.getState()).toMatchObject({ tags: '旅行,周末', isDirty: true });
});

it('keeps the caret in a title that is changed elsewhere', async () => {
  const { user, editing } = open(0);
  // The id stays the same, so the field is kept and only its value changes.
  const change = (title: string) => act(() => editing.show(toPageNote(noteRecord({ id: 1, title }))));
  change('旅行');
  const field = screen.getByRole<HTMLInputElement>('textbox');
  // The caret goes behind the first character, and the typed one must land there, not at the end.
  await user.pointer({ target: field, offset: 1, keys: '[MouseLeft]' });
  change('旅行计划');
  await user.keyboard('一');
  expect(field.value).toBe('旅一行计划');
});
