/*
 * Checks how images get from a paste, a drop or the file dialog to the core, or why they don't. A
 * fake core is started before each test; it refuses empty bytes and otherwise answers a path made
 * of the file name. The events are put together by hand with just the fields that the code reads.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { startFakeCore } from '../fakeCore';
import { imageAPI } from './imageAPI';

beforeEach(() => {
  startFakeCore({
    'image:save-from-buffer': (bytes, fileName) =>
      bytes.length > 0
        ? { success: true, data: `images/${fileName}` }
        : { success: false, error: '图片为空' },
  });
});

// Runs after a failed test as well, so faked timers can't leak into the next one.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function imageFile(name: string, content = 'x', type = 'image/png'): File {
  // The test document's own files can't be read.
  const arrayBuffer = async () => new TextEncoder().encode(content).buffer;
  // The method is set on the file itself, where it hides the one that files inherit.
  return Object.assign(new File([content], name, { type }), { arrayBuffer });
}

describe('pasting', () => {
  function paste(clipboardData?: object): void {
    document.dispatchEvent(Object.assign(new Event('paste'), { clipboardData }));
  }
  const text = { type: 'text/plain', getAsFile: () => null };

  it('stores the first image of the next paste', async () => {
    // Not awaited yet: the listener is in place when the call returns, and waiting here, before
    // the paste, would end in the timeout.
    const stored = imageAPI.saveFromClipboard();
    paste({ items: [text, { type: 'image/png', getAsFile: () => imageFile('image.png') }] });
    const { imagePath, fileName } = await stored;
    expect(fileName).toMatch(/^clipboard_.*\.png$/);
    expect(imagePath).toBe(`images/${fileName}`);
  });

  // The TIFF passes the search for images, as its type contains "image", and fails later, when no
  // extension is found for its name.
  it.each([
    ['text alone', { items: [text] }, '剪贴板中没有图片'],
    ['nothing', undefined, '没有找到剪贴板数据'],
    [
      'an image of an unknown kind',
      { items: [{ type: 'image/tiff', getAsFile: () => imageFile('a.tiff', 'x', 'image/tiff') }] },
      '无法识别图片格式',
    ],
  ])('refuses %s', async (_what, clipboardData, message) => {
    const stored = imageAPI.saveFromClipboard();
    paste(clipboardData);
    await expect(stored).rejects.toThrow(message);
  });

  it('gives up after five seconds', async () => {
    vi.useFakeTimers();
    // The expectation is attached before the clock moves, so the rejection finds a handler when it
    // comes.
    const stored = expect(imageAPI.saveFromClipboard()).rejects.toThrow('粘贴超时');
    vi.advanceTimersByTime(5000);
    await stored;
  });
});

describe('dropping', () => {
  const drop = (...files: File[]) =>
    // The list of a real drop can't be made by a script.
    imageAPI.saveFromDragEvent({ dataTransfer: { files } as unknown as DataTransfer });

  it('stores the images that can be stored, in their order', async () => {
    // Of the four, `notes.txt` is left out for its type, and `broken.png` has no bytes, so the
    // core refuses it and the loop goes on to `2.png`.
    const stored = await drop(
      imageFile('1.png'),
      imageFile('broken.png', ''),
      imageFile('notes.txt', 'x', 'text/plain'),
      imageFile('2.png'),
    );
    expect(stored.map(({ fileName }) => fileName)).toEqual(['1.png', '2.png']);
  });

  it('refuses a drop without images', async () => {
    await expect(drop(imageFile('notes.txt', 'x', 'text/plain'))).rejects.toThrow('没有找到图片文件');
  });
});

it('throws what the core says', async () => {
  // Takes the place of the core started before the test; this one knows a single channel.
  startFakeCore({ 'image:select-file': () => ({ success: false, error: '用户取消选择' }) });
  await expect(imageAPI.selectFile()).rejects.toThrow('用户取消选择');
});
