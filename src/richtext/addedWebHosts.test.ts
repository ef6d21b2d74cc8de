// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { addedWebHosts } from './addedWebHosts';

/**
 * The query ends in `d=1` so that a row below can turn it into `d=12`. The old address is then the
 * start of the new one, and only a comparison of whole addresses tells them apart.
 */
const PICTURE = '![](https://a.example/p.png?d=1)';

it.each<[string, string, string[]]>([
  ['', PICTURE, ['a.example']],
  ['', '![声音](<HTTP://B.example:81/a b.mp3> "题")', ['b.example']],
  ['', '![x][1]\n\n[1]: https://a.example/p.png', ['a.example']],
  ['', '<p><img src="https://a.example/p.png"></p>', ['a.example']],
  ['', '字 <input type="image" src="https://a.example/p.png">', ['a.example']],
  ['', '<img src="/\\a.example/p.png">', ['a.example']],
  ['', '<image src="https://a.example/p.png">', ['a.example']],
  ['', `\`\`\`\n${PICTURE}\n\`\`\``, []],
  ['', `---\nx: 1\n \`\`\`\n---\n${PICTURE}`, ['a.example']],
  ['', '>  [1]: https://a.example/p.png\n\n![x][1]', ['a.example']],
  ['', `${PICTURE} ![](https://b.example/) ![](https://a.example/2)`, ['a.example', 'b.example']],
  [PICTURE, `${PICTURE}\n\n新的一段`, []],
  [PICTURE, PICTURE.replace('d=1', 'd=12'), ['a.example']],
  [`\`\`\`\n${PICTURE}\n\`\`\``, PICTURE, ['a.example']],
  [`\\${PICTURE}`, PICTURE, ['a.example']],
  ['', `\\${PICTURE}`, []],
  [
    '',
    '[链接](https://a.example/) ![](images/a.png) ![](app://audio/a.mp3) ![](data:image/png;base64,AA)',
    [],
  ],
])('from %j to %j adds %j', (before, after, hosts) => {
  // Order counts: addresses on a, b and a again must give `['a.example', 'b.example']`, with a
  // host named once, where it is first met.
  expect(addedWebHosts(before, after)).toEqual(hosts);
});
