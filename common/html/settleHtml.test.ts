/*
 * Feeds small pieces of HTML to `settleHtml` and compares what is left in the body. Each case goes
 * through `settle`, which parses the text into a document of its own, changes that document in
 * place and hands back its markup, so no case depends on another. The first table compares whole
 * results and settles them a second time, and the second asks whether a picture survives. The
 * remaining cases deal with boxes that wait for a picture and with formulas typed between dollar
 * signs, which depend on an option or on a script in the page.
 */
import { JSDOM } from 'jsdom';
import { expect, it } from 'vitest';
import { writeFields } from './fields';
import { drawAlone } from './media';
import { type SettleOptions, settleHtml } from './settleHtml';

/**
 * Takes the content of a body, not a whole page. `options` is spread last, so a case can replace
 * the maker or the drawing function as well as add a setting. No case passes `base`, so
 * `settleAddresses` is skipped and `unlinkPlaces` runs. That is the branch for a page whose own
 * address is not known.
 */
function settle(html: string, options?: Partial<SettleOptions>): string {
  // The parser completes what the HTML leaves out, which is why expected tables have a `<tbody>`
  // that their input lacks. jsdom runs no scripts unless told to. A `<script src="mathjax.js">`
  // therefore loads nothing and is just a mark in the page, and the content of a `<noscript>`
  // arrives as elements instead of text.
  const { document } = new JSDOM(`<body>${html}`).window;
  // One document is both the page and the maker, so new elements belong to the tree they are put
  // into. The function given to `drawAlone` answers with the name of a node. A case with a drawing
  // can thus check that an `<img>` takes its place, but not what the picture looks like.
  settleHtml(document, { document, draw: drawAlone(({ nodeName }) => nodeName), ...options });
  // Has to come after `settleHtml`, because `settleChoices` looks for `input` elements and copies
  // their state into the `checked` attribute. Take the form with a hidden ticked box before an
  // empty `<i>` and 甲: `findNext` passes the empty `<i>`, finds the text, and the box stays, to
  // end as ☑. The box with the id `m` has just a label with a `sr-only` part beside it.
  // `isWording` refuses that, so the box is removed and no sign is written for it.
  writeFields(document, document);
  // Serialising decides how expected strings must be spelt: a no-break space comes out as `&nbsp;`
  // and an ampersand as `&amp;`, while ordinary spaces and line ends stay as they are.
  return document.body?.innerHTML ?? '';
}

/**
 * Satisfies both `keepsLines` and `CODE_FONT`, so the words have to decide whether a box is a
 * listing. "npm install\nnpm start" has 0 lines with signs and 0 that begin like prose, and 0 >= 0
 * makes it code. "Dear Anna\nsee you" has 0 against 1 and stays text. "a_b\n c" has signs in both
 * lines, but the `input` in its box makes it text all the same.
 */
const TYPED = 'font-family: monospace; white-space: pre-wrap';
/**
 * Fills `src` while the address of the real picture waits elsewhere: in `data-src`, or in the
 * `<noscript>` behind the image. The expected pattern asks for the waiting addresses, in the order
 * of the page.
 */
const STAND_IN = 'data:image/gif;base64,R0';
/**
 * The shape that settled code is expected to have. An empty language makes the `&&` yield an empty
 * string, so there is no `class` at all: `code('a')` gives `<pre><code>a</code></pre>`, and
 * `code('a', 'js')` adds `class="language-js"`. The text goes in unescaped, so it must be written
 * as `innerHTML` would give it.
 */
const code = (text: string, language = '') =>
  `<pre><code${language && ` class="language-${language}"`}>${text}</code></pre>`;

