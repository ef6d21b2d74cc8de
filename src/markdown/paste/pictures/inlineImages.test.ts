// @vitest-environment jsdom
import { expect, it, onTestFinished, vi } from 'vitest';
import { startFakeCore } from '../../../api/fakeCore';
import { subscribeNotify } from '../../../ui/notify/notify';
import { saveInlineImagesInHtml } from './saveInlineImagesInHtml';
import { saveInlineImagesInMarkdown } from './saveInlineImagesInMarkdown';
import { namesPictures, saveNamedPictures, tellNamedPictures } from './saveNamedPictures';

/**
 * Its data are the three bytes 0, 1 and 2, which the store notes as `0,1,2`.
 */
const PNG = 'data:image/png;base64,AAEC';

/**
 * Paths are numbered by how many files were stored so far, so a picture stored twice would show up
 * under a second number. The list lasts for a whole test, across several calls.
 */
function makeStore() {
  const files: (readonly [extension: string | undefined, bytes: string])[] = [];
  const store = vi.fn(async (bytes: Uint8Array, name: string) => {
    files.push([name.split('.')[1], bytes.join()]);
    return `images/${files.length}`;
  });
  return { files, store };
}

it('stores each picture of a Markdown text once and leaves alone what it cannot store', async () => {
  const { files, store } = makeStore();
  // Four that must stay as typed: data that can't be decoded, an address without data, a web
  // address, and a link that is never closed.
  const rest =
    '![x](data:image/png;base64,%%) ![y](data:image/png) ![z](https://e.com/$&.png) ![open](data:image/png,a';
  const svg = 'data:image/svg+xml;utf8,%3Csvg/%3E';
  // The same picture appears twice, once in angle brackets, and both become `images/1`. The
  // brackets go along with the address, while `$&` in the description must survive the
  // replacement.
  expect(
    await saveInlineImagesInMarkdown(`![a $&](${PNG}) ![b](<${PNG}>)\n![c](${svg}) ${rest}`, store),
  ).toBe(`![a $&](images/1) ![b](images/1)\n![c](images/2) ${rest}`);
  expect(files).toEqual([
    ['png', '0,1,2'],
    ['svg', new TextEncoder().encode('<svg/>').join()],
  ]);

  // An address in angle brackets may hold spaces and parentheses, and a title may stand in any of
  // three kinds of quotes. Titles stay behind the new path. `PNG` gets number 3 here, as each call
  // remembers only its own pictures.
  const drawing = "<data:image/svg+xml;utf8,%3Csvg fill='rgb(0,0,0)'/>";
  const titled = ['"一 (\\"二\\")"', "'三'", '(四)'].map((title) => `![a [b] \\]](${PNG} ${title})`);
  expect(await saveInlineImagesInMarkdown(`${titled.join('')}![](${drawing})`, store)).toBe(
    `${titled.join('').replaceAll(PNG, 'images/3')}![](images/4)`,
  );

  // Only the next call of the store fails. The text then keeps its picture and nothing is thrown,
  // unlike with HTML.
  store.mockRejectedValueOnce(new Error('磁盘已满'));
  expect(await saveInlineImagesInMarkdown(`![a](${PNG})`, store)).toBe(`![a](${PNG})`);
});

it('stores the pictures of HTML, also those that live only as long as their page', async () => {
  const { files, store } = makeStore();
  // Stands in for reading a `blob:` address. The extension `avif` below can come only from the
  // type in this answer, as the address tells none.
  vi.stubGlobal(
    'fetch',
    async () => new Response(new Uint8Array([7]), { headers: { 'Content-Type': 'image/avif' } }),
  );
  const html = `<p>a<img src="${PNG}"><img src="blob:x"><img src="https://e.com/x.png"></p>`;
  expect(await saveInlineImagesInHtml(html, store)).toBe(
    '<p>a<img src="images/1"><img src="images/2"><img src="https://e.com/x.png"></p>',
  );
  expect(files).toEqual([
    ['png', '0,1,2'],
    ['avif', '7'],
  ]);
});

// Each failure rejects the whole call with its own message. The first case needs no `fetch`,
// because a data URL is decoded on the spot.
it.each([
  ['图片数据无法解析', '<img src="data:image/png;base64,%%">', undefined],
  ['临时图片无法读取', '<img src="blob:x">', () => Promise.reject(new TypeError('Failed to fetch'))],
  [
    '临时资源不是图片',
    '<img src="blob:x">',
    async () => new Response('a', { headers: { 'Content-Type': 'text/html' } }),
  ],
])('tells why HTML keeps none of its pictures: %s', async (message, html, fetch) => {
  vi.stubGlobal('fetch', fetch);
  await expect(saveInlineImagesInHtml(html, makeStore().store)).rejects.toThrow(message);
});

it('stores what an Office program only names, and tells of what is not there or comes from others', async () => {
  // Only `1.png` is still there; any other address is answered as missing.
  startFakeCore({
    'image:save-from-office': (address) =>
      address.endsWith('1.png')
        ? { success: true, data: 'images/1' }
        : { success: false, error: '图片文件不存在' },
  });
  const notices: unknown[] = [];
  onTestFinished(subscribeNotify((event) => notices.push(event.type === 'toast' && event.message)));
  const pictures = '<p>a<img src="file:///C:/Temp/1.png">b<img src=file:///C:/Temp/2.png></p>';
  // This namespace inside a tag marks the HTML as coming from an Office program, and only then is
  // the core asked for the files.
  const office = '<html xmlns:o="urn:schemas-microsoft-com:office:office">';
  expect(await saveNamedPictures(office + pictures)).toBe('<p>a<img src="images/1">b</p>');
  // Without the namespace even `1.png` is dropped, though the core would have stored it. Below,
  // the same words as plain text don't count as the mark either.
  expect(await saveNamedPictures(pictures)).toBe('<p>ab</p>');
  const speaker = '<p>urn:schemas-microsoft-com:office:office</p>';
  expect(await saveNamedPictures(speaker + pictures)).toBe(`${speaker}<p>ab</p>`);
  tellNamedPictures({ getData: () => pictures });
  // The first call misses only `2.png`. The next two drop both pictures, and `tellNamedPictures`
  // counts both without trying to store them.
  expect(notices).toEqual(
    [1, 2, 2, 2].map((count) => `有 ${count} 张图片没有粘贴进来，请单独复制它们再粘贴`),
  );
  // `data-pm-slice` marks what was copied in the editor itself, which is not treated as naming
  // pictures.
  expect([pictures, `<p data-pm-slice="">${pictures}`].map(namesPictures)).toEqual([true, false]);
});
