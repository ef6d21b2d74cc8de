// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { clipboardHtmlToMarkdown } from './clipboardHtmlToMarkdown';

/**
 * Has unquoted attributes, a head with a title and styles, and line breaks in the middle of
 * sentences. Such a break counts as one blank, hence `# Quarterly report`, and nothing of the head
 * may reach the result. The two neighbouring `b` elements must join to `**Word文档**`, since stars
 * that close and open again between them would not read as one bold run. The paragraph with just a
 * no-break space leaves no trace.
 */
const WORD_PROCESSOR = `<html><head><meta name=Generator content="x"><title>Report</title><style>p { margin: 0 }</style></head>
<body lang=ZH-CN><!--StartFragment-->
<h1>Quarterly
report<o:p></o:p></h1>
<p class=MsoNormal><b style='mso-bidi-font-weight:normal'><span lang=EN-US>Word</span></b><b><span>文档</span></b> comes with lines that end
anywhere.<o:p></o:p></p>
<p class=MsoNormal><o:p>&nbsp;</o:p></p>
<p class=MsoNormal>Next</p>
<!--EndFragment--></body></html>`;

/**
 * The `b` around everything has a normal weight, so the tag by itself must not make the text bold.
 * The inner `ul` is a child of the outer `ul` instead of an `li`, which HTML doesn't allow but
 * browsers accept; `deep` must still end up nested below `one`.
 */
const ONLINE_EDITOR =
  '<b style="font-weight:normal;" id="docs-internal-guid-1"><p><span>See <a href="https://e.com/">here</a></span></p>' +
  '<ul><li><p>one</p></li><ul><li><p>deep</p></li></ul></ul></b>';

/**
 * The anchor behind the heading holds nothing but a drawing and must leave no empty link. The `b`
 * inside `code` loses its marks, because stars would show as characters there. The class
 * `language-py` gives the fence its `py`, and both blank lines of the listing survive. The three
 * blanks before the fence are the width of `1. `; with fewer, the listing would fall out of its
 * item, and `Done` would no longer continue the list.
 */
const CODE_HOST =
  '<h2>Install</h2><a class="anchor" href="https://e.com/read#install"><svg><path d="M0"></path></svg></a>' +
  '<ol><li>Run <code>npm <b>ci</b></code>:<pre><code class="hljs language-py">def a():\n    return 1\n\n\nb = 2\n</code></pre></li>' +
  '<li>Done</li></ol>';

/**
 * Builds a list item that is no `li`: the level stands in the style of the paragraph, and its mark
 * is written out in a `span` of its own. Level 2 is expected three blanks in, below the text
 * behind `1. `. Marks that Markdown doesn't know, such as `(a)`, `3.1` or `①`, stay as words in
 * paragraphs of their own, since they would otherwise run together into one.
 */
const wordItem = (level: number, mark: string, text: string) =>
  `<p class=MsoListParagraph style='mso-list:l0 level${level} lfo1'><span style='mso-list:Ignore'>${mark}<span>&nbsp; </span></span>${text}</p>`;
/**
 * Makes a cell look like code without any `pre` or `code` in it. A table with nothing but such
 * cells becomes one fenced listing, a line for each row. With the numbers 1 and 2 in ordinary
 * cells beside them, it stays a table.
 */
const CODE_CELL = 'style="white-space: pre; font-family: monospace;"';

