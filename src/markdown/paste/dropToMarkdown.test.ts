// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { subscribeNotify } from '../../ui/notify/notify';
import { dropToMarkdown } from './dropToMarkdown';

/** Those of jsdom don't give their bytes away. */
function makeFile(content: string, name: string, type = '') {
  const arrayBuffer = async () => new TextEncoder().encode(content).buffer;
  return Object.assign(new File([content], name, { type }), { arrayBuffer });
}

it('stores dropped files and goes on without those that are refused', async () => {
  // Only the content `large` has more than one byte, so just the second file is refused. It stands
  // in the middle to show that those behind it are still stored.
  startFakeCore({
    'image:save-from-buffer': () => ({ success: true, data: 'images/1' }),
    'attachments:save-from-buffer': (bytes, displayName) =>
      bytes.length > 1
        ? { success: false, error: '文件过大' }
        : { success: true, data: { relativePath: 'attachments/2', displayName } },
  });
  const notices: unknown[] = [];
  // An event other than a toast adds `false`, so the single expected entry also proves that
  // nothing else was announced.
  subscribeNotify((event) => notices.push(event.type === 'toast' && event.message));

  // `d.heic` has an image type and is still expected among the attachments. The square brackets of
  // `[2024]` become round ones inside the label.
  const files = [
    makeFile('a', 'a.png', 'image/png'),
    makeFile('large', 'b.mp4', 'video/mp4'),
    makeFile('c', '[2024] c.pdf', 'application/pdf'),
    makeFile('d', 'd.heic', 'image/heic'),
  ];
  expect(await dropToMarkdown({ files, getData: () => '' })).toBe(
    '![a.png](images/1)\n![(2024) c.pdf](attachments/2)\n![d.heic](attachments/2)\n',
  );
  expect(notices).toEqual(['附件 b.mp4 保存失败：文件过大']);
});

it('prefers the text of a drop to its files', async () => {
  const texts: Readonly<Record<string, string>> = { 'text/html': '<p><b>a</b></p>', 'text/plain': 'a' };
  // The HTML isn't blank, so `holdsOnlyFiles` says no and the picture is never stored. The stars
  // show that the HTML was used, not the plain `a`.
  const dropped = { files: [makeFile('a', 'a.png')], getData: (type: string) => texts[type] ?? '' };
  expect(await dropToMarkdown(dropped)).toBe('**a**');
});
