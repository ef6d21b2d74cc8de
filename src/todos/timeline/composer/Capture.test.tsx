import { fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { useStore } from 'zustand';
import { startFakeCore } from '../../../api/fakeCore';
import { subscribeNotify } from '../../../ui/notify/notify';
import { AttachmentChips } from './AttachmentChips';
import { Capture } from './Capture';
import { type CaptureEntry, toCaptureEntry } from './captureEntry';

/** The files of the test's document can't be read. */
const makeFile = (name: string) =>
  Object.assign(new File([], name), { arrayBuffer: async () => new ArrayBuffer(1) });

let messages: string[];
beforeEach(() => {
  messages = [];
  startFakeCore({
    'image:save-from-buffer': () => ({ success: true, data: 'images/1.png' }),
    'image:get-path': (path) => ({ success: true, data: path }),
    'attachments:save-from-buffer': (_bytes, displayName) =>
      displayName === 'big.zip'
        ? { success: false, error: '太大' }
        : { success: true, data: { relativePath: 'attachments/2.pdf', displayName } },
  });
  Object.assign(appBridge.system, { getPathForFile: () => '' });
  return subscribeNotify(({ message }) => messages.push(message));
});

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
  await capture.send();
  await imported;
  capture.addRecording('audio/3.ogg');
  capture.addTranscript(' 说的话');
  await capture.send();

  const content =
    '待办：看\n说的话\n\n![ab.png](images/1.png)\n![合同.pdf](attachments/2.pdf)\n![IMG_1.HEIC](attachments/2.pdf)\n![录音](audio/3.ogg)';
  expect(submit.mock.calls).toEqual([[{ kind: 'note', content }]]);
  expect(messages).toEqual(['附件 big.zip 保存失败：太大']);
  expect(capture.store.getState()).toMatchObject({ text: '', attachments: [] });
});

it('keeps text and files after a refusal, and what is typed during a send', async () => {
  const submit = vi.fn(async () => {}).mockRejectedValueOnce(new Error('磁盘已满'));
  const capture = new Capture(submit);
  capture.setText('第一条');
  capture.addRecording('audio/3.ogg');
  await capture.send();
  expect(messages).toEqual(['没有记上：磁盘已满。内容会回到输入框里，可以重试']);
  const expectBack = () =>
    expect
      .poll(() => capture.store.getState(), { timeout: 5000 })
      .toMatchObject({ text: '第一条', attachments: [{ type: 'audio' }] });
  await expectBack();

  submit.mockRejectedValueOnce(new Error('磁盘已满'));
  const sent = Promise.all([capture.send(), capture.send()]);
  capture.setText('第二');
  await sent;
  expect(submit).toHaveBeenCalledTimes(2);
  expect(capture.store.getState()).toMatchObject({ text: '第二', attachments: [] });
  await capture.send();
  await expectBack();
  await capture.send();
  expect(capture.store.getState()).toMatchObject({ text: '', attachments: [], unsent: [] });
});

it('keeps the recording that comes beneath the pointer during a double click on the one before', () => {
  const capture = new Capture(vi.fn());
  for (const name of ['1', '2', '3']) capture.addRecording(`audio/${name}.ogg`);
  function Chips() {
    return <AttachmentChips attachments={useStore(capture.store).attachments} onRemove={capture.remove} />;
  }
  const { container } = render(<Chips />);
  const removeButton = () => container.querySelector('.MuiChip-deleteIcon') ?? container;
  for (const detail of [1, 2]) fireEvent.click(removeButton(), { detail });
  expect(screen.getAllByText('语音')).toHaveLength(2);
});
