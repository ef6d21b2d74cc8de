/*
 * Drives Composer directly, without a text field, and useCommandRequest through renderHook. Unsent
 * words are stored by place and shared by all composers, whereas waiting files belong to one
 * instance. Two composers for the same place therefore stand for two faces of the assistant, and a
 * new one shows what has outlived the old. The senders are fakes; where a test depends on the
 * field being cleared by a send, its fake does that itself.
 */
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { useStore } from '../../store/useStore';
import { questionIn, readWaitingWords } from '../../store/waitingWords';
import { makeFile } from '../attachments/testFiles';
import type { AiChatSession } from '../session/useAiChatSession';
import { Composer } from './Composer';
import { useCommandRequest } from './useCommandRequest';

const NOWHERE = { conversationId: null, noteId: null };
const makeComposer = () => new Composer(NOWHERE);
const BLIND = { visionEnabled: false };
const textFiles = (count: number) => Array.from({ length: count }, (_, index) => makeFile(`${index}.md`));

// Words typed at NOWHERE outlive their composer and would stand in the next test. Any composer for
// that place can clear them.
beforeEach(() => makeComposer().clear());

it('takes as many files as there is room for, and tells of the others', async () => {
  const composer = makeComposer();
  await composer.addFiles(textFiles(2), BLIND);
  // Two of six places are taken, so there is room for four. The empty a.md uses none, 0.md to 3.md
  // fill them, and 4.md ends the loop.
  await composer.addFiles([makeFile('a.md', ''), ...textFiles(7)], BLIND);
  expect(composer.store.getState().attachments).toHaveLength(6);
  // The limit is put before the errors that were met earlier.
  expect(composer.store.getState().error).toBe('最多添加 6 个附件；a.md 内容为空');
});

it('neither sends nor takes files while it reads, and drops what was read for another conversation', async () => {
  const composer = makeComposer();
  const send = vi.fn();
  composer.setText('问');
  // Not awaited: isReading is set before the first await inside, so the next lines meet a composer
  // that reads.
  const reading = composer.addFiles(textFiles(1), BLIND);
  composer.sendDraft(send);
  void composer.addFiles(textFiles(1), BLIND);
  expect(composer.store.getState().error).toBe('正在读取附件，请稍后再添加');
  // The words go along, as a conversation begins where they stand. The turn also raises the
  // generation, by which the finished reading finds out that it is too late.
  composer.turnTo({ ...NOWHERE, conversationId: 'other' });
  await reading;
  expect(send).not.toHaveBeenCalled();
  expect(composer.store.getState()).toEqual({ text: '问', attachments: [], error: '', isReading: false });
});

it.each([
  ['', '问 '],
  ['新的话', '问 \n新的话'],
])('gets back a message that was not recorded, before what was typed since: "%s"', async (typed, text) => {
  // Each row has a place of its own, because beforeEach clears only NOWHERE.
  const place = { conversationId: `refused ${typed}`, noteId: null };
  const [composer, otherFace] = [new Composer(place), new Composer(place)];
  await composer.addFiles(textFiles(1), BLIND);
  composer.setText('问 ');
  const refuse: AiChatSession['send'] = async ({ onReturned }) => {
    // The field is cleared first and the refusal comes later. What is typed in between reaches
    // only the stored words, as this composer doesn't follow them, so taking back has to read them
    // there.
    composer.clear();
    otherFace.setText(typed);
    onReturned?.(place.conversationId);
    return true;
  };
  composer.sendDraft(refuse);
  // The space after 问 is still there: the message is sent trimmed, but the draft comes back as it
  // was typed.
  expect(composer.store.getState()).toMatchObject({ text, attachments: [{ name: '0.md' }] });
  expect(readWaitingWords(questionIn(place))).toBe(text);
});

it('offers a text behind the own words of the user, and one offer in place of another', () => {
  const composer = makeComposer();
  composer.setText('英文');
  composer.offer('总结');
  // The field holds exactly what the first offer made of it, so the composer returns to the own
  // words 英文 and joins the new offer to those. After an edit the whole text would count as own
  // words.
  composer.offer('翻译');
  expect(composer.store.getState().text).toBe('英文\n翻译');
});

it('lets an unsent question wait in its conversation, and go along into the one that begins', async () => {
  const [one, other] = [
    { conversationId: 'one', noteId: null },
    { conversationId: 'second', noteId: null },
  ];
  const composer = makeComposer();
  const read = ({ store } = composer) => {
    const { text, attachments } = store.getState();
    return [text, ...attachments.map(({ name }) => name)];
  };
  composer.setText('first');
  await composer.addFiles(textFiles(1), BLIND);
  // From no conversation into one with the same note: words and files move, and nothing is left
  // for a new composer at NOWHERE.
  composer.turnTo(one);
  expect([read(), read(makeComposer())]).toEqual([['first', '0.md'], ['']]);
  // Between two conversations nothing moves. The new composer for the first one finds the words
  // but not the file, which waits in the old instance.
  composer.turnTo(other);
  expect([read(), read(new Composer(one))]).toEqual([[''], ['first']]);
  composer.turnTo(one);
  expect(read()).toEqual(['first', '0.md']);
  composer.clear();
  expect(read(new Composer(one))).toEqual(['']);
});