// Blank lines and indentation count, as the whole result is compared. Code that holds three
// backticks gets a fence of four, and `` a`b `` gets two backticks with a blank inside, or the
// code would end too early. A raised `5` gives `10^5`, `n+1` needs parentheses, and the `st` of
// `1st` stays plain. A column with the line numbers 9 and 10 vanishes beside its listing, while
// steps that have a command in each row remain a table.
it.each([
  [
    'part of a paragraph',
    '<span>ad the </span><a href="https://e.com/a?x=1">whole guide</a><span> and </span><strong>note: </strong><em style="font-weight: 400;">see</em> <code>a[0]</code>',
    'ad the [whole guide](<https://e.com/a?x=1>) and **note:** *see* `a[0]`',
  ],
  [
    'a paragraph with an anchor',
    '<p>text <strong>bold</strong> <em>soft</em> <a href="#sec">[here]</a></p>',
    'text **bold** *soft* [\\[here\\]](<#sec>)',
  ],
  [
    'an article',
    '<article><div><p>One.</p><p>Two.</p></div><ul><li>a</li></ul>Three<hr><blockquote><p>q</p><p>r</p></blockquote></article>',
    'One.\n\nTwo.\n\n- a\n\nThree\n\n---\n\n> q\n> \n> r',
  ],
  [
    'pictures',
    '<p>a</p><img src="https://e.com/a b.png" alt="x [y]"><a href="https://e.com/"><img src="https://e.com/t.png"></a><img src="javascript:x">',
    'a\n\n![x y](https://e.com/a%20b.png)[![](https://e.com/t.png)](<https://e.com/>)',
  ],
  [
    'films and recordings',
    '<p>a</p><video><source src="https://e.com/b.mp4"></video><audio src="http://zezar.localhost/app/c.mp3"></audio><iframe src="//player.bilibili.com/?d=1"></iframe>',
    'a\n\n[视频](<https://e.com/b.mp4>)\n\n[视频](<https://player.bilibili.com/?d=1>)',
  ],
  [
    'nested lists',
    '<ol start="3"><li>one<ul><li>deep</li></ul></li><li><p>two</p><p>more</p></li></ol>',
    '3. one\n   - deep\n4. two\n\n   more',
  ],
  [
    'the letters of choices',
    '<p>问</p><ol type="A"><li>上海</li><li><p>北京</p></li></ol><ol><li>甲<ol style="list-style-type: lower-alpha" start="3"><li>乙</li></ol></li><ol><li style="list-style-type: lower-roman">丙</li></ol><li>丁</li></ol>',
    '问\n\nA. 上海\n\nB. 北京\n\n1. 甲\n\n   c. 乙\n\n   i. 丙\n2. 丁',
  ],
  [
    'the clauses of a contract',
    [
      wordItem(1, '1.', '付款'),
      wordItem(2, '(a)', '首付'),
      wordItem(2, '(b)', '尾款'),
      wordItem(1, '2.', '验收'),
      wordItem(1, '3.1', '时间'),
      wordItem(1, '①', '地点'),
      wordItem(1, '4.', '其他'),
    ].join(''),
    '1. 付款\n\n   (a) 首付\n\n   (b) 尾款\n2. 验收\n\n3.1 时间\n\n① 地点\n\n4. 其他',
  ],
  [
    'formulas and faces that are small pictures',
    '<p>设 <img class="mwe-math-fallback-image-inline" src="https://a.org/1" alt="{\\displaystyle E=mc^{2}}"> 与 <img eeimg="1" src="https://a.org/2" alt="x_1 \\\\"> <img src="https://face.a.org/3.png" alt="[笑cry]"><img class="emoji" src="https://a.org/4" alt="😂"><img src="https://a.org/5" alt="[图片]"></p>',
    '设 $E=mc^{2}$ 与 $x_1$ [笑cry]😂![图片](https://a.org/5)',
  ],
  [
    'what was highlighted',
    "<p>请<span style='background:yellow;mso-highlight:yellow'>确认</span><span style='background:white'>它</span></p>",
    '请==确认==它',
  ],
  [
    'the tasks of exported notes',
    '<ul><li><div class="checkbox checkbox-on"></div> a</li></ul><ul><li style="--x-checked:false;"><div>b</div></li></ul>',
    '- [x] a\n- [ ] b',
  ],
  [
    'a checklist',
    '<ul><li><input type="checkbox" checked disabled> a</li><li><p><input type="checkbox">b</p></li><li>c</li></ul>',
    '- [x] a\n- [ ] b\n- c',
  ],
  [
    'boxes outside of lists',
    '<div><input type="checkbox" checked>a</div><div><input type="checkbox"> b</div>',
    '☑ a\n\n☐ b',
  ],
  [
    'choices, fields and the signs of Wingdings',
    `<p><input type="radio" checked>a <input type="radio">b <select><option>c<option selected>d</select> <span style="font-family:Wingdings">þ</span>e</p>`,
    '●a ○b d ☑e',
  ],
  [
    'signs that are no marks there',
    '<p>2*3*4 [[甲]] $x*y*z$ $A$1 <a href="https://e.com/a*b*">[a*b*]</a></p><table><tr><td>5*6*7<td>a</table>',
    '2\\*3\\*4 [[甲]] $x*y*z$ $A$1 [\\[a\\*b\\*\\]](<https://e.com/a*b*>)\n\n| 5\\*6\\*7 | a |\n| --- | --- |',
  ],
  ['links that lead nowhere', '<p><a href="javascript:alert(1)">[text]</a></p>', '[text]'],
  ['verse', '<p style="white-space: pre-wrap">one\ntwo</p><p>three<br>\nfour</p>', 'one\ntwo\n\nthree\nfour'],
  [
    'code with breaks and backticks',
    '<pre>a {<br>&nbsp;&nbsp;```<br>}</pre><p><code>a`b</code></p>',
    '````\na {\n  ```\n}\n````\n\n`` a`b ``',
  ],
  [
    'code with the numbers of its lines',
    '<table><tr><td><pre>9\n10</pre></td><td><pre>a\n  b\n</pre></td></tr></table>' +
      '<pre><code><table><tr><td></td><td>c</td></tr><tr><td></td><td>  d</td></tr></table></code></pre>',
    '```\na\n  b\n```\n\n```\nc\n  d\n```',
  ],
  [
    'rows of code, and of numbers beside other text',
    `<table><tr><td ${CODE_CELL}>a</td></tr><tr><td ${CODE_CELL}>  b\n</td></tr></table>` +
      `<table><tr><td>1</td><td ${CODE_CELL}>c</td></tr><tr><td>2</td><td ${CODE_CELL}>d</td></tr></table>`,
    '```\na\n  b\n```\n\n| 1 | c |\n| --- | --- |\n| 2 | d |',
  ],
  [
    'numbered steps with a command each',
    '<table><tr><td>1</td><td><pre>a</pre></td></tr><tr><td>2</td><td><pre>b</pre></td></tr></table>',
    '| 1 | `a` |\n| --- | --- |\n| 2 | `b` |',
  ],
  [
    'a page that is laid out by a table',
    '<table><tr><td><p>a</p><pre>b</pre></td></tr></table>',
    'a\n\n```\nb\n```',
  ],
  [
    'a mail that is laid out by tables',
    '<table><tr><td>a<td><h2>b</h2><table><caption>c</caption><tr><td><a href="https://d.e/">d</a><td>2*3*4</table></table>',
    'a\n\n## b\n\nc\n\n| [d](<https://d.e/>) | 2\\*3\\*4 |\n| --- | --- |',
  ],
  [
    'a word processor',
    WORD_PROCESSOR,
    '# Quarterly report\n\n**Word文档** comes with lines that end anywhere.\n\nNext',
  ],
  ['an online editor', ONLINE_EDITOR, 'See [here](<https://e.com/>)\n\n- one\n  - deep'],
  [
    'a page about code',
    CODE_HOST,
    '## Install\n\n1. Run `npm ci`:\n\n   ```py\n   def a():\n       return 1\n\n\n   b = 2\n   ```\n2. Done',
  ],
  [
    'a drawn note',
    '<p><a href="http://zezar.localhost/#Plan" data-wiki-target="Plan" data-wiki-section="Goal">my plan</a>' +
      '<img src="http://zezar.localhost/app/images/a.png"> <span data-type="math-inline" data-latex="x^2"><math>x2</math></span></p>',
    '[[Plan#Goal|my plan]]![](app://images/a.png) $x^2$',
  ],
  [
    'the files of a drawn note, and its links to itself',
    '<p><a href="http://zezar.localhost/w/1/#a">a</a></p><button data-stored-file="app://attachments/b.pdf" data-stored-name="合同.pdf"><span>PDF</span><span>合同.pdf</span></button>',
    'a\n\n![合同.pdf](attachments/b.pdf)',
  ],
  [
    'powers and formulas',
    '<p>10<sup>5</sup> <span>10</span><span style="vertical-align:super;font-size:0.6em">n+1</span> the 1<sup>st</sup> word<sup><a href="#n">2</a></sup> ' +
      '<span class="katex"><span><math><mi>E</mi><annotation encoding="application/x-tex">E = mc^2</annotation></math></span><span aria-hidden="true">E=mc2</span></span></p>',
    '10^5 10^(n+1) the 1st word[2] $E = mc^2$',
  ],
  [
    'formulas as browsers copy them, without their LaTeX',
    '<p>质能 <span class="katex"><span><math><semantics><mrow><mi>E</mi><mo>=</mo><mi>m</mi><msup><mi>c</mi><mn>2</mn></msup></mrow></semantics></math></span><span aria-hidden="true">E=mc2</span></span> ' +
      '<math><mn>2</mn><mfrac><mn>1</mn><mn>2</mn></mfrac></math></p>',
    '质能 E=mc^2 2 1/2',
  ],
  [
    'formulas that their page draws, by the notation beside',
    '<p>甲 <span class="ztext-math" data-tex="y^2"><span></span><svg><path d="M0 0"/></svg></span> 乙</p>',
    '甲 $y^2$ 乙',
  ],
  ['what shows nothing', '<style>p {}</style><script>x</script><p> </p>', ''],
])('converts %s', (_what, html, markdown) => {
  // `classifyClipboard` builds on these exact strings: it compares this result with that of
  // `htmlTableToMarkdown` to tell a table alone from one with text around it. The empty string for
  // HTML that shows nothing matters too, because it lets the tabbed or plain text take over.
  expect(clipboardHtmlToMarkdown(html)).toBe(markdown);
});
