/*
 * Checks how `convertDocumentIsolated` ends when its thread answers, fails, exits, hangs or can't
 * start, by handing it small scripts in place of the real one.
 */
import { expect, it, vi } from 'vitest';
import { convertDocumentIsolated, MAX_DOCUMENT_BYTES } from '.';

const input = { buffer: Buffer.from('{\\rtf1 text}'), name: 'a.rtf' };
const thread = (code: string) =>
  new URL(`data:text/javascript,import { parentPort, workerData } from 'node:worker_threads'; ${code}`);

// An empty script exits with code 0, and its pattern is anchored because the message for code 3
// begins with the same words.
it.each([
  ["parentPort.postMessage({ error: '坏了' })", '坏了'],
  ["throw new Error('线程出错')", '线程出错'],
  ['', /^文件解析失败$/],
  ['process.exit(3)', '文件解析失败，文件可能过大或已损坏'],
])('reports a thread that does: %s', async (code, message) => {
  await expect(convertDocumentIsolated(input, { script: thread(code) })).rejects.toThrow(message);
});

it('gives up on a thread that never ends', async () => {
  await expect(
    convertDocumentIsolated(input, { script: thread('for (;;);'), timeoutMs: 50 }),
  ).rejects.toThrow('文件解析超时，文件可能过大或已损坏');
});

it('converts by itself when there can be no thread', async () => {
  vi.spyOn(console, 'warn').mockImplementationOnce(() => {});
  // `Worker` throws for an address that is neither `file:` nor `data:`, so the calling thread
  // converts.
  const script = new URL('https://example.com/thread.js');
  expect(await convertDocumentIsolated(input, { script })).toMatchObject({ markdown: 'text' });
}, 60_000);

it('takes 100 MB and no byte more', async () => {
  // Answers with the name alone, so that only the size limit is tested.
  const script = thread('parentPort.postMessage({ result: { title: workerData.name } })');
  const convert = (size: number) =>
    convertDocumentIsolated({ buffer: new Uint8Array(size), name: 'a' }, { script });
  expect(await convert(MAX_DOCUMENT_BYTES)).toEqual({ title: 'a' });
  await expect(convert(MAX_DOCUMENT_BYTES + 1)).rejects.toThrow('文件过大，最多支持 100 MB');
}, 60_000);
