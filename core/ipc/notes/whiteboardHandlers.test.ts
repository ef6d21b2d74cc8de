/*
 * Asks the whiteboard channels as a page would and checks both the answers and what lies on disk
 * below the folder of the test. One test follows a picture from saving through loading to deletion
 * and compares the storage counts on the way. The others cover a picture without content, a
 * preview that replaces an earlier one, and previews that are refused. Failures have to reach the
 * page as an answer and console.error as a log entry.
 */
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { expect, it } from 'vitest';
import { failure } from '../../../common/testAnswers';
import { useTestPages } from '../testPages';
import { registerWhiteboardHandlers } from './whiteboardHandlers';

const pages = useTestPages(registerWhiteboardHandlers);
const { ask } = pages;

// The first test, as the store of pictures keeps the folder in which it was first used.
it('stores the pictures of a whiteboard, finds them again and deletes them', async () => {
  const stats = () => ask('whiteboard:get-storage-stats');
  const folder = path.join(pages.folder, 'images');
  const places = { storageDir: folder, whiteboardDir: path.join(folder, 'whiteboard') };
  expect(await stats()).toEqual({
    success: true,
    data: { totalFiles: 0, totalSize: 0, totalSizeMB: '0.00', ...places },
  });

  // Four base64 characters hold three bytes, hence the totalSize of 3 further down.
  const dataURL = 'data:image/png;base64,AQID';
  const images = { a: { id: 'a', dataURL, mimeType: 'image/png', created: 5 } };
  // The name is the MD5 of the base64 text itself, not of the decoded bytes.
  const fileName = `${createHash('md5').update('AQID').digest('hex')}.png`;
  const fileMap = { a: { fileName, mimeType: 'image/png', created: 5 } };
  expect(await ask('whiteboard:save-images', images)).toEqual({ success: true, data: fileMap });
  expect(await ask('whiteboard:load-images', fileMap)).toEqual({ success: true, data: images });
  expect(await ask('whiteboard:load-image', fileName)).toEqual({ success: true, data: dataURL });
  expect(await stats()).toMatchObject({ data: { totalFiles: 1, totalSize: 3 } });

  expect(await ask('whiteboard:delete-images', fileMap)).toEqual({ success: true });
  expect(await stats()).toMatchObject({ data: { totalFiles: 0 } });
  expect(await ask('whiteboard:load-image', fileName)).toMatchObject({ success: false });
  expect(console.error).toHaveBeenCalledWith('whiteboard:load-image 失败:', expect.any(Error));
});

it('fails as a whole when one picture can not be stored', async () => {
  // Nothing follows the comma, so the picture counts as empty. The error gives the number of
  // failed pictures and the key of this one.
  const images = { a: { dataURL: 'data:image/png;base64,' } };
  const error = '画布图片保存失败（1 个）：a: 画布图片内容为空';
  expect(await ask('whiteboard:save-images', images)).toEqual(failure(error));
  expect(console.error).toHaveBeenCalledWith('保存画布图片失败:', expect.any(Error));
});

it('keeps one preview for each whiteboard, the latest', async () => {
  for (const pngBase64 of ['AQID', 'BAUG']) {
    expect(await ask('whiteboard:save-preview', { syncId: 'w-1', pngBase64 })).toEqual({ success: true });
  }
  const folder = path.join(pages.folder, 'images/whiteboard-preview');
  expect(readdirSync(folder)).toEqual(['w-1.png']);
  // These are the bytes of the second save, so it replaced the first file.
  expect([...readFileSync(path.join(folder, 'w-1.png'))]).toEqual([4, 5, 6]);
});

// In the last two rows syncId would leave the preview folder or name a subfolder on some systems.
it.each([
  [{ syncId: 'w' }, '参数缺失'],
  [{ pngBase64: 'AQID' }, '参数缺失'],
  [{ syncId: '../w', pngBase64: 'AQID' }, '不允许路径遍历'],
  [{ syncId: 'a\\b', pngBase64: 'AQID' }, '不允许路径遍历'],
])('refuses the preview %j', async (preview, error) => {
  expect(await ask('whiteboard:save-preview', preview)).toEqual(failure(error));
  expect(console.error).toHaveBeenCalledWith('保存画布预览图失败:', expect.any(Error));
});
