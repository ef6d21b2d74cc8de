import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { decodeHtml, type HtmlOptions, htmlToMarkdown, mhtToMarkdown } from '../htmlConverter';
import { ImageBudget } from '../textUtils';

// The first conversion loads the libraries.
vi.setConfig({ testTimeout: 60_000 });

const convert = async (html: string, options?: Partial<HtmlOptions>) =>
  (await htmlToMarkdown(html, { budget: new ImageBudget(), ...options })).markdown;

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
  ['<input type="checkbox" checked>同意 <input type="checkbox">不同意', '☒同意 ☐不同意'],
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
    '<img src="data:image/gif;base64,AA" data-src="https://a/b.png"><img src="c.png"><img>',
    '![](https://a/b.png)［图片］',
  ],
])('converts %s', async (html, markdown) => {
  expect(await convert(html)).toBe(markdown);
});

it('finds the charset, and takes a heading for a missing title', async () => {
  const head = '<meta http-equiv="Content-Type" content="text/html; charset=big5"><title> </title><h1>';
  const html = decodeHtml(Buffer.concat([Buffer.from(head), Buffer.from('a741', 'hex')]));
  expect(await htmlToMarkdown(html, { budget: new ImageBudget() })).toEqual({
    title: '你',
    markdown: '# 你',
  });
});

describe('the surroundings of a page', () => {
  const paragraphs = (count: number) =>
    `<p>${'A sentence of the text, with commas, that goes on. '.repeat(4)}</p>`.repeat(count);
  const page = (body: string) =>
    `<body><nav>MENU</nav>${body}<div class="sidebar">SIDE</div><footer>FOOT</footer>`;
  const comments = `<div class="comments">${paragraphs(20)}</div>`;

  it.each([
    ['stay on a short page', page(paragraphs(1)), true, 'MENU SIDE FOOT'],
    ['go around an article', page(`<article>${paragraphs(5)}</article>`), true, ''],
    ['stay in a book', page(`<article>${paragraphs(5)}</article>`), false, 'MENU SIDE FOOT'],
    [
      'go by their tags when the article is a small part',
      page(`<article>${paragraphs(3)}</article>${comments}`),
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
    expect(markdown).toContain('A sentence');
    expect((markdown.match(/MENU|SIDE|FOOT/g) ?? []).join(' ')).toBe(left);
  });
});

it('reads images from this computer, and only for a page that lies on it', async () => {
  const baseDir = mkdtempSync(path.join(tmpdir(), 'zezar-page-'));
  onTestFinished(() => rmSync(baseDir, { recursive: true }));
  const file = path.join(baseDir, '图 1.png');
  const bytes = Buffer.alloc(3000, 7);
  writeFileSync(file, bytes);
  writeFileSync(path.join(baseDir, 'secret.key'), 'x');
  const images = (...sources: string[]) => sources.map((source) => `<img src="${source}">`).join('');
  const url = `data:image/png;base64,${bytes.toString('base64')}`;

  const known = images('图%201.png?v=1', file, pathToFileURL(file).href);
  expect(await convert(known + images(url), { baseDir })).toBe(`![](${url})`.repeat(4));
  expect(await convert(known)).toBe('［图片］'.repeat(3));
  expect(await convert(images('secret.key', 'missing.png', `/${file}`), { baseDir })).toBe(
    '［图片］'.repeat(3),
  );
});

describe('a web archive', () => {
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

  it('is read when its page lies in a part of its own', async () => {
    const bytes = archive(
      'Content-Type: multipart/alternative; boundary="I"\n\n--I\nContent-Type: text/plain\n\na\n--I\nContent-Type: text/html\n\n<b>a</b><img src="cid:1">\n--I--',
      'Content-Type: image/png\nContent-ID: <1>\nContent-Transfer-Encoding: base64\n\nAQID',
    );
    const { markdown } = await mhtToMarkdown(bytes, { budget: new ImageBudget() });
    expect(markdown).toBe('**a**![](data:image/png;base64,AQID)');
  });

  it.each([
    [Buffer.from('MIME-Version: 1.0\n\na'), '不是有效的 MHT 文件'],
    [archive('Content-Type: text/css\n\na'), 'MHT 文件里没有网页内容'],
  ])('is refused without parts or without a page', async (bytes, message) => {
    await expect(mhtToMarkdown(bytes, { budget: new ImageBudget() })).rejects.toThrow(message);
  });
});