// Each row has a name, the HTML and what must come out. Many rows pair something that changes with
// something similar that must not, so an edit to one rule can break the second half of a row. In
// the row about a page written on several lines, the line end between `<b>` and `<i>` becomes a
// `<br>`, since neither neighbour ends a line. The one at the start of the `div` and those beside
// the `<img>` stay as they are, because `standsAlone` holds for the box and for the picture.
it.each([
  [
    'pictures that wait for a reader',
    `<img src="${STAND_IN}" data-src="//a.cn/1.jpg"><picture><source data-srcset="https://a.cn/2.webp 1x, https://a.cn/3.webp 2x"><img></picture><img class="lazy" src="${STAND_IN}"><noscript><img src="https://a.cn/4.jpg"></noscript>`,
    /https:\/\/a.cn\/1.jpg.*https:\/\/a.cn\/3.webp.*https:\/\/a.cn\/4.jpg/,
  ],
  [
    'photos that a click enlarges, and no signs of buttons',
    '<button><img src="a.jpg" style="width:640px"></button><button><img src="b.png" width="24">甲</button><button><img src="a.jpg?w=416" width="416"></button>',
    '<img src="a.jpg" style="width:640px">',
  ],
  [
    'hidden parts, but no tabs and rows that unfold',
    '<p>甲<b hidden>藏</b></p><div class="menu" style="display: none">藏</div><ul><li>1</li><li hidden>2</li></ul><div role="tablist"><button role="tab" id="b">乙</button></div><div role="tabpanel">3</div><div role="tabpanel" aria-labelledby="b" hidden>4</div>',
    '<p>甲</p><ul><li>1</li><li>2</li></ul><div role="tabpanel">3</div><div role="tabpanel" aria-labelledby="b"><p><strong>乙</strong></p>4</div>',
  ],
  [
    'what was chosen, though the page draws the boxes itself',
    '<form><label><input type="checkbox" hidden checked><i></i>甲</label> <input type="radio" style="display:none">乙</form><input type="checkbox" id="m"><label for="m"><b class="sr-only">菜单</b></label>',
    '<form><label>☑ <i></i>甲</label> ○乙</form><label for="m"></label>',
  ],
  [
    'a whole text that waits for a script',
    `<div id="text" style="display:none">${'正文。'.repeat(9)}</div>载入中`,
    `<div id="text">${'正文。'.repeat(9)}</div>载入中`,
  ],
  [
    'code with numbers, colours and a button',
    '<div class="highlight language-js"><pre><span>let</span> a;<button>复制</button>\n<b>b</b>()</pre><p class="line-numbers-wrapper">1<br>2</p></div><table><tr><td class="gutter">1<br>2</td><td class="code"><div>c</div><div>&nbsp;d</div></td></tr></table>',
    `<div class="highlight language-js">${code('let a;\nb()', 'js')}</div>${code('c\n d')}`,
  ],
  [
    'code whose lines are items, boxes or parted by breaks',
    '<div class="blockcode"><ol><li>a:<br></li><li>&nbsp;b</li></ol><em>复制代码</em></div><div class="fragment"><div class="line"><span class="lineno">1</span>c</div>\n<div class="line"> d</div></div><div><code>e<br>\n&nbsp;f</code></div><p>甲 <b><code>g<br>h</code></b></p><p><code>i<br></code></p><div class="fragment"><h3>周一</h3><div class="line">9 点</div></div>',
    `${code('a:\n b')}${code('c\n d')}<div>${code('e\n f')}</div><p>甲 <b><code>g<br>h</code></b></p><p><code>i</code><br></p><div class="fragment"><h3>周一</h3><div class="line">9 点</div></div>`,
  ],
  [
    'code that a table counts in a `code` alone, and that an editor draws',
    '<div class="language-ini highlighter-rouge"><div><code><table><tr><td><pre class="lineno">1\n2\n</pre></td><td><pre>a\nb\n</pre></td></tr></table></code></div></div><div class="cm-editor"><div class="cm-gutters"><div>1</div></div><div class="cm-line">c</div><div class="cm-line"> d</div></div>',
    `<div class="language-ini highlighter-rouge"><div>${code('a\nb', 'ini')}</div></div>${code('c\n d')}`,
  ],
  [
    'code without the buttons and the language beside it, but with what is said of it',
    '<div><a><img src="c.gif" alt="复制代码"></a></div><pre class="lang-css">a {}</pre><div>CSS <i>Copy</i></div><div>Copy this:</div><pre><code class="copyable">b <i>copy</i><b class="copy-btn">复制代码</b></code></pre><div><img src="d.png"></div>',
    `${code('a {}', 'css')}<div>Copy this:</div>${code('b copy')}<div><img src="d.png"></div>`,
  ],
  [
    'code beside a button that is a picture',
    '<pre><code class="language-sql">select 1\nfrom a</code><div><span><img src="more.png" alt=""></span></div></pre>',
    code('select 1\nfrom a', 'sql'),
  ],
  [
    'code beside a drawing of what it says',
    '<pre><code>a\nb</code><svg viewBox="0 0 99 99"><text fill="red">图</text><style></style></svg></pre>',
    /^<div><pre><code>a\nb<\/code><\/pre><img [^>]*><\/div>$/,
  ],
  [
    'all lines of code with a picture in it',
    '<pre><code>a\nb<img src="a.png"><i>c\nd</i></code></pre>',
    '<div>a<br>b<img src="a.png"><i>c<br>d</i></div>',
  ],
  [
    'lines that only a style keeps apart, as code where they are set so',
    '<div style="white-space: pre; font-family: Menlo, monospace"><b>if</b> a:\n  b()</div><p style="white-space: pre-wrap">甲<i>乙\n丙</i>\n丁<b style="white-space: normal">戊\n己</b></p>',
    `<div style="white-space: pre; font-family: Menlo, monospace">${code('if a:\n  b()')}</div><p style="white-space: pre-wrap">甲<i>乙<br>丙</i><br>丁<b style="white-space: normal">戊\n己</b></p>`,
  ],
  [
    'breaks that end a bold part, a link, or one within the other',
    '<p><b>甲<br><!-- --></b>乙<a href="https://a.cn/"><i>丙<br></i> <br></a>丁</p>',
    '<p><b>甲<!-- --></b><br>乙<a href="https://a.cn/"><i>丙</i></a><br> <br>丁</p>',
  ],
  [
    'what indents a line, behind the break that ends a bold part',
    '<p><b>甲<br>　　</b>乙</p><div style="white-space: pre"><i>a:\n  </i>b</div><i style="white-space: pre">a:\n  </i>b',
    '<p><b>甲</b><br>　　乙</p><div style="white-space: pre"><i>a:</i><br>  b</div><i style="white-space: pre">a:</i><br>&nbsp;&nbsp;b',
  ],
  [
    'formulas as they are written, where lines end as in the text of the page',
    '<p style="white-space: pre-wrap">甲<math><annotation encoding="application/x-tex">\\pi\nr</annotation></math></p>',
    '<p style="white-space: pre-wrap">甲<math><annotation encoding="application/x-tex">\\pi\nr</annotation></math></p>',
  ],
  [
    'pictures below code in the same block',
    '<pre><code>a()</code><figure><img src="a.png"><figcaption>图</figcaption></figure></pre>',
    `<div>${code('a()')}<figure><img src="a.png"><figcaption>图</figcaption></figure></div>`,
  ],
  [
    'pictures among lines of code',
    '<pre><code>a</code>\n<img src="a.png">\n<code>b</code></pre>',
    '<div><code>a</code><br><img src="a.png"><br><code>b</code></div>',
  ],
  [
    "text in a typewriter's font as text",
    `<h2 style="${TYPED}">甲\n乙</h2><p style="${TYPED}">No <b>doors</b>.\nTwo (or more) huts.</p><div style="${TYPED}"><input type="checkbox" checked="">a_b\n c</div>`,
    `<h2 style="${TYPED}">甲 乙</h2><p style="${TYPED}">No <b>doors</b>.<br>Two (or more) huts.</p><div style="${TYPED}">☑ a_b<br> c</div>`,
  ],
  [
    'short commands in a font for code, and no letter in it',
    `<div style="${TYPED}">npm install\nnpm start</div><div style="${TYPED}">Dear Anna\nsee you</div>`,
    `<div style="${TYPED}">${code('npm install\nnpm start')}</div><div style="${TYPED}">Dear Anna<br>see you</div>`,
  ],
  [
    'code in a box that is named so',
    '<code class="language-sh" style="display: block; white-space: pre">npm ci\nnpm test</code><div style="white-space: pre"><code>a\nb</code></div>',
    `${code('npm ci\nnpm test', 'sh')}<div style="white-space: pre">${code('a\nb')}</div>`,
  ],
  [
    'no line where only the page is written on several',
    '<div style="white-space: pre-wrap">\n<b>甲</b>\n<i>乙</i>\n<img src="a.png">\n<i>丙</i></div>',
    '<div style="white-space: pre-wrap">\n<b>甲</b><br><i>乙</i>\n<img src="a.png">\n<i>丙</i></div>',
  ],
  [
    'formulas of every kind',
    '<i data-tex="a"></i><i data-tex="\\begingroup"></i><span class="katex"><math><annotation encoding="application/x-tex">b</annotation></math><span aria-hidden="true">b</span></span><mjx-container display="true"><mjx-math aria-hidden="true">c</mjx-math><mjx-assistive-mml><math><msup><mi>c</mi><mn>2</mn></msup></math></mjx-assistive-mml></mjx-container>',
    '<math><annotation encoding="application/x-tex">a</annotation></math><math><annotation encoding="application/x-tex">b</annotation></math><div>c^2</div>',
  ],
  [
    'all words around a formula, though browsers copy every style',
    '<div style="text-transform: none"><p style="float: none">甲 <math><mi>x</mi></math></p></div><p style="display:none">乙 <math><mi>y</mi></math></p><p>丙</p>',
    '<div style="text-transform: none"><p style="float: none">甲 <span>x</span></p></div><p>丙</p>',
  ],
  [
    'the lists of online documents',
    '<div><ul class="list-bullet1"><li>1</li></ul></div><div><ul class="list-bullet2"><li>2</li></ul></div><div><ul class="list-bullet1"><li><div>3</div></li></ul></div>',
    '<ul><li>1<ul><li>2</li></ul></li><li>3</li></ul>',
  ],
  [
    'single lists of one item each',
    '<ol><li>1</li></ol><ol><li>2</li></ol>甲<ul><li>3</li></ul>',
    '<ol start="1"><li>1</li></ol><ol start="1"><li>2</li></ol>甲<ul><li>3</li></ul>',
  ],
  [
    'code in two languages, between which one can switch',
    '<pre><input type="checkbox"><code>a</code><code>b</code></pre>',
    '<pre><code>a\nb</code></pre>',
  ],
  [
    'the posts of an old forum, each of which is a table',
    '<table id="post7"><tr><td>2020-02-11</td><td>#1</td></tr><tr><td>小王</td><td id="td_post_7"><p>a</p></td></tr></table>',
    '<div>2020-02-11</div><div>#1</div><div>小王</div><div id="td_post_7"><p>a</p></div>',
  ],
  [
    'tables that arrange a mail around one of values',
    '<table><tr><td><p>a</p><table><tr><td>b</td><td>c</td></tr></table></td></tr></table>',
    '<div><p>a</p><table><tbody><tr><td>b</td><td>c</td></tr></tbody></table></div>',
  ],
  [
    'cells of a spreadsheet beside an empty one, but a remark beside its icon as text',
    '<table><tr><td rowspan="2"></td><td>a</td><td>b</td></tr><tr><td>c</td><td>d</td></tr></table><table><tr><td rowspan="2"><img src="/i.png"></td><th>注意</th></tr><tr><td>e</td></tr></table>',
    '<table><tbody><tr><td rowspan="2"></td><td>a</td><td>b</td></tr><tr><td>c</td><td>d</td></tr></tbody></table><div><img src="/i.png"></div><div>注意</div><div>e</div>',
  ],
  [
    'lines that a style makes, and what stands side by side in one',
    '<p><b style="display:block">1</b><a style="display: flex">2</a></p><div style="display:flex"><i>3</i><i>4</i></div><div style="display:flex"><i>¥</i><i>9</i><i>.50</i></div><x-y style="display:table-row">5</x-y><p>甲<i style="display:inline-flex"><i style="display:block">6</i></i>乙<b style="float:left;display:block">7</b></p>',
    '<p><b style="display:block">1</b><br><a style="display: flex">2</a></p><div style="display:flex"><i>3</i> <i>4</i></div><div style="display:flex"><i>¥</i><i>9</i><i>.50</i></div><x-y style="display:table-row">5</x-y><p>甲<i style="display:inline-flex"><i style="display:block">6</i></i>乙<b style="float:left;display:block">7</b></p>',
  ],
  [
    'a heading of several boxes in one line',
    '<h2><div>第一章</div><a><p>开始</p></a></h2>',
    '<h2>第一章 <a>开始</a></h2>',
  ],
  [
    'a table of values, though one has a heading and one is code',
    '<table><tr><td>甲</td><td><h3>1</h3>2</td></tr><tr><td><pre>if a:\n  b()</pre></td><td>3</td></tr></table>',
    '<table><tbody><tr><td>甲</td><td><div>1</div>2</td></tr><tr><td><code>if a:</code><br><code>&nbsp;&nbsp;b()</code></td><td>3</td></tr></tbody></table>',
  ],
  [
    'an article beside its menu, which old sites arrange by a table',
    `<table><tr><td>甲</td><td>乙</td></tr><tr><td>丙</td><td><h1>丁</h1><p>${'戊'.repeat(600)}</p></td></tr></table>`,
    `<div>甲</div><div>乙</div><div>丙</div><div><h1>丁</h1><p>${'戊'.repeat(600)}</p></div>`,
  ],
  [
    'marks of notes and what stands beside headings',
    '<h2>题<a href="#a">¶</a></h2>甲<sup><a href="#b">1</a></sup><a href="#c"><sup>2</sup></a> 10<sup>5</sup> <a href="#_Toc1">乙</a>',
    '<h2>题</h2>甲[1][2] 10^5 乙',
  ],
  [
    'marks of notes in what a browser has copied, and no way back from the notes',
    '甲<sup><a href="https://a.cn/#b">1</a></sup><p id="b">乙<a href="https://a.cn/#a">↩︎</a><a href="#a">↩<sup>2</sup></a> <a href="https://a.cn/#c">#12</a><a href="#e"><code>^</code></a></p><table><tr><td>丙<td><a href="#d">↑</a></table>',
    '甲<sup><a href="https://a.cn/#b">[1]</a></sup><p id="b">乙 <a href="https://a.cn/#c">#12</a><a href="#e"><code>^</code></a></p><table><tbody><tr><td>丙</td><td><a href="#d">↑</a></td></tr></tbody></table>',
  ],
  [
    'remarks as quotations, but not in a cell, nor a whole text of such a name',
    '<div class="admonition"><p>注意</p>甲</div><div class="note"><p>丁</p></div><table><tr><td>乙</td><td><div class="admonition">丙</div></td></tr></table>',
    '<blockquote><p>注意</p>甲</blockquote><div class="note"><p>丁</p></div><table><tbody><tr><td>乙</td><td><div class="admonition">丙</div></td></tr></tbody></table>',
  ],
  [
    'a remark that a table puts beside its icon',
    '<div class="admonitionblock note"><table><tr><td class="icon"><i title="Note"></i></td><td class="content">甲</td></tr></table></div>',
    '<blockquote><div class="icon">Note</div><div class="content">甲</div></blockquote>',
  ],
  [
    'a letter that is read out as well, but all stars of a rating',
    '<span aria-hidden="true">甲</span><span>甲</span>乙 <span aria-hidden="true">★</span><span>★</span>',
    '<span aria-hidden="true">甲</span>乙 <span aria-hidden="true">★</span><span>★</span>',
  ],
  [
    'panels by the order of their tabs, but no questions with their answers',
    '<div><div role="tablist"><b role="tab">甲</b></div><div role="tabpanel">乙</div></div><div><div role="tablist"><b role="tab">丙</b><div role="tabpanel">丁</div></div></div>',
    '<div><div role="tabpanel"><p><strong>甲</strong></p>乙</div></div><div><div role="tablist"><b role="tab">丙</b><div role="tabpanel">丁</div></div></div>',
  ],
  [
    'panels to which the links above them lead, but no name twice, and no other links',
    '<ul class="nav nav-pills"><li><a href="#a">甲</a></li><li><a href="https://a.cn/#b">乙</a></li></ul><div class="tab-pane" id="a">1</div><div class="tab-pane" id="b"><h2>乙</h2>2</div><ul class="nav-tabs"><li><a href="#c">丙</a></li></ul>',
    '<div class="tab-pane" id="a"><p><strong>甲</strong></p>1</div><div class="tab-pane" id="b"><h2>乙</h2>2</div><ul class="nav-tabs"><li><a href="#c">丙</a></li></ul>',
  ],
  [
    'lists whose signs are words, but no other boxes of that name',
    '<div class="list-wrapper ordered-list"><div class="list"><div>1.</div><div>甲</div></div></div><div class="list-wrapper"><div class="list">乙</div><div>丙</div></div>',
    '<ol start="1"><li><div class="list"><div>甲</div></div></li></ol><div class="list-wrapper"><div class="list">乙</div><div>丙</div></div>',
  ],
  [
    'faces as they were typed',
    '甲<img class="emoji" src="a.png" alt=":sob:"><img src="/smilies/b.gif" alt=";-)"><img src="c.png" alt=":c"><img src="stickers.png" alt="8-pack">',
    '甲:sob:;-)<img src="c.png" alt=":c"><img src="stickers.png" alt="8-pack">',
  ],
])('shows %s', (_what, html, shown) => {
  // The result is kept because it is settled once more below and must not change. That is a real
  // demand on the steps: a `div` with `white-space: pre` that already holds `<pre><code>` counts
  // as a listing again, and `settleStyledLines` wraps its content in another `pre`, which later
  // steps have to bring back to one.
  const settled = settle(html);
  // A string must equal the whole body, so leftovers such as an empty element fail the case. A
  // pattern is for rows where some of the markup is left open, such as the attributes of a drawn
  // picture.
  if (typeof shown === 'string') expect(settled).toBe(shown);
  else expect(settled).toMatch(shown);
  // A page can pass here on its way out of the browser, and again in the core.
  expect(settle(settled)).toBe(settled);
});

