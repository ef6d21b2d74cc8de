import { fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { useStore as useAnyStore } from 'zustand';
import { noteRecord } from '../../../../common/testRecords';
import { startFakeCore } from '../../../api/fakeCore';
import { useStore } from '../../../store/useStore';
import { AttachmentChips } from '../../../ui/attachments/AttachmentChips';
import { subscribeNotify } from '../../../ui/notify/notify';
import { guardDoubleClicks } from '../../../utils/dom/guardDoubleClicks';
import { Capture } from './Capture';
import { type CaptureEntry, toCaptureEntry } from './captureEntry';

/** The files of the test's document can't be read. */
const makeFile = (name: string) =>
  Object.assign(new File([], name), { arrayBuffer: async () => new ArrayBuffer(1) });

let messages: string[];
beforeEach(() => {
  messages = [];
  // Each accepted attachment gets the same path whatever its name, so the expected content below
  // repeats `attachments/2.pdf`. Only `big.zip` is refused.
  startFakeCore({
    'image:save-from-buffer': () => ({ success: true, data: 'images/1.png' }),
    'image:get-path': (path) => ({ success: true, data: path }),
    'attachments:save-from-buffer': (_bytes, displayName) =>
      displayName === 'big.zip'
        ? { success: false, error: '太大' }
        : { success: true, data: { relativePath: 'attachments/2.pdf', displayName } },
  });
  Object.assign(appBridge.system, { getPathForFile: () => '' });
  // Vitest runs a function returned from `beforeEach` after the test, which ends the subscription.
  return subscribeNotify(({ message }) => messages.push(message));
});

// The prefix works with either colon and in any case. A ticked box, a prefix without words and a
// checklist stay notes, with their marks kept.
it.each([
  ['待办：买菜', 'todo', '买菜'],
  [' Todo : call\nback', 'todo', 'call\nback'],
  ['-[] call back', 'todo', 'call back'],
  ['- [x] call back', 'note', '- [x] call back'],
  ['待办： ', 'note', '待办：'],
  ['- [ ] 牛奶\n- [ ] 鸡蛋', 'note', '- [ ] 牛奶\n- [ ] 鸡蛋'],
  ['待办：购物\n1. [ ] 牛奶', 'note', '待办：购物\n1. [ ] 牛奶'],
])('sends %j as a %s', (text, kind, content) => {
  expect(toCaptureEntry(text, [])).toEqual({ kind, content });
});

it('waits for its files, skips one that is refused, and writes the others into a note', async () => {
  const submit = vi.fn(async (_entry: CaptureEntry) => {});
  const capture = new Capture(submit);
  capture.setText('待办：看');
  const imported = capture.importFiles(
    ['a]b.png', 'big.zip', '合同.pdf', 'IMG_1.HEIC'].map((name) => makeFile(name)),
  );
  // Sent while the files are still being stored. The single call expected below shows that this
  // attempt submits nothing and the text stays.
  await capture.send();
  await imported;
  capture.addRecording('audio/3.ogg');
  void capture.addTranscript(' 说的话', 'audio/3.ogg');
  await capture.send();

  const content =
    '待办：看\n说的话\n\n![ab.png](images/1.png)\n![合同.pdf](attachments/2.pdf)\n![IMG_1.HEIC](attachments/2.pdf)\n![录音](audio/3.ogg)';
  expect(submit.mock.calls).toEqual([[{ kind: 'note', content }]]);
  expect(messages).toEqual(['附件 big.zip 保存失败：太大']);
  expect(capture.store.getState()).toMatchObject({ text: '', attachments: [] });
});

it('keeps text and files after a refusal, and what is typed during a send', async () => {
  // Only the first call fails; later ones succeed unless another refusal is queued.
  const submit = vi.fn(async () => {}).mockRejectedValueOnce(new Error('磁盘已满'));
  const capture = new Capture(submit);
  capture.setText('第一条');
  capture.addRecording('audio/3.ogg');
  await capture.send();
  expect(messages).toEqual(['没有记上：磁盘已满。内容会回到输入框里，可以重试']);
  // The refused content returns after a delay, so the store is polled, for longer than the default
  // of one second.
  const expectBack = () =>
    expect
      .poll(() => capture.store.getState(), { timeout: 5000 })
      .toMatchObject({ text: '第一条', attachments: [{ type: 'audio' }] });
  await expectBack();

  submit.mockRejectedValueOnce(new Error('磁盘已满'));
  // Two sends at once may submit only once: with the refused call before, that makes two calls in
  // all.
  const sent = Promise.all([capture.send(), capture.send()]);
  capture.setText('第二');
  await sent;
  expect(submit).toHaveBeenCalledTimes(2);
  // The refused record doesn't push aside what was typed meanwhile. It comes back after 第二 has
  // been sent and the field is free.
  expect(capture.store.getState()).toMatchObject({ text: '第二', attachments: [] });
  await capture.send();
  await expectBack();
  await capture.send();
  expect(capture.store.getState()).toMatchObject({ text: '', attachments: [], unsent: [] });
});

it('leaves the words of a recording that was sent meanwhile with that, and the next record alone', async () => {
  const content = '会议\n\n![录音](audio/4.ogg)';
  const note = noteRecord({ id: 7, content });
  const updates: unknown[] = [];
  startFakeCore({
    'note:get-by-id': () => ({ success: true, data: note }),
    'note:update': (_id, changes) => {
      updates.push(changes);
      return { success: true, data: note };
    },
  });
  // Submitting puts the note into the store, as a saved record that contains the recording.
  const capture = new Capture(async () => useStore.getState().upsertNotesFromMain([note]));
  capture.setText('会议');
  capture.addRecording('audio/4.ogg');
  const sent = capture.send();
  // The words arrive while the send is under way, so they belong to the saved note and not to 下一条,
  // which is typed next.
  const heard = capture.addTranscript('说的话', 'audio/4.ogg');
  capture.setText('下一条');
  await sent;
  await heard;
  expect(updates).toMatchObject([{ content: `${content}\n\n说的话\n` }]);
  expect(capture.store.getState().text).toBe('下一条');
  capture.setText('');
});

it('keeps the recording that comes beneath the pointer during a double click on the one before', () => {
  const capture = new Capture(vi.fn());
  for (const name of ['1', '2', '3']) capture.addRecording(`audio/${name}.ogg`);
  function Chips() {
    return <AttachmentChips attachments={useAnyStore(capture.store).attachments} onRemove={capture.remove} />;
  }
  const { container } = render(<Chips />);
  // Looked up anew for each event, as the pointer would hit whichever chip has moved into place.
  // The container is the target when no icon is left.
  const removeButton = () => container.querySelector('.MuiChip-deleteIcon') ?? container;
  guardDoubleClicks();
  // `detail` is the browser's click count, so 1 and 2 make a double click. The first removes one
  // recording, the second lands on the next and must not remove it: 3 - 1 = 2 remain.
  for (const detail of [1, 2]) {
    fireEvent.mouseDown(removeButton(), { detail });
    fireEvent.click(removeButton(), { detail });
  }
  expect(screen.getAllByText('语音')).toHaveLength(2);
});
