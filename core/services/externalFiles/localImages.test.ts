/*
 * Checks which image targets inlineLocalImages replaces with data URLs, which it leaves as links
 * and which it counts as missing. Small files in a temporary folder serve the tests of syntax and
 * paths; files of many megabytes, made when needed, serve those of the size limits. The last tests
 * give it huge texts full of unfinished images, where a careless pattern would search for hours.
 */
import { mkdirSync, mkdtempSync, rmSync, truncateSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { MB } from '../../../common/byteSizes';
import { inlineLocalImages } from './localImages';

/**
 * "UE5H" is "PNG" in base64, the whole content of each small file. The type comes from the name
 * alone, so no real picture is needed.
 */
const PNG = 'data:image/png;base64,UE5H';
let folder: string;

beforeAll(() => {
  // The blank and the Chinese letters make the file URL below need percent encoding.
  folder = mkdtempSync(path.join(tmpdir(), 'zezar 图片 '));
  // A folder with the name of an image: it exists, so it isn't missing, but it can't be inlined.
  mkdirSync(path.join(folder, 'sub.png'));
  for (const name of ['a.png', '我的 图.png', '100%.png', '截图(1).png', 'C#.png'])
    writeFileSync(path.join(folder, name), 'PNG');
});
afterAll(() => rmSync(folder, { recursive: true, force: true }));

const inline = (markdown: string) => inlineLocalImages(markdown, folder);

describe('an image on the disk', () => {
  // Null stands for a text that comes back unchanged. An inline image loses its title, while a
  // definition keeps it, as only its target is replaced.
  it.each([
    ['![a](a.png)', `![a](${PNG})`],
    ['![a [b](  a.png  "A title" ) c', `![a [b](${PNG}) c`],
    ['![a][b]\n\n[b]: <a.png> "A"', `![a][b]\n\n[b]: ${PNG} "A"`],
    [`![](a.png 'A') ![](a.png "\\"")`, `![](${PNG}) ![](${PNG})`],
    ['![](<我的 图.png>) ![](%E6%88%91%E7%9A%84%20%E5%9B%BE.png)', `![](${PNG}) ![](${PNG})`],
    ['![](100%.png)', `![](${PNG})`],
    ['![](C%23.png)', `![](${PNG})`],
    ['![](截图(1).png) (a)', `![](${PNG}) (a)`],
    ['![x] ![](no image ![](a.png)', `![x] ![](no image ![](${PNG})`],
    ['<IMG alt="x" src=\'a.png\' width="9">', `<IMG alt="x" src='${PNG}' width="9">`],
    ['<img src = "a.png"><img data-src="a.png"><p src="a.png">', null],
  ])('is put into %s', (markdown, expected) => {
    expect(inline(markdown)).toEqual({ content: expected ?? markdown, missingImages: 0 });
  });

  // The folder "sub" doesn't exist and needn't: it only serves to work out paths, so "../a.png"
  // leads back to the image beside it.
  it('is found by its absolute path and by its address', () => {
    const file = path.join(folder, '我的 图.png');
    const images = [`![](<${file}>)`, `![](${pathToFileURL(file).href})`, '![](../a.png)'];
    expect(inlineLocalImages(images.join('\n'), path.join(folder, 'sub')).content).toBe(
      Array(3).fill(`![](${PNG})`).join('\n'),
    );
  });
});

// What isn't an image file on this disk is left without being counted as missing.
it.each([
  'https://example.com/a.png',
  'data:image/png;base64,AAAA',
  '#a.png',
  '//example.com/a.png',
  '\\\\example.com\\share\\a.png',
  'file://example.com/share/a.png',
  'notes.txt',
  'sub.png',
])('leaves %s alone', (target) => {
  const markdown = `![](${target}) <img src="${target}">`;
  expect(inline(markdown)).toEqual({ content: markdown, missingImages: 0 });
});

// The three mentions of b.png lead to one path, whose failure is remembered; c.svg is the second.
it('counts each missing image once', () => {
  const markdown = '![](b.png) ![](./b.png) <img src="b.png"> ![](c.svg)';
  expect(inline(markdown)).toEqual({ content: markdown, missingImages: 2 });
});

describe('with big images', () => {
  const placeImage = (name: string, megabytes: number) => {
    writeFileSync(path.join(folder, name), '');
    // Grows the empty file to its size with zeros, so no big buffer has to be built.
    truncateSync(path.join(folder, name), megabytes * MB);
    return `![](${name})`;
  };
  const countInlined = (text: string) => text.split('data:').length - 1;

  it('leaves those above 15 MB and those that no longer fit into 60 MB, and goes on with smaller ones', () => {
    // The first is above 15 MB. The next four add up to 52.5 MB, so 15 more don't fit, but 7.5 do
    // and make exactly 60; nothing is left for the last.
    const sizes = [16, 15, 15, 15, 7.5, 15, 7.5, 7.5];
    const images = sizes.map((megabytes, index) => placeImage(`${index}.png`, megabytes));
    const { content, missingImages } = inline(images.join('\n'));
    const links = content.split('\n').filter((line) => !line.includes('data:'));
    expect(links).toEqual(['![](0.png)', '![](5.png)', '![](7.png)']);
    // Files that are too big do exist, so they aren't missing.
    expect(missingImages).toBe(0);
  });

  // Base64 turns 15 MB into 20 MB of characters. The file counts once towards the 60 MB, but each
  // mention counts towards the 128 MB of characters, so six of the 40 are inlined and the rest
  // stay links.
  it('shows a text that repeats an image more often than a text can hold', () => {
    const image = placeImage('big.png', 15);
    expect(countInlined(inline(`${image}\n`.repeat(5)).content)).toBe(5);
    const { content } = inline(`${image}\n`.repeat(40));
    expect(countInlined(content)).toBeGreaterThan(5);
    expect(content.endsWith(`${image}\n`)).toBe(true);
  });
});

it('is soon done with a text that begins thousands of images and ends none', () => {
  const text = '!['.repeat(500_000) + '<img '.repeat(200_000);
  expect(inline(text).content).toBe(text);
});

// Each beginning holds "](", where the pattern for a target stops, so no search runs on through
// the following ones.
it.each(['![](', '![](<', '![](a "', '![]( '])('is soon done with 4 MB of %s', (beginning) => {
  const text = beginning.repeat((4 * MB) / beginning.length);
  expect(inline(text).content === text).toBe(true);
});