// Width and height alone don't decide, so the rows come close to each other. An image of 0 by 0
// with `position: absolute` goes, but with `inset: 0` added it stays. One of 1 by 1 stays as an
// `.svg` and goes as a `.png`. For `/a?id=1` at 0 by 0, a size in the style, a `srcset` or an
// `alt` text is each enough to keep it. Whoever changes a rule in `removeSpacers` should look at
// both halves of the table.
it.each([
  ['no sizes known', 'src="a.jpg" width="0" height="0"', true],
  ['only one known', 'src="a.jpg?x=1" width="600" height="0"', true],
  ['sizes of a drawing', 'src="a.svg" width="1" height="1"', true],
  ['a site that counts by its name', 'src="https://www.stats.a.cn/a.png" width="0" height="0"', true],
  ['a box that it fills', 'src="a.jpg" width="0" height="0" style="position: absolute; inset: 0"', true],
  ['a size in the style', 'src="/a?id=1" width="0" height="0" style="width: 100%; height: auto"', true],
  ['one file for each size', 'src="/a?id=1" width="0" height="0" srcset="/a?id=2 2x"', true],
  ['words that stand for it', 'src="/a?id=1" width="0" height="0" alt="塔" style="opacity: 0"', true],
  ['a spacer', 'src="s.gif" width="40" height="1"', false],
  ['a dot', 'src="a.png" width="1" height="1"', false],
  ['a counter that is named so', 'src="https://a.cn/hit.jpg" width="0" height="0"', false],
  ['a hidden counter', 'src="a.jpg" width="0" height="0" style="position: absolute"', false],
  ['a counter that is not read out', 'src="a.jpg" width="0" height="0" aria-hidden="true"', false],
  ['a line', 'src="line.png" width="600" height="1"', false],
  ['a stand-in', 'src="img/pixel.png" width="1" height="1"', false],
  ['a counter', 'src="/open?id=1" width="1" height="1" style="border: 0; width: 1px"', false],
])('keeps pictures that a reader sees, with %s', (_what, attributes, isSeen) => {
  // Asks just for the presence of an `<img`, since its attributes may be rewritten on the way. The
  // 甲 gives the paragraph content of its own, whether the picture stays or goes.
  expect(settle(`<p>甲<img ${attributes}></p>`).includes('<img')).toBe(isSeen);
});

