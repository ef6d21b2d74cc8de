/*
 * Feeds HTML strings, folders of saved pages and MHT archives to the converters and compares the
 * Markdown that comes back. HTML goes through `convert`, or straight to `htmlToMarkdown` where the
 * title matters too; archives are put together by `archive` and go to `mhtToMarkdown`. Cases that
 * need a disk build a temporary folder, which is removed when the test finishes. Cases for
 * surroundings and frames look only for marker words, so that they do not depend on the exact
 * layout.
 */
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { decodeHtml, type HtmlOptions, htmlToMarkdown, mhtToMarkdown } from '../htmlConverter';
import { ImageBudget } from '../textUtils';

// The first conversion loads the libraries.
vi.setConfig({ testTimeout: 60_000 });

/**
 * Each call gets a new budget, so the images of one case cannot use up that of the next. The
 * options are spread last and may bring their own. The title is dropped.
 */
const convert = async (html: string, options?: Partial<HtmlOptions>) =>
  (await htmlToMarkdown(html, { budget: new ImageBudget(), ...options })).markdown;

// Each row holds HTML and the whole Markdown expected of it. Many leave out closing tags, so they
// also rely on the parser to close `li`, `td` and `p`. Indentation follows the width of the
// marker: under `4. ` the nested list is moved in by three spaces, under `- ` by two. Spans leave
// empty cells, so `colspan="2"` before `b` gives `| a |   | b |`.
it.each([
  ['<form><h2>题</h2><p>a<o:p>b</o:p><input value="x"><script>y</script></form>', '## 题\n\nab x'],
  ['<html><head><title/><script src="x"/></head><body><s>a</s></body></html>', '~~a~~'],
  ['<ol start="3"><li>a<li>b<ul><li>c</ul></ol>', '3. a\n4. b\n   - c'],
  [
    '<ul><li><input type="checkbox" checked> a<li><span><input type="checkbox"></span> b</ul>',
    '- [x] a\n- [ ] b',
  ],
  [
    '<ul><li><div class="checkbox checkbox-on"></div> <span>a</span><li><div class="checkbox checkbox-off"></div> b</ul>',
    '- [x] a\n- [ ] b',
  ],
  [
    '<ul><li style="--x-checked:true;"><div>a</div><li style="--x-checked:false;"><div>b</div></ul>',
    '- [x] a\n- [ ] b',
  ],
  [
    '<object><table><tr><td>a<td>b</table></object><object data="x.pdf">没有插件</object>',
    '| a | b |\n| --- | --- |',
  ],
  ['<input type="checkbox" checked>同意 <input type="checkbox">不同意', '☑ 同意 ☐ 不同意'],
  ['<h3><button>问题</button></h3><div hidden>答案</div>', '### 问题\n\n答案'],
  [
    'a<canvas></canvas><video src="blob:x"></video><video src="https://a/b.mp4"></video>',
    'a［图片］［图片］\n\n[视频](https://a/b.mp4)',
  ],
  // The switches of menus and tabs, as themes of documentation have them.
  [
    '<input type="checkbox" id="a"><input type="checkbox" id="b"><label for="a"></label><div><p>x</p></div>',
    'x',
  ],
  [
    '<nav><ul><li><input type="checkbox" id="a"><label for="a">x</label></ul></nav><ul><li><a>y</a><input type="checkbox" id="b"><label for="b"><i class="visually-hidden"></i></label><ul><li>z</ul></ul>',
    '- x\n\n- y\n  - z',
  ],
  [
    '<div><input type="radio" id="a" checked><input type="radio" id="b"><div><label for="a">x</label><label for="b">y</label></div></div>',
    'xy',
  ],
  [
    '<ul><li><label><input type="checkbox"><i></i></label><div><p>a</p><p>b</p></div><li><input type="checkbox"></ul><table><tr><td>c<td><input type="checkbox"></table>',
    '- [ ] a\n\n  b\n- [ ]\n\n| c | ☐ |\n| --- | --- |',
  ],
  [
    '<form role="search"><input value="x"></form><form><p>登录</p><input value="x"><input type="password"></form><p>其余的文字',
    '其余的文字',
  ],
  [
    '<form><input type="email"><input type="radio" checked>来</form>我们请你们来参加',
    '●来\n\n我们请你们来参加',
  ],
  ['<form class="login"><p>一页<input type="password"></form>', '一页'],
  [
    '<input type="radio">男 <input type="radio" checked>女 <select><option>甲<option selected>乙</select> <select><option value="">请选择</select><textarea>a*b\nc</textarea><input type="password" value="x"><input type="hidden" value="y">',
    '○男 ●女 乙 a\\*b  \nc',
  ],
  [
    `<span style='font-family:Wingdings'>þ<span style='font-family:宋体'>oþ</span></span> <font face="Wingdings"><b>¨</b></font> <span style='font-family:"Wingdings 2"'>R£</span> \uf0fe`,
    '☑oþ **☐** ☑☐ ☑',
  ],
  ['<math><msup><mi>x</mi><mn>2</mn></msup></math>', 'x^2'],
  [
    [
      '<p>x</p>',
      "<p class=MsoListParagraph><span style='font-family:Symbol'>·<span>&nbsp; </span></span>a</p>",
      "<p style='mso-list:l0 level2 lfo1'><![if !supportLists]><span style='mso-list:Ignore'>3.<span>&nbsp; </span></span><![endif]>b</p>",
      "<p class=MsoListParagraph><span style='mso-list:Ignore'>l<span>&nbsp; </span></span>c</p>",
      '<p class=MsoListParagraph><span>d</span></p>',
    ].join('\n'),
    'x\n\n- a\n  3. b\n- c\n\nd',
  ],
  ['<div class="highlight-source-js"><pre>a &lt; b</pre></div>', '```js\na < b\n```'],
  ['<table><tr><td>a|b<td><p>c<p>d<tr><td>e</table>', '| a\\|b | c<br>d |\n| --- | --- |\n| e |   |'],
  [
    '<table><caption>t</caption><tr><th colspan="2">a<th>b<tr><td rowspan="2">c<td>d<tr><td>e</table>',
    't\n\n| a |   | b |\n| --- | --- | --- |\n| c | d |   |\n|   | e |   |',
  ],
  [
    '<table><tr><td>a<td><h2>b</h2>c<table><tr><td><h3>d</h3><td>e</table></table>',
    'a\n\n## b\n\nc\n\n| d | e |\n| --- | --- |',
  ],
  [
    '<table><tr><td class="gutter"><pre><span>1</span><br><span>2</span></pre><td><pre>a:\n  b</pre></table>',
    '```\na:\n  b\n```',
  ],
  ['式 <script type="math/tex">x^2</script>', '式 $x^2$'],
  ['a<table><tr><td> </table>', 'a'],
  [
    '<a href="b.html">a</a> <a href="javascript:x">b</a> <a href="HTTPS://c">c</a> <a href="#d">d</a>',
    'a b [c](HTTPS://c) d',
  ],
  [
    '<x-a><template shadowrootmode="open"><h2>a</h2><x-b><template shadowrootmode="open"><slot name="t">x</slot><slot></slot></template><p slot="t"><slot>y</slot></p><p>c</p></x-b></template>b</x-a><template>z</template>',
    '## a\n\nb\n\nc',
  ],
  ['<x-a><template shadowmode="open"><p>a<slot name="t"> b</slot></template>c</x-a>', 'a b\n\nc'],
  ['<iframe srcdoc="&lt;b&gt;a&lt;/b&gt;"></iframe><iframe src="https://a/b"></iframe>', '**a**'],
  ['<img src="c.png" data-src="https://a/640?wx_fmt=png">', '![](https://a/640?wx_fmt=png)'],
  [
    '<img src="data:image/gif;base64,AA" data-src="https://a/b.png"><img src="c.png"><img>',
    '![](https://a/b.png)［图片］',
  ],
])('converts %s', async (html, markdown) => {
  // Compares the whole string, so a surplus blank line or a newline at the end fails as well.
  expect(await convert(html)).toBe(markdown);
});

