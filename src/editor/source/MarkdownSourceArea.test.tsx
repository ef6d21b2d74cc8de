/*
 * Tests the Markdown text area together with a real `NoteEditing`, over a fake core and a stubbed
 * `updateNote`. Events are fired at the area as a browser would send them, and the tests then look
 * at the area's value or the store's content. The test page does not carry out pastes or key
 * presses itself, so an `input` event with the resulting text stands for what the browser would
 * have done.
 */
import { fireEvent, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { announceLinkRename } from '../../store/main/notes/renameNotices';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { NoteEditing } from '../note/NoteEditing';
import { MarkdownSourceArea } from './MarkdownSourceArea';
import { SourceText } from './SourceText';

function open(content?: string) {
  startFakeCore({});
  const editing = new NoteEditing(
    { updateNote: vi.fn(async () => ({ success: true })), findNote: () => undefined, togglePinNote: vi.fn() },
    vi.fn(),
  );
  // Without a content no note is shown, which is enough for tests of keys alone.
  if (content !== undefined) editing.show({ ...noteRecord({ id: 1, content }), tags: [] });
  renderInPage(
    <ErrorProvider>
      <MarkdownSourceArea editing={editing} source={new SourceText(editing)} />
    </ErrorProvider>,
  );
  return { area: screen.getByRole<HTMLTextAreaElement>('textbox'), editing };
}

it('indents at Tab, and lets the focus go on at a Tab right after Escape', () => {
  const { area } = open();
  // `fireEvent` answers false when a handler has prevented the default, so false means the area
  // took the key and true means it was left to the browser.
  expect(fireEvent.keyDown(area, { key: 'Tab' })).toBe(false);
  fireEvent.keyDown(area, { key: 'Escape' });
  expect(fireEvent.keyDown(area, { key: 'Tab' })).toBe(true);
  fireEvent.keyDown(area, { key: 'Escape' });
  // A press of the mouse makes the area forget the Escape, so the next Tab indents again.
  fireEvent.mouseDown(area);
  expect(fireEvent.keyDown(area, { key: 'Tab' })).toBe(false);
});

it('leaves the todo of a cut line to the first paste', async () => {
  const line = '- [ ] [milk](app://todo/a)';
  const { area, editing } = open(line);
  const input = (value: string, inputType: string) => fireEvent.input(area, { target: { value }, inputType });
  const clipboardData = { files: [], getData: (type: string) => (type === 'text/plain' ? line : '') };
  input('', 'deleteByCut');
  expect(fireEvent.paste(area, { clipboardData })).toBe(true); // The text area pastes it itself.
  input(`${line}\n`, 'insertFromPaste');
  fireEvent.paste(area, { clipboardData });
  // The line is there again by now, so the second copy loses its link and becomes a plain task.
  // The insertion is asynchronous, hence the poll.
  await expect.poll(() => editing.store.getState().content).toBe(`${line}\n- [ ] milk`);
});

it('takes back each word of an input method by itself', () => {
  const { area, editing } = open('早上');
  // Only the date is faked, so timers go on running as usual.
  vi.useFakeTimers({ toFake: ['Date'] });
  for (const value of ['早上我们去公园', '早上我们去公园然后吃饭']) {
    vi.advanceTimersByTime(1000);
    area.value = value;
    // While `isComposing` is set, the edit is passed on as an unfinished word, and the end of the
    // composition closes it.
    fireEvent(area, new InputEvent('input', { bubbles: true, isComposing: true }));
    fireEvent.compositionEnd(area);
  }
  vi.useRealTimers();
  editing.takeStep('undo');
  expect(area.value).toBe('早上我们去公园');
});

it.each([
  ['$', '$', true],
  ['$', '', true],
  ['$$\n', '\n$$', true],
  ['```\n', '', true],
  ['`', '` b', true],
  ['$a$', ' b', false],
  ['```\na\n```\n', '', false],
])(
  'pastes the words of a page as they are into code and formulas: %j, %j',
  async (before, after, isInside) => {
    // The caret goes between the two parts. An opening `$` or fence counts even when nothing
    // closes it, while `$a$` before the caret is already over.
    const { area, editing } = open(before + after);
    area.setSelectionRange(before.length, before.length);
    const clipboardData = {
      files: [],
      getData: (type: string) => (type === 'text/plain' ? 'a*b' : '<p>a*b</p>'),
    };
    expect(fireEvent.paste(area, { clipboardData })).toBe(isInside); // The text area pastes it itself.
    // Outside of code the HTML is converted, and its star is escaped so that it does not become a
    // mark.
    if (!isInside) await expect.poll(() => editing.store.getState().content).toContain('a\\*b');
  },
);

it('follows a todo once an input method has finished its word', async () => {
  const task = (name: string) => `[${name}](app://todo/a)`;
  const { area, editing } = open(`- [ ] ${task('买奶')}\n早`);
  onTestFinished(editing.mount());
  fireEvent.compositionStart(area);
  fireEvent.input(area, { target: { value: `${area.value}shang` } });
  const state = { name: '买奶', isDone: false };
  announceLinkRename({ reference: 'a', from: state, to: { ...state, isDone: true } });
  // Changing the area now would disturb the unfinished word, so the box is still unchecked here.
  expect(area.value).toBe(`- [ ] ${task('买奶')}\n早shang`);
  fireEvent.input(area, { target: { value: area.value.replace('shang', '上') } });
  fireEvent.compositionEnd(area);
  await expect.poll(() => area.value).toBe(`- [x] ${task('买奶')}\n早上`);
});

it('takes back a paste without what was typed just before', () => {
  const { area, editing } = open('');
  fireEvent.input(area, { target: { value: 'typed' } });
  // The empty clipboard inserts nothing. What counts is that the paste closes the current undo
  // step.
  fireEvent.paste(area, { clipboardData: { files: [], getData: () => '' } });
  fireEvent.input(area, { target: { value: 'typed pasted' } });
  editing.takeStep('undo');
  expect(area.value).toBe('typed');
});

it('shows at once what the user has the assistant write', async () => {
  const { area, editing } = open('a');
  // A text from outside is held back only from an area that has the focus and was typed in, so
  // both are set up here.
  area.focus();
  fireEvent.input(area, { target: { value: 'ab' } });
  await editing.saveEdits();
  editing.showAssistants({ ...noteRecord({ id: 1, content: '改过' }), tags: [] });
  await expect.poll(() => area.value).toBe('改过');
});

it('undoes also what leads to the very text that is held back, and can redo it', async () => {
  const { area, editing } = open('a');
  area.focus();
  fireEvent.input(area, { target: { value: 'ab' } });
  await editing.saveEdits();
  // Differs from the typed "ab", so it is held back and the area keeps its text.
  editing.show({ ...noteRecord({ id: 1, content: 'a' }), tags: [] });
  const shown = [area.value];
  for (const way of ['undo', 'redo'] as const) {
    editing.takeStep(way);
    await editing.saveEdits();
    shown.push(area.value);
  }
  // The undo leads to "a", the same text that is being held back, and the area must show it
  // nevertheless.
  expect(shown).toEqual(['ab', 'a', 'ab']);
});

it('undoes what was typed after "应用", but not the words of others', async () => {
  const { area, editing } = open('a');
  area.focus();
  fireEvent.input(area, { target: { value: 'ab' } });
  await editing.saveEdits();
  editing.show({ ...noteRecord({ id: 1, content: 'a\nremote' }), tags: [] });
  fireEvent.click(await screen.findByRole('button', { name: '应用' }));
  await expect.poll(() => area.value).toBe('a\nremote');
  fireEvent.input(area, { target: { value: 'a\nremote!' } });
  const go = (way: 'undo' | 'redo') => {
    editing.takeStep(way);
    return area.value;
  };
  // The first undo takes back the "!". The second stops at the applied text instead of going on to
  // "ab", and the redo brings the "!" back.
  expect([go('undo'), go('undo'), go('redo')]).toEqual(['a\nremote', 'a\nremote', 'a\nremote!']);
});