// The sent text is 继续. Other words are put back after the send has cleared the field, but a draft
// equal to the sent text counts as sent.
it.each([
  ['mine', 'mine'],
  ['继续', ''],
])('leaves "%s" as "%s" in the field when another text is sent', (typed, left) => {
  const composer = makeComposer();
  composer.setText(typed);
  composer.sendPrompt(async () => {
    composer.clear();
    return true;
  }, '继续');
  expect(composer.store.getState().text).toBe(left);
});

it('is written in from both faces of the assistant at once', () => {
  const faces = [makeComposer(), makeComposer()];
  // Without following, the second face would keep the text it read when it was made, and its next
  // words would overwrite those of the first.
  const endings = faces.map((face) => face.follow(NOWHERE));
  faces[0]?.setText('one');
  faces[1]?.setText(`${faces[1].store.getState().text} and two`);
  expect(faces.map((face) => face.store.getState().text)).toEqual(['one and two', 'one and two']);
  for (const end of endings) end();
});

it('loses no letter when it hears late of what was typed in another window', () => {
  const key = 'zezar-waiting-words:question note null';
  const composer = makeComposer();
  const end = composer.follow(NOWHERE);
  // Browsers send this event only to the other windows, so it is made by hand. It changes nothing
  // in the storage itself.
  const hear = (newValue: string) =>
    window.dispatchEvent(new StorageEvent('storage', { key, newValue, storageArea: localStorage }));
  composer.setText('hello');
  // The late value is not used: the composer reads the stored words again, and those are still
  // "hello".
  hear('hell');
  expect(composer.store.getState().text).toBe('hello');

  localStorage.setItem(key, 'hello t');
  // Watched only from here on, so that the test's own write above doesn't count.
  const write = vi.spyOn(Storage.prototype, 'setItem');
  hear('hello t');
  expect(composer.store.getState().text).toBe('hello t');
  expect(write).not.toHaveBeenCalled();
  write.mockRestore();
  end();
});

it('lets a request wait for the end of the reply, and sends it once although two screens see it', () => {
  const [one, other] = [makeComposer(), makeComposer()];
  const send = vi.fn();
  // Both hooks share one sender and see the same request, as two open screens would.
  const { rerender } = renderHook(
    (loading) => {
      useCommandRequest(true, one, { loading, send });
      useCommandRequest(true, other, { loading, send });
    },
    { initialProps: true },
  );
  act(() => useStore.getState().aiDispatchCommand('请翻译：别忘了', { ownText: '请翻译：' }));
  expect(one.store.getState().text).toBe('请翻译：别忘了');
  expect(send).not.toHaveBeenCalled();
  // Now both hooks try to claim the request. Only the one that succeeds may send.
  rerender(false);
  // The own text goes out as the text, and the whole prompt as the content.
  expect(send.mock.calls).toMatchObject([[{ text: '请翻译：', content: '请翻译：别忘了' }]]);
});

it.each([true, false])('keeps what is typed while a request waits, with autoSend %s', (autoSend) => {
  const composer = makeComposer();
  const send = vi.fn();
  const { rerender } = renderHook((loading) => useCommandRequest(true, composer, { loading, send }), {
    initialProps: true,
  });
  act(() => useStore.getState().aiDispatchCommand('关于这段：', { autoSend }));
  composer.setText('关于这段：哪里不对？');
  // The text is neither empty nor the prompt any more, so the hook stops before it looks at
  // autoSend. Both rows end alike for that reason.
  rerender(false);
  expect(composer.store.getState().text).toBe('关于这段：哪里不对？');
  expect(send).not.toHaveBeenCalled();
  // The claim comes before that check, so the request is used up and can't fire later.
  expect(useStore.getState().aiCommandRequest).toBeNull();
});

it("puts the user's own words and files from another field beside what stands here, also during a reply", async () => {
  const composer = makeComposer();
  composer.setText('写到一半');
  // The reply never ends here: a request with files is handled before the hook looks at loading.
  renderHook(() => useCommandRequest(true, composer, { loading: true, send: vi.fn() }));
  const dispatch = (text: string) =>
    act(async () => useStore.getState().aiDispatchCommand(text, { files: textFiles(1) }));
  await dispatch('这是什么？');
  // Taking over is not awaited by the hook. The next request has to wait for the file, since a
  // composer that is reading refuses more.
  await vi.waitFor(() => expect(composer.store.getState().attachments).toHaveLength(1));
  // An empty text still counts, because there are files, and it adds no line break to the words.
  await dispatch('');
  await vi.waitFor(() => expect(composer.store.getState().attachments).toHaveLength(2));
  expect(composer.store.getState().text).toBe('写到一半\n这是什么？');
});