// The title holds one space, which counts as missing. The heading then serves as the title and
// still stays in the text.
it('finds the charset, and takes a heading for a missing title', async () => {
  const head = '<meta http-equiv="Content-Type" content="text/html; charset=big5"><title> </title><h1>';
  // The bytes a7 41 are the one character 你 in Big5. The head is plain ASCII, so the charset can
  // be found in it before anything is decoded.
  const html = decodeHtml(Buffer.concat([Buffer.from(head), Buffer.from('a741', 'hex')]));
  expect(await htmlToMarkdown(html, { budget: new ImageBudget() })).toEqual({
    title: '你',
    markdown: '# 你',
  });
});

// MENU, SIDE and FOOT mark what stands around the text, and each case tells which of them survive.
describe('the surroundings of a page', () => {
  // The sentence has 51 characters with its last space, so a paragraph has 204: one makes the
  // short page, three give 612 and five give 1020.
  const paragraphs = (count: number) =>
    `<p>${'A sentence of the text, with commas, that goes on. '.repeat(4)}</p>`.repeat(count);
  // The three surroundings are marked differently: `nav` and `footer` by their tag, the side bar
  // only by its class. That is why SIDE alone is left where the page is cut by tags.
  const page = (body: string) =>
    `<body><nav>MENU</nav>${body}<div class="sidebar"><a href="/s">SIDE</a></div><footer>FOOT</footer>`;
  // Two footers of 20 notices with 34 characters each make 1360 characters, against 612 in the
  // three paragraphs of the article. The article is then under a third of the text.
  const notices = `<footer>${'<p>© Example Ltd, all rights reserved</p>'.repeat(20)}</footer>`.repeat(2);

  // A row gives the name, the page, `preferArticle` and the markers left, in the order of the
  // page. The second and third rows have the same page and differ only in `preferArticle`.
  it.each([
    ['stay on a short page', page(paragraphs(1)), true, 'MENU SIDE FOOT'],
    ['go around an article', page(`<article>${paragraphs(5)}</article>`), true, ''],
    ['stay in a book', page(`<article>${paragraphs(5)}</article>`), false, 'MENU SIDE FOOT'],
    [
      'go by their tags when the article is a small part',
      page(`<article>${paragraphs(3)}</article>${notices}`),
      true,
      'SIDE',
    ],
    [
      'stay in what a word processor saved',
      `<html xmlns:o="urn:schemas-microsoft-com:office:office">${page(`<article>${paragraphs(5)}</article>`)}`,
      true,
      'MENU SIDE FOOT',
    ],
    [
      'are none in notes that another program exported',
      `<body><div class="sidebar">SIDE</div><article>${paragraphs(5)}</article><div class="footer">FOOT</div>`,
      true,
      'SIDE FOOT',
    ],
    [
      'stay in what was exported here',
      `<div class="export-root">${page(`<article>${paragraphs(5)}</article>`)}</div>`,
      true,
      'MENU SIDE FOOT',
    ],
  ])('%s', async (_name, html, preferArticle, left) => {
    const markdown = await convert(html, { preferArticle });
    // Without this, an empty result would pass the row that expects no marker.
    expect(markdown).toContain('A sentence');
    // `match` gives null when nothing is found, hence the empty array. Repeats are kept, so a
    // marker that came out twice would fail.
    expect((markdown.match(/MENU|SIDE|FOOT/g) ?? []).join(' ')).toBe(left);
  });
});

