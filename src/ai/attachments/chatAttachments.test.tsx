/*
 * These tests put files made in memory through the reader and the message builder, and check what
 * comes out or which message the user gets. The last one also takes a built text apart again, so
 * it holds builder and parser to the same heading format.
 */
import { expect, it } from 'vitest';
import {
  buildAttachmentContent,
  type ChatAttachment,
  partFiles,
  readChatAttachment,
} from './chatAttachments';
import { makeFile } from './testFiles';

/**
 * One byte over a limit must fail, so the sizes below are built as a limit plus 1. A name such as
 * `constructor` must not count as a known extension just because plain objects have a member of
 * that name.
 */
const MIB = 1024 * 1024;

it.each([
  ['a.png', new Uint8Array(6 * MIB + 1), 'a.png 超过图片大小限制（6 MB）'],
  ['README', 'text', 'README 暂不支持读取'],
  ['constructor', 'text', 'constructor 暂不支持读取'],
  ['a.txt', 'a'.repeat(MIB + 1), 'a.txt 超过文本大小限制（1 MB）'],
  ['a.txt', 'a\0b', 'a.txt 不是可读取的文本文件'],
  ['a.md', ' \n', 'a.md 内容为空'],
  ['a.md', '字'.repeat(30_001), 'a.md 超过 30,000 字符，请拆分后发送'],
])('refuses %s (%#)', async (name, content, message) => {
  await expect(readChatAttachment(makeFile(name, content), { visionEnabled: true })).rejects.toThrow(message);
});

// One space and 29,999 characters make exactly 30,000, which still passes. The leading space must
// survive, and the upper-case extension must count as `md`.
it('takes a text of the greatest length as it is', async () => {
  const text = ` ${'字'.repeat(29_999)}`;
  expect(await readChatAttachment(makeFile('A.MD', text))).toMatchObject({ kind: 'text', text });
});

// These 14 bytes aren't valid UTF-8. Six Chinese characters of two bytes each, a comma and a line
// break are expected from them.
it('reads a list that an older Chinese program has written', async () => {
  const list = new Uint8Array([
    0xd0, 0xd5, 0xc3, 0xfb, 0x2c, 0xb3, 0xc7, 0xca, 0xd0, 0x0a, 0xc0, 0xee, 0xc3, 0xf7,
  ]);
  expect(await readChatAttachment(makeFile('a.csv', list))).toMatchObject({ text: '姓名,城市\n李明' });
});

it.each([
  ['A.JPG', '', { name: 'A.JPG', dataUrl: 'data:image/jpeg;base64,YWJj' }],
  ['', 'image/png', { name: '粘贴的图片', dataUrl: 'data:image/png;base64,YWJj' }],
])('takes the picture "%s" only for a model that can see', async (name, type, picture) => {
  const file = makeFile(name, 'abc', type);
  expect(await readChatAttachment(file, { visionEnabled: true })).toMatchObject(picture);
  await expect(readChatAttachment(file)).rejects.toThrow('请先在 AI 设置中开启图片理解');
});

it('puts text files into the text and pictures behind it', () => {
  const file: ChatAttachment = { id: '1', kind: 'text', name: 'a.md', text: '内容' };
  const picture: ChatAttachment = { id: '2', kind: 'image', name: 'a.png', dataUrl: 'data:a' };
  const whole = '问\n\n附件「a.md」内容：\n内容';
  expect(buildAttachmentContent(' 问 ', [file])).toBe(whole);
  expect(partFiles(whole)).toEqual({ own: '问', files: [{ name: 'a.md', text: '内容' }] });
  expect(buildAttachmentContent('', [picture])).toEqual([
    { type: 'text', text: '请查看这些图片。' },
    { type: 'image_url', image_url: { url: 'data:a' } },
  ]);
});
