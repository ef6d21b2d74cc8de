// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { addedWebHosts } from '../../richtext/addedWebHosts';
import { webPicturesToLinks } from './webPicturesToLinks';

/**
 * Has a query, so the cases also show that an address is kept whole when its picture becomes a
 * link.
 */
const ADDRESS = 'https://a.example/p.png?d=1';

it.each([
  [`看图：![图](${ADDRESS} "题")`, `看图：[图](<${ADDRESS}>)`],
  ['![图](&#104;ttps://a.example/)', '[图](<&#104;ttps://a.example/>)'],
  [`![](<${ADDRESS}>)`, `[${ADDRESS}](<${ADDRESS}>)`],
  [`[![图](${ADDRESS})](https://b.example)`, '[图](https://b.example)'],
  [`![图][1]\n\n[1]: ${ADDRESS}`, `[图][1]\n\n[1]: ${ADDRESS}`],
  [`!![1]\n\n> [1]: ${ADDRESS}`, `[1]\n\n> [1]: ${ADDRESS}`],
  [`![图](\n${ADDRESS}\n) \`![]()\``, `[图](\n${ADDRESS}\n) \`![]()\``],
  [`<image src="${ADDRESS}">`, `&lt;image src="${ADDRESS}">`],
  [`<div>\n<img src="${ADDRESS}">\n</div>`, `<div>\n&lt;img src="${ADDRESS}">\n</div>`],
  [`---\nx: 1\n \`\`\`\n---\n![图](${ADDRESS})`, `---\nx: 1\n \`\`\`\n---\n[图](${ADDRESS})`],
  ['![](app://images/a.png) `<img>` 真好！[1]', '![](app://images/a.png) `<img>` 真好！[1]'],
])('stores %j as %j', (reply, note) => {
  expect(webPicturesToLinks(reply)).toBe(note);
  // The right text alone is not enough. Compared with an empty note, the result must also add no
  // web hosts, which is the test `webPicturesToLinks` itself uses to choose between its
  // candidates. A new row in the table has to meet both.
  expect(addedWebHosts('', note)).toEqual([]);
});