it('reads images from this computer, and only for a page that lies on it', async () => {
  const baseDir = mkdtempSync(path.join(tmpdir(), 'zezar-page-'));
  // Registered before anything is checked, so the folder goes away also when an expectation fails.
  onTestFinished(() => rmSync(baseDir, { recursive: true }));
  // The space and the character outside ASCII make the address differ from the file name: the page
  // has to write `%20` where the disk has a space.
  const file = path.join(baseDir, '图 1.png');
  // These bytes are no picture. The type comes from the extension alone, which is enough for a
  // file with a known one.
  const bytes = Buffer.alloc(3000, 7);
  writeFileSync(file, bytes);
  writeFileSync(path.join(baseDir, 'secret.key'), 'x');
  const images = (...sources: string[]) => sources.map((source) => `<img src="${source}">`).join('');
  const url = `data:image/png;base64,${bytes.toString('base64')}`;

  // The same file in three spellings: relative with an escape and a query, as an absolute path,
  // and as a file URL.
  const known = images('图%201.png?v=1', file, pathToFileURL(file).href);
  // The fourth image is a data URL already and stays as it is, so all four come out alike.
  expect(await convert(known + images(url), { baseDir })).toBe(`![](${url})`.repeat(4));
  // Without `baseDir` nothing is looked up on the disk, and none of the three spellings is an
  // address that a note can show.
  expect(await convert(known)).toBe('［图片］'.repeat(3));
  // Three ways to fail: a file that is no picture, a file that does not exist, and the absolute
  // path with one more slash in front. Each leaves the placeholder and the conversion goes on.
  expect(await convert(images('secret.key', 'missing.png', `/${file}`), { baseDir })).toBe(
    '［图片］'.repeat(3),
  );
});