// Both attribute names go through the same three checks: a picture given as elements, the same
// picture given as text, and a box that waits for something else.
it.each(['data-src', 'data-mw-src'])('puts a picture into the box that waits for it, with %s', (name) => {
  // `&amp;` is the escaped form within an attribute. After parsing, this address and the one of
  // the box below are the same string, `//a.cn/thumb.php?f=1&w=2`, and so the two can be matched.
  const picture = '<img alt="塔" width="9" src="//a.cn/thumb.php?f=1&amp;w=2">';
  // The box holds nothing but a no-break space, so its attribute is the one link to the picture.
  const box = `<span class="placeholder" ${name}="//a.cn/thumb.php?f=1&amp;w=2">&nbsp;</span>`;
  // Anchored at both ends, with one tag between: neither the `<noscript>` nor the `span` may
  // remain, and the picture may not appear twice. The address must also have gained its `https:`.
  const shown = /^<a><img[^>]* src="https:\/\/a.cn\/thumb.php\?f=1&amp;w=2"[^>]*><\/a>$/;
  // The `<noscript>` comes before the box, so the picture has to be found before the step that
  // removes every `NOSCRIPT` element.
  expect(settle(`<a><noscript>${picture}</noscript>${box}</a>`)).toMatch(shown);
  // Where scripts run, the browser has the first as a text.
  const asText = picture.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
  // For the text form, ampersands are escaped before the angle brackets. The other way round,
  // `&lt;` would turn into `&amp;lt;` and the parser would not give back the markup. Here the
  // `<noscript>` holds one text node that reads like the tag, which has to be parsed before its
  // address can be compared.
  expect(settle(`<a><noscript>${asText}</noscript>${box}</a>`)).toMatch(shown);
  // Carries the same attribute, but its address differs from that of the picture beside it.
  const player = `<div ${name}="https://a.cn/player"></div>`;
  // The player must come out unchanged, and the counting picture must vanish with its `<noscript>`
  // instead of being put into the box.
  expect(settle(`<noscript><img src="https://a.cn/count"></noscript>${player}`)).toBe(player);
});

