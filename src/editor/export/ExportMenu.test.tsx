/*
 * Clicks through the export menu with a fake core whose answer each test supplies. One group
 * checks which notice follows from which answer. The other test holds an export open to check what
 * was sent and that no second one can start meanwhile.
 */
import { act, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import type { PageNote } from '../../../common/types/notes/note';
import type { NoteDocumentAnswer } from '../../../common/types/notes/noteDocument';
import { startFakeCore } from '../../api/fakeCore';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { NoteEditing } from '../note/NoteEditing';
import { ExportMenu } from './ExportMenu';

/** An editor whose text can't be saved. */
function openMenu(answer: () => Promise<NoteDocumentAnswer>) {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const core = startFakeCore({ 'note:export-document': answer });
  const failure = { success: false, error: 'disk full' } as const;
  const editing = new NoteEditing(
    {
      findNote: () => undefined,
      updateNote: async () => failure,
      togglePinNote: async () => failure,
      renameWikiLinks: async () => failure,
    },
    () => {},
  );
  // The blanks around the title are there to be trimmed: the core must get it without them.
  const texts = { title: ' 会议 ', content: 'old', tags: ['a', 'b'], note_type: 'markdown' };
  editing.show({ id: 1, ...texts } as unknown as PageNote);
  const onClose = vi.fn();
  renderInPage(
    <ErrorProvider>
      <ExportMenu anchorEl={document.body} onClose={onClose} editing={editing} />
    </ErrorProvider>,
  );
  const choose = (name: RegExp) => userEvent.click(screen.getByRole('menuitem', { name }));
  return { core, editing, onClose, choose };
}

/**
 * `onClose` is a mock, so the menu stays open, and an open modal hides the rest of the page from
 * queries by role unless `hidden` is set.
 */
const shownNotice = async () => (await screen.findByRole('alert', { hidden: true })).textContent;

// The last row has neither a path nor a message, so the general text for a failure appears.
it.each<readonly [NoteDocumentAnswer, string]>([
  [{ success: true, filePath: '/x.md' }, '已导出到 /x.md'],
  [{ success: true, filePath: '/x.zip', warning: '1 个附件未找到' }, '已导出到 /x.zip；1 个附件未找到'],
  [{ success: false, error: '磁盘已满' }, '磁盘已满'],
  [{ success: false }, '导出失败'],
])('tells the outcome %j', async (answer, notice) => {
  const { choose } = openMenu(async () => answer);
  await choose(/Markdown \(/);
  expect(await shownNotice()).toBe(notice);
});

it('exports the text as it stands, one export at a time', async () => {
  // Replaced by the promise's `resolve` once the core is asked, so the export runs until the test
  // ends it.
  let finish: (answer: NoteDocumentAnswer) => void = () => {};
  const { core, editing, onClose, choose } = openMenu(() => new Promise((resolve) => (finish = resolve)));
  const items = () => screen.getAllByRole('menuitem').map((item) => item.ariaDisabled);
  act(() => editing.store.setState({ content: 'typed just now' }));
  // The export has to go on with the text from the store although saving it fails.
  vi.spyOn(editing, 'saveByHand').mockRejectedValue(new Error('disk full'));

  await choose(/Markdown \(/);
  expect(onClose).toHaveBeenCalledOnce();
  // The core is asked only after the attempt to save has settled, so the request can't be expected
  // right after the click.
  await waitFor(() => expect(core.asked('note:export-document')).toHaveLength(1));
  expect(core.asked('note:export-document')[0]).toEqual([
    { format: 'md', title: '会议', markdown: 'typed just now' },
  ]);
  // A set with the single value "true" means that every item is disabled, however many formats
  // there are.
  expect(new Set(items())).toEqual(new Set(['true']));

  // Canceling is no failure: it brings no notice, and the items can be chosen again.
  await act(async () => finish({ success: false, canceled: true }));
  expect(items()).not.toContain('true');
  expect(screen.queryByRole('alert', { hidden: true })).toBeNull();
});