it('knows pictures without an extension by their first bytes, inside of the folder', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-page-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  // The page lies one level down, so that `../640` is a real file that is still outside of its
  // folder.
  const baseDir = path.join(folder, 'page');
  mkdirSync(baseDir);
  // ff d8 ff opens a JPEG, so these four bytes are enough to be recognised.
  const jpeg = Buffer.from('ffd8ffe0', 'hex');
  // `b.jpg!w700` has the extension `.jpg!w700`, which names no type, so it depends on its bytes
  // just as the names without a dot do.
  for (const name of ['../640', '640(1)', 'b.jpg!w700']) writeFileSync(path.join(baseDir, name), jpeg);
  writeFileSync(path.join(baseDir, 'key'), 'secret');
  // The target is relative to the place of the link, so it leads to the JPEG outside. The link
  // itself lies inside, and only its resolved path gives it away.
  symlinkSync('../640', path.join(baseDir, 'link'));
  const images = ['640(1)', 'b.jpg!w700', 'key', 'link', '../640'].map((source) => `<img src="${source}">`);
  const url = `data:image/jpeg;base64,${jpeg.toString('base64')}`;
  // The first two are shown. `key` has no bytes of a picture, and `link` and `../640` end outside
  // of the folder.
  expect(await convert(images.join(''), { baseDir })).toBe(`![](${url})![](${url})${'［图片］'.repeat(3)}`);
});

