/*
 * Runs small pieces of HTML through readPage and compares the Markdown of the page it returns with
 * the expected text. The converter isn't called directly, so whatever else readPage does to the
 * HTML counts in the result too. The cases share nothing but the page address, which makes
 * relative links and pictures absolute. Some pieces have unclosed tags or lists nested straight in
 * lists, so their expected text also rests on how the parser repairs them. Where a piece holds
 * several constructs, the blanks and empty lines between them are pinned as well.
 */
import { expect, it } from 'vitest';
import { readPage } from '../clipper/page/readPage';

// Each pair is the HTML and its exact Markdown. The tables show how a head is chosen: a, b, c
// above d, 1, e and f, 2, g are three words over a column of numbers, so the first row becomes the
// head. With i, j above k, 1 and l, 2 there are just two columns, which can be names and values,
// so an empty head is put on top. In the case with spans, a is two columns wide and pushes b to
// the third; c covers two rows, so e starts in the second column of the last row.
it.each([
  ['<h2>题</h2><p><em>a</em> <del>b</del></p>', '## 题\n\n*a* ~~b~~'],
  [
    '一、<b>甲</b><strong>乙</strong><b><b> 丙</b></b> <i><b>丁</b></i><b>戊</b>',
    '一、**甲乙** **丙** ***丁*****戊**',
  ],
  [
    '<span style="text-decoration: line-through">甲</span> <b><span style="font-weight:700;font-style:italic">乙</span></b> <mark>丙</mark> <u>丁</u>',
    '~~甲~~ ***乙*** ==丙== ++丁++',
  ],
  [
    `<span style="text-decoration:none">甲</span> <span style='mso-bidi-font-weight:bold'>乙</span> <div style="font-weight:bold"><b>丙</b></div>`,
    '甲 乙\n\n**丙**',
  ],
  ['<h2>第一章<br>开<b>始</b></h2><p>a<br>b', '## 第一章 开**始**\n\na  \nb'],
  ['<b>甲<br>乙</b>丙<em><p>a</p><ul><li>b</ul></em>', '**甲**  \n**乙**丙\n\n*a*\n\n- *b*'],
  [
    '<b><h2>题</h2><p><img src="/a"></p><hr><pre>x\ny</pre><p>尾</p></b>',
    '## **题**\n\n![](https://example.com/a)\n\n---\n\n```\nx\ny\n```\n\n**尾**',
  ],
  ['<table><tr><th><b>甲<br>乙</b><th><b>丙</b></table>', '| **甲<br>乙** | **丙** |\n| --- | --- |'],
  [
    '<ul class="code-snippet__line-index"><li></li><li></li></ul><pre><code><span>let a;</span></code><code></code><code>  b()</code></pre>',
    '```\nlet a;\n\n  b()\n```',
  ],
  [
    '<pre><code>let a;\nb()</code><ul class="pre-numbering"><li>1</li><li>2</li></ul></pre>',
    '```\nlet a;\nb()\n```',
  ],
  [
    '<pre><code><ol class="hljs-ln"><li><div class="hljs-ln-numbers"><div data-line-number="1"></div></div><div class="hljs-ln-code"><div>let a;\n</div></div></li><li><div class="hljs-ln-numbers"><div data-line-number="2"></div></div><div class="hljs-ln-code"><div>b()</div></div></li></ol></code></pre>',
    '```\nlet a;\nb()\n```',
  ],
  ['<pre>输入 <code>ls</code> 回车</pre>', '```\n输入 ls 回车\n```'],
  ['<p>&lt;img src=x&gt; &amp;lt; $A $B a==b</p>', '\\<img src=x> \\&lt; \\$A \\$B a\\==b'],
  ['<p>a</p><script>x</script><form>y</form><svg width="16"><text>z</text></svg><a id="x"></a>', 'a'],
  ['<h3><button>问题</button></h3><h3>标题<button>复制</button></h3>', '### 问题\n\n### 标题'],
  [
    '<a href="/a"><h3>题</h3><p>甲</p></a><a href="/b"><div>乙</div><div>丙</div></a><a href="/c"><ul><li>丁</li></ul><p>戊</p></a>',
    '### [题](https://example.com/a)\n\n甲\n\n[乙](https://example.com/b)\n\n丙\n\n- 丁\n\n戊',
  ],
  ['<a href="../a b(1)">x</a>', '[x](https://example.com/a%20b%281%29)'],
  ['<img src="p.png" alt="[图]" title="t">', '![图](https://example.com/docs/p.png "t")'],
  ['<pre><code class="language-js">a<br>```<button>复制</button></code></pre>', '````js\na\n```\n````'],
  ['<pre>$ ls &lt;x&gt;</pre>', '```\n$ ls <x>\n```'],
  ['<ol><li><pre>a\n\n\nb</pre></ol>c', '1. ```\n   a\n\n\n   b\n   ```\n\nc'],
  ['<ul><li><input type="checkbox" checked> a<li><input type="checkbox">b</ul>', '- [x] a\n- [ ] b'],
  [
    '<form><input type="radio" checked>甲 <input type="radio">乙</form><form>搜索<input value="x"></form><div id="cookies"><form><input type="checkbox">统计</form></div>',
    '●甲 ○乙',
  ],
  ['<ul><li>a</li><ul><li>b</li><ol><li>c</li></ol></ul><li>d</li></ul>', '- a\n  - b\n    1. c\n- d'],
  ['<ol start="9"><li>a</li><li>b</li><ol><li>c</li></ol><li>d</li></ol>', '9. a\n10. b\n    1. c\n11. d'],
  ['<ol reversed><li><div><h3>b</h3></div></li><li>a</li></ol>', '### 2.\u00a0b\n\n1.\u00a0a'],
  ['<ul><ul><li>a</li></ul></ul><p>b', '- a\n\nb'],
  ['<ol start="9"><li>a<li>b<ul><li>c</ul></ol>', '9. a\n10. b\n    - c'],
  [
    '<ol type="A"><li>上海<li><p>北京<li value="4"><input type="checkbox">广州<li><pre>x</pre></ol><p>答案：B',
    'A. 上海\n\nB. 北京\n\nD. ☐ 广州\n\nE.\n\n```\nx\n```\n\n答案：B',
  ],
  [
    '<ol><li>a<ol type="i"><li>b<ul><li>c</ul><li>d</ol><li>e<ol style="list-style: lower-alpha"><li>f</ol></li><ol><li style="list-style-type:upper-latin">g</ol><li>h</ol>',
    '1. a\n\n   i. b\n\n   - c\n\n   ii. d\n2. e\n\n   a. f\n\n   A. g\n3. h',
  ],
  ['<ol><li>a</ol><ol><li>b</ol><ol><li>c</ol>', '1. a\n\n1) b\n\n1. c'],
  ['<ol><li>a</ol><br><p>&nbsp;</p><ol><li>b</ol><ol start="2"><li>c</ol>', '1. a\n\n1) b\n2) c'],
  ['<ol><li>a</ol>Then:<br><ol><li>b</ol>', '1. a\n\nThen:  \n\n1. b'],
  ['<ol><li>a</ol><hr><ol><li>b</ol>', '1. a\n\n---\n\n1. b'],
  ['<ol><li value="6">a<li value="1">b<li value="2">c<li value="7">d</ol>', '6. a\n1) b\n2) c\n7. d'],
  [
    '<table><tr><td>a<td>b<td>c<tr><td>d<td>1<td>e<tr><td>f<td>2<td>g</table><p>h<table><tr><td>i<td>j<tr><td>k<td>1<tr><td>l<td>2</table>',
    '| a | b | c |\n| --- | --- | --- |\n| d | 1 | e |\n| f | 2 | g |\n\nh\n\n|  |  |\n| --- | --- |\n| i | j |\n| k | 1 |\n| l | 2 |',
  ],
  ['<p>a<i>·</i>2 <mark>√</mark>', 'a·2 ==√=='],
  ['<table><tr><td>a|b<td><p>c<p>d</table>', '|  |  |\n| --- | --- |\n| a\\|b | c<br>d |'],
  [
    '<table><tr><th colspan="2">a<th>b<tr><td rowspan="2">c<td><td>d<tr><td>e<td>f</table>',
    '| a |  | b |\n| --- | --- | --- |\n| c |  | d |\n|  | e | f |',
  ],
  ['<table><tr><td>a<td><pre>b\nc</pre></table>', 'a\n\n```\nb\nc\n```'],
  [
    '<table><tr><td rowspan="2"><img src="/i"><th>注意<tr><td>a</table>',
    '![](https://example.com/i)\n\n注意\n\na',
  ],
  [
    '10<sup>6</sup> 2<sup>n − 1</sup> - 1, e<sup>-x</sup>, Foo<sup>TM</sup>',
    '10^6 2^(n − 1) - 1, e^-x, Foo™',
  ],
  [
    '<b><sup>1</sup></b> the 1<sup>st</sup> word<sup><a href="/n">2</a></sup> X<sup>®</sup> a<sup>[3]</sup><a href="/n"><sup>4</sup></a> 10<i><sup>6</sup></i>',
    '**1** the 1st word[2](https://example.com/n) X® a\\[3\\][4](https://example.com/n) 10*^6*',
  ],
  [
    '<p>[a]<p>b [c] <p><a href="/">[1]</a><p>[d]<pre>\\[x\\]</pre>',
    '\\[a]\n\nb \\[c]\n\n[\\[1\\]](https://example.com/)\n\n\\[d]\n\n```\n\\[x\\]\n```',
  ],
  [
    '<p>a_ http://b.c/d_e_?f=$g <a href="http://b.c/d_">http://b.c/d_</a>',
    'a\\_ http://b.c/d_e_?f=$g [http://b.c/d\\_](http://b.c/d_)',
  ],
  [
    '<p>Ann &lt;http://a.b/c_d&gt;<p>http://a.b/c_d&lt;br&gt;<p>-ftp://a.b/c_d ++i++',
    'Ann \\<http://a.b/c_d>\n\n<http://a.b/c_d>\\<br>\n\n\\-ftp://a.b/c_d \\++i++',
  ],
  ['<img srcset="/a.png 1x, /b,1.png 2x">', '![](https://example.com/b,1.png)'],
  [
    '<math><semantics><msup><mi>x</mi><mn>2</mn></msup><annotation encoding="application/x-tex">x^2</annotation></semantics></math>',
    '$x^2$',
  ],
  [
    '<p>质能 <span class="katex"><span><math><mi>E</mi><annotation encoding="application/x-tex">E = mc^2</annotation></math></span><span aria-hidden="true">E=mc2</span></span>',
    '质能 $E = mc^2$',
  ],
  [
    '<span data-latex="x^2"><math><mi>x</mi><mn>2</mn><annotation encoding="application/x-tex">x^2</annotation></math></span>',
    '$x^2$',
  ],
  [
    '<p><span><span style="display: none"><math><mi>x</mi></math></span><img src="x.svg" aria-hidden="true"></span> <i aria-hidden="true">a</i> <span aria-hidden="true">b</span>',
    'x *a* b',
  ],
  ['<math><mn>2</mn><mfrac><mn>1</mn><mn>2</mn></mfrac><mi>x</mi></math>', '2 1/2x'],
  ['<pre>x = 10<sup>6</sup></pre>', '```\nx = 10^6\n```'],
  [
    '<math><mfrac><mn>1</mn><mn>2</mn></mfrac><mo>&lt;</mo><msup><mi>x</mi><mn>2</mn></msup></math>',
    '1/2\\<x^2',
  ],
  [
    '<math><msqrt><mi>x</mi><mo>+</mo><mn>1</mn></msqrt><msubsup><mi>y</mi><mi>i</mi><mn>2</mn></msubsup></math>',
    '√(x+1)y\\_i^2',
  ],
  ['<math><annotation encoding="application/x-tex">a&lt;b<=c</annotation></math>', '$a< b<=c$'],
  [`${'<math><annotation encoding="application/x-tex">a</annotation></math>'.repeat(2)}5`, '$a$ $a$ 5'],
  [
    '<b>甲<math display="block"><annotation encoding="application/x-tex">x</annotation></math>乙</b>',
    '**甲**\n\n$$\nx\n$$\n\n**乙**',
  ],
  ['<math><annotation encoding="application/x-tex">[a](file:///b)</annotation></math>', '\\[a\\](file:///b)'],
  [
    'ftp://a/[b](file:///c) ftp://a/[b]<small>(file:///c)</small>',
    'ftp://a/[b\\](file:///c) ftp://a/[b\\](file:///c)',
  ],
  ['Look!<a href="/">a</a> <a href="/">b</a>', 'Look\\![a](https://example.com/) [b](https://example.com/)'],
  ['<code>f(<b>x</b>, <code>`y`</code>) 2<sup>n</sup></code>', '``f(x, `y`) 2^n``'],
  [
    '<a href="file:///a.sh">a.pdf</a> <a href="FILE://b/c">d</a> <img src="file:///e" alt="f"> <a href="mailto:g@h">i</a>',
    'a.pdf d f [i](mailto:g@h)',
  ],
  ['见https://a.b/x*y，2*3*4', '见https://a.b/x*y，2\\*3\\*4'],
  ['@red{x} {red}a{/} a@b.c {d}', '\\@red{x} {red}a{\\/} a@b.c {d}'],
  ['<p>1.<p>#<p>+<p>12<p>a #', '1\\.\n\n\\#\n\n\\+\n\n12\n\na #'],
])('converts %s', async (html, markdown) => {
  const page = await readPage({ job: 'fragment', html, url: 'https://example.com/docs/page' });
  // A page that is null or undefined gives undefined here, which equals no expected text, so the
  // case fails. Blanks count: two before a line break make it a hard break in Markdown. Where two
  // formulas stand before a 5, MATH_RULE adds a blank after the first because its next sibling is
  // a formula, and after the second because a digit follows. For code that holds single backticks,
  // the longest run is 1, so the fence is 2 long, and no gap is added as neither end of the code
  // is a backtick.
  expect(page?.markdown).toBe(markdown);
});
