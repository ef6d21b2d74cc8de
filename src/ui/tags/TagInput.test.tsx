/*
 * Drives the tag field as a user would, mostly through `open`, whose host feeds each reported
 * value back in and records it in `reported`. The cases cover taking in and deleting names,
 * clearing, suggestions with their delay and late answers, and the focus. Time is faked, so the
 * pause before suggestions are asked for is passed with `wait`. The last case checks the limit
 * that `TagPopover` sets.
 */
import { act, fireEvent, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { renderInPage } from '../../theme/renderInPage';
import { keepKeyboard } from '../../utils/dom/keepKeyboard';
import { type NotifyEvent, subscribeNotify } from '../notify/notify';
import { TagInput, type TagInputProps } from './TagInput';
import { TagPopover } from './TagPopover';

// The fake clock also moves along with real time, so that code waiting on timers between the steps
// doesn't hang.
beforeEach(() => vi.useFakeTimers({ shouldAdvanceTime: true }));
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const field = () => screen.getByRole<HTMLInputElement>('combobox');
const shownSuggestions = () => screen.queryAllByRole('option').map((option) => option.textContent);
/**
 * Being asynchronous, it also lets promises settle, so `wait(0)` is enough for an answer that
 * needs no delay.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

/** A host that takes over what the field reports. */
function open({ value = '', ...props }: Omit<TagInputProps, 'value'> & { value?: string } = {}) {
  const reported: string[] = [];
  function Host() {
    const [tags, setTags] = useState(value);
    const take = (next: string) => {
      reported.push(next);
      setTags(next);
    };
    // `props` comes after `showSuggestions`, so a test can switch suggestions on, but it can't
    // replace the host's `value` and `onChange`.
    return <TagInput showSuggestions={false} {...props} value={tags} onChange={take} />;
  }
  renderInPage(<Host />);
  return { reported, user: userEvent.setup({ advanceTimers: vi.advanceTimersByTime }) };
}

// With the default limit of 10, five tags and five new ones just fit. Six would make 11, and then
// none is taken rather than the first five. A name of 51 characters is dropped alone, and the one
// beside it stays.
it.each([
  ['a pasted list', '', 'work, home', ['work,home']],
  ['a comma alone', 'work', ' , ', []],
  ['full-width commas, and names with the sign before them', '', '甲，#乙，C#,', ['甲,乙,C#']],
  ['a name that is there', 'work', 'work,', []],
  ['another letter case', 'work', 'Work,', ['work,Work']],
  ['a name that is too long', '', `${'长'.repeat(51)},ok`, ['ok']],
  ['more than there is room for', '1,2,3,4,5', 'a,b,c,d,e,f', []],
  ['as many as there is room for', '1,2,3,4,5', 'a,b,c,d,e', ['1,2,3,4,5,a,b,c,d,e']],
])('takes in %s', (_case, value, text, expected) => {
  const { reported } = open({ value });
  // The whole text arrives in one change, as when pasting. The last name then counts without a
  // comma after it, and the input is emptied even if nothing was taken.
  fireEvent.change(field(), { target: { value: text } });
  expect(reported).toEqual(expected);
  expect(field().value).toBe('');
});

it('is written and emptied by the keyboard', async () => {
  const { reported, user } = open({ value: 'a, b' });
  // The second Enter finds an empty input and reports nothing. Then each Backspace takes the last
  // tag: first 家, then b.
  await user.type(field(), ' 家 {Enter}{Enter}');
  await user.keyboard('{Backspace}{Backspace}');
  expect(reported).toEqual(['a,b,家', 'a,b', 'a']);

  await user.keyboard('ni');
  // An Enter during composition belongs to the input method, so the letters must stay and no tag
  // may be made of them.
  fireEvent.keyDown(field(), { key: 'Enter', isComposing: true });
  expect(reported).toHaveLength(3);
  expect(field().value).toBe('ni');
});

it('stops deleting at its beginning until the key is pressed anew', async () => {
  const { reported, user } = open({ value: 'a,b' });
  // A "#" in front is dropped while typing, but one at the end belongs to the name.
  await user.type(field(), '#C#');
  expect(field().value).toBe('C#');
  // One long press: two of its five strokes delete "C#", and the other three must not go on into
  // the tags. Only the new press below removes b.
  await user.keyboard('{Backspace>5/}');
  expect(reported).toEqual([]);
  await user.keyboard('{Backspace}');
  expect(reported).toEqual(['a']);
});

it('can be cleared when it is full, and is ready for the next name, or gives the old ones back', async () => {
  const notices: NotifyEvent[] = [];
  onTestFinished(subscribeNotify((notice) => notices.push(notice)));
  const { reported, user } = open({ value: 'a,b', maxTags: 2 });
  expect(field()).toMatchObject({ disabled: true, placeholder: '' });
  await user.click(screen.getByRole('button', { name: '清空标签' }));
  expect(reported).toEqual(['']);
  // The input was disabled when the button was clicked, and a disabled input can't take the focus.
  // It has to be enabled again first.
  expect(document.activeElement).toBe(field());
  const [notice] = notices;
  act(() => notice?.type === 'toast' && notice.action?.onClick());
  expect(reported).toEqual(['', 'a,b']);
});

it('suggests the most used tags, then those that go with the text', async () => {
  // An empty text asks for the most used tags. Of its answer only "idle" is shown, as "home" is
  // already on the field.
  const core = startFakeCore({
    'tag:recalculate-usage': () => ({ success: true, data: { updatedCount: 0 } }),
    'tag:get-suggestions': (text) => ({
      success: true,
      data: text ? ['homework', 'work'] : ['idle', 'home'],
    }),
  });
  const { reported, user } = open({ value: 'home', showSuggestions: true });
  await user.click(field());
  await wait(0);
  expect(shownSuggestions()).toEqual(['idle']);

  fireEvent.change(field(), { target: { value: 'w' } });
  // "w" is replaced after 200 ms and is never asked for. "wo" is not yet asked for after 150 ms,
  // but is after 250.
  await wait(200);
  fireEvent.change(field(), { target: { value: 'wo' } });
  await wait(150);
  expect(core.asked('tag:get-suggestions')).toEqual([['', 12]]);
  await wait(100);
  expect(core.asked('tag:get-suggestions')).toEqual([
    ['', 12],
    ['wo', 12],
  ]);

  // Three steps down a list of two end on "work", the last one. Enter takes that name in place of
  // the typed "wo".
  await user.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{Enter}');
  expect(reported).toEqual(['home,work']);
  await wait(0);
  await user.click(screen.getByRole('option', { name: 'idle' }));
  expect(reported.at(-1)).toBe('home,work,idle');
  expect(document.activeElement).toBe(field());
});

it('keeps suggestions in their places while several are chosen', async () => {
  const getSuggestions = () => ['a', 'b', 'c', 'd'];
  const { reported, user } = open({ value: 'c,d', showSuggestions: true, getSuggestions });
  await user.click(field());
  await wait(0);
  // The value goes from "c,d" to "c", and d joins a and b in the list.
  await user.keyboard('{Backspace}'); // what is taken away is offered again
  await user.click(screen.getByRole('option', { name: 'a' }));
  expect(shownSuggestions()).toEqual(['a', 'b', 'd']);
  // The chosen a keeps its place in the list but is passed over, so one step down reaches b.
  await user.keyboard('{ArrowDown}{Enter}');
  expect(reported.at(-1)).toBe('c,a,b');
});

it('keeps the keyboard without its list when something beside it is pressed, and hands it back at Escape', async () => {
  keepKeyboard();
  const { user } = open({ showSuggestions: true, getSuggestions: () => ['home'] });
  renderInPage(
    <>
      <textarea />
      <button type="button">important</button>
    </>,
  );
  const text = document.querySelector('textarea') as HTMLTextAreaElement;
  // The text area has the focus before the field does, so it is where Escape must hand it back to.
  await user.click(text);
  await user.click(field());
  await wait(0);
  expect(shownSuggestions()).toEqual(['home']);
  await user.click(screen.getByText('important'));
  expect(document.activeElement).toBe(field());
  expect(shownSuggestions()).toEqual([]);
  // Pressing the button closed the list but left the focus, so typing alone has to bring the list
  // back.
  await user.keyboard('h');
  await wait(250);
  expect(shownSuggestions()).toEqual(['home']);
  await user.keyboard('{Escape}');
  expect(document.activeElement).toBe(text);
});

it('shows no answer to what is no longer typed, and does without one that fails', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  const answers = new Map<string, (names: readonly string[]) => void>();
  const getSuggestions = (text: string) => {
    // Thrown at once rather than as a rejected promise, so the call itself has to be guarded too.
    if (text === 'broken') throw new Error('no tags');
    return new Promise((resolve) => answers.set(text, resolve));
  };
  const { user } = open({ showSuggestions: true, getSuggestions });
  await user.click(field());
  await wait(0);
  fireEvent.change(field(), { target: { value: 'new' } });
  await wait(250);
  answers.get('new')?.(['newer']);
  // The first question is answered last. Its names no longer match the typed text and must not
  // replace "newer".
  answers.get('')?.(['older']);
  await wait(0);
  expect(shownSuggestions()).toEqual(['newer']);

  fireEvent.change(field(), { target: { value: 'broken' } });
  await wait(250);
  expect(shownSuggestions()).toEqual([]);
  expect(logged).toHaveBeenCalledWith('[TagInput] fetch suggestions failed', expect.any(Error));
});

it('lets a note carry five tags', () => {
  // No `maxTags` is given, so the popover's own default decides: four tags leave room, the fifth
  // fills it.
  const popover = (value: string) => (
    <TagPopover anchorEl={document.body} onClose={() => {}} value={value} getSuggestions={() => []} />
  );
  const { rerender } = renderInPage(popover('1,2,3,4'));
  const dialog = within(screen.getByRole('dialog', { name: '管理标签' }));
  expect(dialog.getByRole('combobox')).toHaveProperty('disabled', false);
  rerender(popover('1,2,3,4,5'));
  expect(dialog.getByRole('combobox')).toHaveProperty('disabled', true);
});