describe('the frames of a page from the disk', () => {
  // A paragraph has 30 characters with either word, as both have two. So 4 paragraphs make 120
  // characters, 20 make 600 and 40 make 1200.
  const prose = (count: number, word = '通知') =>
    `<p>${word}：各单位应于一月十日前报送决算报表，并附说明，逾期不候。</p>`.repeat(count);
  // Browsers put this comment into a page that they save. It tells from which site a file came,
  // although all files lie in the same folder. The number stays the same for each address, so no
  // case here rests on it.
  const saved = (address: string, body: string) =>
    `<!DOCTYPE html>\n<!-- saved from url=(0020)${address} -->\n<html><body>${body}</body></html>`;
  const frame = '<iframe src="./页 1_files/a.html"></iframe>';
  // 100 links of six characters give 600, as many as `prose(20)`. The amount of text is the same,
  // but here all of it is link text.
  const menu = '<ul><li><a href="https://oa.cn/x">某某管理栏目</a></ul>'.repeat(100);

  /** Answers which of the words are left. */
  async function read(page: string, files: Readonly<Record<string, string>>, words: RegExp): Promise<string> {
    // `page` lies inside of the temporary folder, so a file named `../outside.html` is still
    // removed with the rest.
    const folder = mkdtempSync(path.join(tmpdir(), 'zezar-frames-'));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    const baseDir = path.join(folder, 'page');
    mkdirSync(path.join(baseDir, '页 1_files'), { recursive: true });
    for (const [name, text] of Object.entries(files)) writeFileSync(path.join(baseDir, name), text);
    // Seen from the folder of the frames, this leads to `outside.html` beside `page`. Where a case
    // writes no such file the link leads nowhere, which does not hinder its creation.
    symlinkSync('../../outside.html', path.join(baseDir, '页 1_files/link.html'));
    const markdown = await convert(saved('https://oa.cn/', page), { baseDir });
    // Each word is given once, in the order of its first appearance. `words` needs the `g` flag,
    // or only the first match would be seen. No match gives null, which makes an empty set and an
    // empty string.
    return [...new Set(markdown.match(words))].join(' ');
  }

  // A row gives the name, the page, the site of the frame, the text of the frame and the words
  // left. The page itself is from `oa.cn` throughout. With a menu, 600 characters in the frame
  // replace it, while a frame of two characters is added below. With an article of 600 characters,
  // 120 from the same site are added, but 1200 from `b.com` are dropped.
  it.each([
    ['are the page where it has only a menu', menu + frame, 'oa.cn', prose(20), '通知'],
    ['stay below a menu, however short', menu + frame, 'oa.cn', '<p>通知</p>', '栏目 通知'],
    ['stand behind an article', prose(20, '新闻') + frame, 'oa.cn', prose(4), '新闻 通知'],
    ['are no comments from another site', prose(20, '新闻') + frame, 'b.com', prose(40), '新闻'],
    ['nor below a short text', prose(4, '新闻') + frame, 'b.com', prose(40), '新闻'],
    ['can come from another site to a menu', menu + frame, 'b.com', prose(20), '通知'],
    [
      'can come from any computer of a company',
      `<p>新闻</p>${frame}`,
      '10.0.0.5',
      '<p>通知</p>',
      '新闻 通知',
    ],
    ['are no advertisement', `<p>新闻</p>${frame}`, 'b.com', '<p>通知</p>', '新闻'],
    [
      'are no log-in',
      `<p>新闻</p>${frame}`,
      'oa.cn',
      '<p>登录</p><input type="password"><p>通知</p>',
      '新闻',
    ],
    [
      'are no advertisement of the site itself',
      `<p>新闻</p>${frame}`,
      'oa.cn',
      '<a href="https://b.com"><img src="a.png"></a>通知',
      '新闻',
    ],
    ['are seen', frame.replace('src', 'style="display: none" src'), 'oa.cn', prose(9), ''],
    ['lead to a film', frame, 'player.bilibili.com', prose(9), '视频'],
  ])('%s', async (_what, page, site, text, left) => {
    const files = { '页 1_files/a.html': saved(`https://${site}/a`, text) };
    // The pattern has the words of all rows, so a word that a row does not expect makes it fail.
    expect(await read(page, files, /通知|新闻|栏目|视频/g)).toBe(left);
  });

  it('are known for a film by what their page says, where the browser noted nothing', async () => {
    // Written without `saved`, so the canonical link is all that tells where this page came from.
    const film = '<link rel="canonical" href="https://www.youtube.com/watch?v=1"><p>通知</p>';
    expect(await read(frame, { '页 1_files/a.html': film }, /通知|视频/g)).toBe('视频');
  });

  it('are an advertisement also where many sites share the end of their names', async () => {
    // Answers each address with the same page and names that address as its base, so only the two
    // hosts decide.
    const findPage = async (base: string) => ({ html: '<p>通知</p>', base });
    const page = '<p>新闻</p><iframe src="https://b.com.cn/a"></iframe>';
    const from = (base: string) => convert(page, { inner: { base, findPage } });
    expect(await from('https://oa.com.cn/')).toBe('新闻');
    expect(await from('https://www.b.com.cn/')).toBe('新闻\n\n通知');
  });

  it('do no harm when they are damaged', async () => {
    // The finder for the disk turns its own errors into undefined, so a rejection can be tried
    // only with a finder passed as `inner`. The frame is then left out and the page around it
    // remains.
    const inner = { base: 'https://oa.cn/', findPage: () => Promise.reject(new RangeError()) };
    expect(await convert(`<p>新闻</p>${frame}`, { inner })).toBe('新闻');
  });

  it('bring their pictures, end where they frame each other, and never lead out of the folder', async () => {
    // Both `a.html` and `b.html` frame this whole list, themselves included, so reading has to
    // stop at pages that are already open. The others are a link out of the folder, a path out of
    // it, a file that is no HTML and one that does not exist.
    const others = ['a.html', 'b.html', 'link.html', '../../outside.html', 'key.txt', 'c.html'];
    const frames = others.map((source) => `<iframe src="${source}"></iframe>`).join('');
    const files = {
      '../outside.html': 'SECRET',
      '页 1_files/key.txt': 'SECRET',
      '页 1_files/a.html': `ONE${frames}<img src="d.png">`,
      '页 1_files/b.html': `TWO${frames}`,
      '页 1_files/d.png': 'x',
    };
    // SECRET stands in the files that must not be read, so its absence shows that the link, the
    // path and the text file were refused. The picture comes last because it stands behind the
    // frames in `a.html`.
    expect(await read(frame, files, /SECRET|ONE|TWO|data:image.png/g)).toBe('ONE TWO data:image/png');
  });
});