// A dollar sign counts as the mark of a formula if the option says so or if `drawsFormulas` finds
// a sign of it in the page. Either is enough for `settleHtml` to call `readTypedFormulas`.
it('reads typed formulas only where they mean some', () => {
  const html = '<p>$x$ <code>$y$</code></p>';
  // With neither the option nor a script, the text passes through untouched, dollars included.
  expect(settle(html)).toBe(html);
  const formula = '<math><annotation encoding="application/x-tex">x</annotation></math>';
  // Even with the option, what stands in `<code>` keeps its dollars, as there they are part of
  // what is quoted.
  expect(settle(html, { hasTypedFormulas: true })).toBe(`<p>${formula} <code>$y$</code></p>`);
  // Now the script is the reason to read formulas. `settleHtml` asks for it before the loop that
  // removes `SCRIPT` elements; after that loop there would be nothing left to find.
  expect(settle(`${html}<script src="mathjax.js"></script>`)).toContain(formula);
  // The doubled backslashes are JavaScript escapes, so the page has `\sum x_i` with one. The
  // second formula contains an ampersand, which matters when the results are compared.
  const [sum, lines] = ['\\sum x_i', '\\begin{align}a&=b\\end{align}'];
  // Three ways to set a formula apart: between `$$`, between `\[` and `\]`, and as a bare
  // environment without any marks around it. In `$$${sum}`, the first two dollars are text and the
  // third opens the placeholder.
  const typed = `<p>甲 $$${sum}$$ 乙 \\[${sum}\\] 丙 ${lines}。</p>`;
  // Formulas set apart carry `display="block"`, unlike the one expected for `$x$`.
  const drawn = (tex: string) =>
    `<math display="block"><annotation encoding="application/x-tex">${tex}</annotation></math>`;
  // The ampersand in `a&=b` is serialised as `&amp;`, so it is turned back before the comparison.
  // The expected text also fixes where each formula ends: the 。 behind the environment stays
  // outside it.
  expect(settle(`${typed}<script src="katex.js"></script>`).replaceAll('&amp;', '&')).toBe(
    `<p>甲 ${drawn(sum)} 乙 ${drawn(sum)} 丙 ${drawn(lines)}。</p>`,
  );
  // No brace follows these dollars, so the page really has three on either side of the n. All of
  // them must go, and the formula stays within its line: the expected markup has no `display`,
  // although `$$` around `\sum x_i` above gives a block.
  expect(settle(`<p>共 $$$n$$$ 个</p><script src="mathjax.js"></script>`)).toContain(
    `共 ${formula.replace('>x<', '>n<')} 个`,
  );
  // Two `$$` with words between them look like a pair of marks, but here each stands for itself,
  // as in a shell.
  const process = '<p>进程号 $$，如 pid=$$。</p>';
  // The option is on, so it is the content between the marks that must keep this from being read
  // as a formula.
  expect(settle(process, { hasTypedFormulas: true })).toBe(process);
});

it('reads formulas that a word processor has broken into lines, and no amounts', () => {
  // Switches reading on by the option, so that these cases don't depend on finding a script.
  const read = (html: string) => settle(html, { hasTypedFormulas: true });
  // The line end within the formula must come out as a space: `E\n= mc^2` becomes `E = mc^2`.
  expect(read('<p>质能 $E\n= mc^2$</p>')).toContain('E = mc^2</annotation>');
  // The same with `$$`, inside a `font` element. Any annotation will do, as the question is
  // whether the formula is recognised at all.
  expect(read('<p><font size="3">$$\\sum\ni$$</font></p>')).toContain('annotation');
  // The counterpart to the two above: these dollars also enclose a line end, but between them
  // stand an amount and a word, so allowing line ends in formulas must not join two prices into
  // one.
  expect(read('<p>机票 $300\n到 $500</p>')).not.toContain('annotation');
});
