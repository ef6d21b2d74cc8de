/*
 * Checks which file paths are read out of Markdown and whiteboard texts, and which wallpaper paths
 * are accepted. The tables pair a text with the exact list expected, so order and the removal of
 * duplicates are tested too. Several cases hold paths that would lead out of their folder and must
 * not appear.
 */
import { expect, it } from 'vitest';
import { extractAttachmentReferences, extractImageReferences } from './references';
import { getWallpaperRelativePath } from './wallpaper';

// The first row names x.png twice but expects it once. In the second, "banner" stands below the
// front matter and doesn't count; in the third the front matter is empty, so "cover" is already
// body text. Percent escapes are checked but not decoded in the result.
it.each([
  [
    `![](app://images/x.png) <img src='images/whiteboard/y.png'> ![b](images/x.png)`,
    ['x.png', 'whiteboard/y.png'],
  ],
  ["---\r\nCover: 'app://images/c.png'\r\n---\r\nbanner: images/no.png", ['c.png']],
  ['---\n---\ncover: images/no.png\n---\n', []],
  [
    `![a](images/a.png "t") ![b](images/b.png 't') ![c](images/c.png "t (1) \\"x\\"")`,
    ['a.png', 'b.png', 'c.png'],
  ],
  ['![](images/my%20pic.png) ![](images/my pic.png)', ['my%20pic.png', 'my pic.png']],
  ['![a](<images/a (1).png> "t") ![](<app://images/b.png>) ![](<images/../x.png>)', ['a (1).png', 'b.png']],
  ['![](images/../x.png) ![](images/%2e%2E/x.png) ![](images/..%2Fx.png) ![](images/.\t./x.png)', []],
  ['![](images/a\\b.png) ![](images/a%5Cb.png) ![](images/a%00.png) ![](images/sub/)', []],
])('finds the pictures of %j', (text, names) => {
  expect(extractImageReferences(text, 'markdown')).toEqual(names.map((name) => `images/${name}`));
});

it.each(['![', '![](', '![](images/', '![](<audio/', '[](attachments/'])(
  'is not held up by 200,000 times %j',
  (unclosed) => {
    // The good links stand before the flood. At 200,000 repeats, a search that read on to the end
    // from each opening would take quadratic time.
    const text = `![](images/a.png) ![](audio/b.webm) ${unclosed.repeat(200_000)}`;
    expect(extractImageReferences(text, 'markdown')).toEqual(['images/a.png']);
    expect(extractAttachmentReferences(text, 'markdown')).toEqual(['audio/b.webm']);
  },
);

it('finds the pictures of a whiteboard', () => {
  // An entry may be a name or an object with fileName; null is dropped. The last name would
  // resolve to zezar.db directly in the user-data folder, so isContained removes it.
  const fileMap = { 1: 'a.png', 2: { fileName: 'b.png' }, 3: null, 4: '../../zezar.db' };
  expect(extractImageReferences(JSON.stringify({ fileMap }), 'whiteboard')).toEqual([
    'images/whiteboard/a.png',
    'images/whiteboard/b.png',
  ]);
  // Markdown is not JSON, so parsing fails and the answer is an empty list, not an error.
  expect(extractImageReferences('![](images/a.png)', 'whiteboard')).toEqual([]);
});

it('finds recordings and attached files', () => {
  const text =
    '[r](attachments/r.pdf "R") ![](app://audio/m.webm) [no](audio/n.webm) [x](attachments/../secret.key)';
  // Recordings come first whatever their place in the text. n.webm is missing because audio counts
  // only with a "![" before it, while attachments need none.
  expect(extractAttachmentReferences(text, 'markdown')).toEqual(['audio/m.webm', 'attachments/r.pdf']);
});

// Matching starts at the "](" that ends the label, so escaped brackets or a picture inside the
// label make no difference.
it.each([
  '[r](<attachments/r.pdf>)',
  '[r](<app://attachments/r.pdf> "R")',
  '![](attachments/r.pdf)',
  '![r \\[1\\].pdf](attachments/r.pdf)',
  '[![x](images/a.png) r](attachments/r.pdf)',
])('finds the attached file of %j', (text) => {
  expect(extractAttachmentReferences(text, 'markdown')).toEqual(['attachments/r.pdf']);
});

// The query is cut off and the case of the ending kept; another file name, or a step up in the
// path, gives null.
it.each([
  ['app://wallpaper/current.PNG?t=1', 'wallpaper/current.PNG'],
  ['app://wallpaper/other.png', null],
  ['app://wallpaper/../current.png', null],
])('takes the wallpaper %s as %s', (wallpaperPath, asset) => {
  expect(getWallpaperRelativePath({ wallpaperPath })).toBe(asset);
});