describe('a web archive', () => {
  // A part is its headers, an empty line and its body. MIME ends its lines with CRLF, so all
  // newlines are replaced, also those inside of bodies: `AQ\nID` becomes base64 that is broken by
  // a CRLF.
  const archive = (...parts: string[]) =>
    Buffer.from(
      `Content-Type: multipart/related;\n\tboundary="B"\n\n${parts.map((part) => `--B\n${part}\n`).join('')}--B--\n`.replaceAll(
        '\n',
        '\r\n',
      ),
    );

  it('is read with its charset and its images, each counted once', async () => {
    const budget = new ImageBudget();
    const bytes = archive(
      'Content-Type: text/html; charset="gbk"\nContent-Location: https://a/b/c\nContent-Transfer-Encoding: Quoted-Printable\n\n' +
        '=C4=\n=e3<img src=3D"../1.png"><img src="/1.png"><img src="cid:two"><img src="3.png"><img src="http://d/4">',
      'Content-Type: image/png\nContent-Location: https://a/1.png\nContent-Transfer-Encoding: base64\n\nAQ\nID',
      'Content-Type: image/gif\nContent-ID: <two>\n\nabc',
    );
    const first = '![](data:image/png;base64,AQID)';
    expect((await mhtToMarkdown(bytes, { budget })).markdown).toBe(
      `你${first}${first}![](data:image/gif;base64,YWJj)［图片］![](http://d/4)`,
    );
    expect(budget).toMatchObject({ total: 6, skipped: 1 });
  });

  it('has of each picture only what its browser has chosen', async () => {
    // The archive holds only `2.png`, so the other sources find nothing. Its type says nothing of
    // a picture, but `/9j/` stands for ff d8 ff, so it comes out as a JPEG in spite of its name.
    const bytes = archive(
      'Content-Type: text/html\nContent-Location: https://a.cn/\n\n' +
        '<picture><source srcset="/1.png 1x,/2.png 2x"><img src="https://a.cn/0.png"></picture>',
      'Content-Type: application/octet-stream\nContent-Location: https://a.cn/2.png\nContent-Transfer-Encoding: base64\n\n/9j/',
    );
    const { markdown } = await mhtToMarkdown(bytes, { budget: new ImageBudget() });
    expect(markdown).toBe('![](data:image/jpeg;base64,/9j/)');
  });

  it('has the pages of its frames, with their own pictures', async () => {
    const bytes = archive(
      'Content-Type: text/html\nContent-Location: https://a.cn/\n\n<frameset><frame src="cid:m@x"><frame src="b/c.htm"><noframes>x</noframes></frameset>',
      'Content-Type: text/html\nContent-ID: <m@x>\n\n<p>a',
      'Content-Type: text/html\nContent-Location: https://a.cn/b/c.htm\n\n<p>b<img src="1.png">',
      'Content-Type: image/png\nContent-Location: https://a.cn/b/1.png\nContent-Transfer-Encoding: base64\n\nAQID',
    );
    const { markdown } = await mhtToMarkdown(bytes, { budget: new ImageBudget() });
    expect(markdown).toBe('a\n\nb![](data:image/png;base64,AQID)');
  });

  it('has all sheets of a workbook, in place of its tabs', async () => {
    const names = ['一月', 'A&amp;B'].map(
      (name, at) => `<x:Name>${name}</x:Name><x:WorksheetSource HRef="a.files/${at}.htm"/>`,
    );
    // The last link has no target and must not become a sheet.
    const links = ['href="a.files/0.htm"', 'href="a.files/1.htm"', ''].map(
      (to) => `<link id="shLink" ${to}>`,
    );
    const place = 'Content-Type: text/html\nContent-Location: file:///C:/x/a';
    // The frames show only the first sheet and the tabs, so the second can be reached only through
    // the links. Each table holds the name of its file, which shows what was read.
    const bytes = archive(
      `${place}.htm\n\n<html><head>${links.join('')}<!--[if gte mso 9]>${names.join('')}<![endif]--></head><frameset><frame src="a.files/0.htm"><frame src="a.files/tabs.htm"></frameset></html>`,
      ...['0', '1', 'tabs'].map(
        (name) => `${place}.files/${name}.htm\n\n<table><tr><td>${name}<td>x</table>`,
      ),
    );
    const { markdown } = await mhtToMarkdown(bytes, { budget: new ImageBudget() });
    expect(markdown).toBe('## 一月\n\n| 0 | x |\n| --- | --- |\n\n## A&B\n\n| 1 | x |\n| --- | --- |');
  });

  it('is read when its page lies in a part of its own', async () => {
    // The page lies one level deeper than its image. `mhtToMarkdown` searches a single list, so
    // the inner parts have to be in it beside the outer ones. The plain text comes first and is
    // passed over.
    const bytes = archive(
      'Content-Type: multipart/alternative; boundary="I"\n\n--I\nContent-Type: text/plain\n\na\n--I\nContent-Type: text/html\n\n<b>a</b><img src="cid:1">\n--I--',
      'Content-Type: image/png\nContent-ID: <1>\nContent-Transfer-Encoding: base64\n\nAQID',
    );
    const { markdown } = await mhtToMarkdown(bytes, { budget: new ImageBudget() });
    expect(markdown).toBe('**a**![](data:image/png;base64,AQID)');
  });

  // The first has no boundary and so no parts; the second has a part, but none of type
  // `text/html`.
  it.each([
    [Buffer.from('MIME-Version: 1.0\n\na'), '不是有效的 MHT 文件'],
    [archive('Content-Type: text/css\n\na'), 'MHT 文件里没有网页内容'],
  ])('is refused without parts or without a page', async (bytes, message) => {
    await expect(mhtToMarkdown(bytes, { budget: new ImageBudget() })).rejects.toThrow(message);
  });
});
