/*
 * Feeds whole pages of HTML to readPage as a job of the kind "article" and compares the title,
 * byline and Markdown that come back with what a reader should get. The pages are strings built in
 * place: a long filler paragraph gives them an article, and around it stands the markup that a
 * case is about. Many cases compare the entire Markdown, so a stray menu fails them as surely as a
 * lost paragraph. The group at the end puts many layouts into one frame of menu and footer and
 * tells by single marker characters which parts came through, and in what order.
 */
import { describe, expect, it } from 'vitest';
import { readPage } from './readPage';

/**
 * 25 characters twelve times make 300, well above the 50 that parseHtml asks of an article without
 * pictures. It has no line breaks and no signs of Markdown, so the cases can look for it word for
 * word in the result.
 */
const TEXT = '这是一段足够长的正文，讲的是怎样把网页保存成笔记。'.repeat(12);
const read = (html: string, url = 'https://example.com/a') => readPage({ job: 'article', html, url });

it('finds the article of a page without html and body tags, with lazy pictures and the language of code', async () => {
  const page = await read(`<title>标题</title><nav>菜单</nav><article><p>${TEXT}</p>
    <p><img src="data:image/gif;base64,R0" data-src="/real"></p><pre><code class="language-go">x := 1</code></pre>`);
  // The page has no og:site_name, so the host of its address stands in for the name of the site.
  expect(page).toMatchObject({ title: '标题', siteName: 'example.com' });
  expect(page?.markdown).toBe(`${TEXT}\n\n![](https://example.com/real)\n\n\`\`\`go\nx := 1\n\`\`\``);
});

// The columns are the title wanted, what goes into the h1, and what the title element has after
// the title. The third heading holds just the name of the site, so the title must not shrink to
// it. The last row ends the h1 itself and opens an h2, which the closing h1 tag of the template
// then ends, as HTML lets the end tag of one heading level close another. There the title is
// spread over two headings.
it.each([
  ['Winter losses: two hives out of five', 'Winter losses: two hives out of five', ''],
  ['古镇老桥修好了，居民出行不再绕路', '古镇老桥修好了，居民出行不再绕路', '--四川频道--人民网'],
  ['青山市人民政府门户网站-停水通知', '<a href="/">青山市人民政府门户网站</a>', ''],
  ['中国古代建筑史公开课-第三讲 斗拱', '中国古代建筑史公开课</h1><h2>第三讲 斗拱', ''],
])('takes the title %s, without the name of the site behind it', async (title, heading, site) => {
  // Each title also gets a count of messages put before it, which must go in all four rows.
  const page = await read(`<title>(3 封私信) ${title}${site}</title><h1>${heading}</h1><p>${TEXT}</p>`);
  expect(page?.title).toBe(title);
});

// The name has to be cut out of three shapes: a prefix in a span of its own, a prefix and a
// trailing dash in the same text, and a link with a date beside it.
it.each([
  '<p><span class="byline-prefix">By </span><a href="/ann">Ann Lee</a></p>',
  '<p class="byline">Written by Ann Lee – </p>',
  '<p class="author-info"><a href="/ann">Ann Lee</a> <span>2024-05-06 18:02</span></p>',
])('takes the name without what stands beside it: %s', async (name) => {
  const page = await read(`<title>题</title><h1>题</h1><div class="author-line">${name}</div><p>${TEXT}</p>`);
  expect(page?.byline).toBe('Ann Lee');
});

// Nothing here measures time. A pattern that tries each start against all that follows would need
// time that grows with the square of these lengths, and the case would then run into the time
// limit of the test runner.
it('takes no minutes for much room around a name, nor for signs that begin a picture or a formula', async () => {
  const room = ' '.repeat(5000);
  // A hundred thousand beginnings of a picture, none of which ever ends, inside a link that holds
  // boxes.
  const card = `<a href="/a"><div><code>${'!['.repeat(1e5)}</code></div><div>乙</div></a>`;
  const page = await read(
    `<title>题</title><script src="katex.js"></script><p class="byline">By${room}Ann Lee${room}- x</p><p>${TEXT}${'\\['.repeat(3e5)}</p>${card}`,
  );
  // The long room shrinks to one space. The dash stays because words follow it, whereas the dash
  // at the end of "Written by Ann Lee – " above is dropped.
  expect(page?.byline).toBe('Ann Lee - x');
});

it('reads what a page has for readers without scripts where that is all, and no request to use some', async () => {
  // Both pages carry the same long text in their noscript part and differ in its heading alone, so
  // the heading must decide. One repeats the beginning of the title, the other asks the reader to
  // turn scripts on.
  const page = (heading: string) =>
    `<title>题目甲 - 论坛</title><body><div id="app">载入中</div><noscript><h1>${heading}</h1><p>${TEXT}</p></noscript>`;
  expect((await read(page('题目甲')))?.markdown).toContain(TEXT);
  expect((await read(page('请打开脚本')))?.markdown).toBeUndefined();
});

// Two names here merely look like that of an author: the byline within the quotation belongs to
// whoever is quoted, and "authority-control" just begins with the same letters. The title also
// comes again as the h1 and as the first row of the table.
it('leaves the title and the author to the note, whatever else is called so', async () => {
  const page = await read(
    `<title>河灯会的由来 - 百科</title><h1>河灯会的由来</h1><table><tr><td colspan="2">河灯会的由来</td></tr><tr><td>用途</td><td>祈福</td></tr></table><p>${TEXT}</p>
    <blockquote>甲<p class="quote__byline">船工</p></blockquote><p>${TEXT}</p><div class="navbox authority-control">规范控制</div>`,
  );
  expect(page).toMatchObject({ title: '河灯会的由来 - 百科', byline: '' });
  expect(page?.markdown).not.toContain('# 河灯会');
  // Here the name has to be taken from the link, although that has no address, and without the
  // "by" before it and the day behind it.
  const post = await read(
    `<title>题</title><p class="author">by <b><a>Ann</a></b> » Sunday</p><p>${TEXT}</p>`,
  );
  expect(post?.byline).toBe('Ann');
});

// In the third row the larger of two offered sizes wins, 2x over 1x. In the last, neither a
// placeholder in braces nor the word "true" is an address, so the picture keeps its own src.
it.each([
  ['src="/loading.gif" data-original="/real.jpg"', 'real.jpg'],
  ['src="none.gif" file="data/real.jpg"', 'data/real.jpg'],
  ['src="/small.png" data-srcset="/real.png 1x, /large.png 2x"', 'large.png'],
  ['src="/own.png" data-src="{{url}}" data-original="true"', 'own.png'],
])('takes the picture that a page loads later: %s', async (attributes, name) => {
  const page = await read(`<title>题</title><article><p>${TEXT}</p><p><img ${attributes}></p></article>`);
  expect(page?.markdown).toBe(`${TEXT}\n\n![](https://example.com/${name})`);
});

// The question is as long as an article, while the second answer has three characters and the
// third is a mere picture. Neither length nor the order on the page may decide which of them is
// taken.
it.each([
  [`答案。${TEXT}`, `答案。${TEXT}`],
  ['不会。', '不会。'],
  ['<img src="https://example.com/a.png">', '![](https://example.com/a.png)'],
])('takes the answer %s of a page that shows its question first', async (answer, markdown) => {
  const html = `<title>题 - 知乎</title><h1 class="QuestionHeader-title">题</h1><div class="QuestionRichText"><span class="RichText">${TEXT}</span></div>
    <div class="AnswerCard"><div class="RichContent-inner"><span class="RichText">${answer}</span></div></div>`;
  const page = await read(html, 'https://www.zhihu.com/question/1/answer/2');
  expect(page).toMatchObject({ title: '题', markdown });
  // The slice repeats all from the answer card on, so this page has two answers. Its address names
  // no single answer, and so the question and both answers are wanted, in the order of the page.
  const whole = await read(
    `${html}${html.slice(html.indexOf('<div class="AnswerCard">'))}`,
    'https://www.zhihu.com/question/1',
  );
  expect(whole).toMatchObject({ title: '题', markdown: [TEXT, markdown, markdown].join('\n\n') });
});

// The element of the rule is hidden, as on pages that show their text after a script has run, so
// it must be unfolded first. The paragraph behind it is what remains to be found when the rule
// does not hold.
it("follows a site's rule unless its element is nearly empty", async () => {
  const html = (body: string) =>
    `<b id="activity-name">题</b><b id="js_name">作者</b><div id="js_content" hidden>${body}</div><p>${TEXT}</p>`;
  const url = 'https://mp.weixin.qq.com/s/1';
  // One more than the 50 characters that the rule has to exceed. The single character tried below
  // falls short, and the search for an article takes over and finds the paragraph.
  const body = '字'.repeat(51);
  expect(await read(html(body), url)).toMatchObject({ title: '题', byline: '作者', markdown: body });
  expect((await read(html('短'), url))?.markdown).toContain(TEXT);
  // Posters come as pictures, or as the ground of a drawing.
  const [picture, ground] = ['https://example.com/a.png', 'https://example.com/b.png'];
  // Pictures make up for missing words in a rule, so this body counts though it has no text. The
  // second address stands in a style between escaped quotation marks, which must not end up in the
  // link.
  const posters = `<img src="${picture}"><section><svg><foreignObject><svg viewBox="0 0 9 9"
    style="background-image:url(&quot;${ground}&quot;)"></svg></foreignObject></svg></section>`;
  expect((await read(html(posters), url))?.markdown).toBe(`![](${picture})\n\n![](${ground})`);
});

it('keeps the text around a long table or list of a manual', async () => {
  // The end tags of cells and rows are left out, as HTML allows, and the second cell has a hidden
  // word that may not show up in the row expected below.
  const rows = `<tr><td><p>词，甲，乙</p><p>${TEXT}</p><td><a href="b">b</a><b hidden>藏</b>`.repeat(9);
  const table = `<table><thead><tr><th>甲<th>乙</thead>${rows}</table>`;
  const list = `<dl>${`<dt>词</dt><dd><p>${TEXT}</p><p>${TEXT}</p></dd>`.repeat(9)}</dl>`;
  const page = await read(`<title>书</title><base href="/docs/"><div class="chapter">
    <div class="sect1"><h2>表</h2><p>前言。</p><div class="table"><div>${table}</div></div></div>
    <div class="sect1"><h2>词</h2><div class="sectionbody"><pre class="example">a
b</pre>${list}</div></div><p>结尾</p></div>`);
  // A row of a Markdown table has to stay on one line, so the two paragraphs of the cell are
  // joined by a br tag. The link "b" resolves against the base element, hence the "/docs/" in its
  // address.
  const row = `| 词，甲，乙<br>${TEXT} | [b](https://example.com/docs/b) |\n`;
  const terms = `词\n\n${TEXT}\n\n${TEXT}\n\n`.repeat(9);
  expect(page?.markdown).toBe(
    `## 表\n\n前言。\n\n| 甲 | 乙 |\n| --- | --- |\n${row.repeat(9)}\n## 词\n\n\`\`\`\na\nb\n\`\`\`\n\n${terms}结尾`,
  );
});

it('leaves out the tables and lists that are no part of the article', async () => {
  const list = `<h3>评论</h3><ul class="comments">${'<li class="comment"><a href="/u">读者</a><p>支持一下</p></li>'.repeat(9)}</ul>`;
  const table = `<thead><tr><th>推荐</thead>${'<tr><td><p><a href="/a">另一篇</a></p>'.repeat(9)}</table>`;
  const article = `<div><h2>题</h2>${`<p>${TEXT}</p>`.repeat(5)}`;
  // The rows are written without their opening table tag, so that they can serve twice: once in a
  // table named as related and once in a hidden one. The closing div at the end belongs to the
  // article.
  const around = `${list}<table class="related">${table}<table hidden>${table}</div>`;
  const page = await read(
    `<table><thead><tr><td class="nav">页眉</thead><tr><td>${article}${around}<tfoot><tr><td>页脚</table>`,
  );
  expect(page?.markdown).toBe(`## 题\n\n${`${TEXT}\n\n`.repeat(5)}`.trim());
});

it.each([
  [
    'to which each part of the text leads back',
    `<div id="menu"><ul><li><a href="/a">首页</a></li><li><a href="/b">下载</a></li></ul></div><p>${TEXT} <a href="#menu">[top]</a></p>`,
  ],
  [
    "beside the site's picture in a table",
    `<table><tr><td><a href="/"><img src="/site.svg" width="18"></a></td><td><a href="/a">首页</a> | <a href="/b">下载</a></td><td><a href="/login">登录</a></td></tr></table>`,
  ],
])('leaves out a menu %s', async (_where, menu) => {
  // In the first row the text links to the menu much as it would to a footnote, and the menu has
  // to go all the same.
  const page = await read(`<title>题</title>${menu}<h1>题</h1><p>${TEXT}</p><p>${TEXT}</p>`);
  expect(page?.markdown).toContain(TEXT);
  expect(page?.markdown).not.toMatch(/下载|site.svg/);
});

// The counterpart of the menu in a table above: here too a row of linked pictures stands before
// the text, but they are 120 wide and each has a page of its own.
it('keeps pictures and names that lead to other pages, in a row above the text', async () => {
  const cells = ['a', 'b'].map(
    (name) =>
      `<td><a href="${name}.html"><img src="${name}.jpg" width="120"></a></td><td><a href="${name}.html">${name}</a></td>`,
  );
  const page = await read(`<table><tr>${cells.join('')}</tr></table><p>${TEXT}</p><p>${TEXT}</p>`);
  // The dot matches no line break, so both pictures must come in one line, in their order.
  expect(page?.markdown).toMatch(/a\.jpg.*b\.jpg/);
});

// The formula is hidden and its picture is shown, yet the TeX source in the annotation is wanted
// and the picture is not.
it('takes a formula for its picture', async () => {
  const formula = `<span><span style="display: none;"><math><annotation encoding="application/x-tex">{\\displaystyle a^2}</annotation></math></span>
    <img class="fallback-image" src="a.svg" aria-hidden="true" alt="a"></span>`;
  const page = await read(`<article><p>${TEXT}</p><p>式 ${formula}</p></article>`);
  expect(page?.markdown).toBe(`${TEXT}\n\n式 \${\\displaystyle a^2}$`);
});

it('keeps a remark that leads to other parts of the page', async () => {
  // 15 of the 26 letters are links, which would be too many if they led to other pages. The
  // outline counts links that begin with "#" as placed and not as linked, so this remark is not
  // mostly links.
  const remark = `<div>自 3.2 版起：<a href="#a">第一节所说的方法</a>也适用于<a href="#b">第二节里的对象</a></div>`;
  const page = await read(`<div>${`<p>${TEXT}</p>`.repeat(5)}${remark}</div>`);
  expect(page?.markdown).toMatch(/自 3.2 版起：\[第一节所说的方法]\(https:\/\/example.com\/a#a\)/);
});

it('keeps the tasks of an article and the choices of its questions, and no other field', async () => {
  const tasks =
    '<ul><li><input type="checkbox" checked disabled> 已经做完的事<li><input type="checkbox" disabled> 还没有做的事</ul>';
  const question = `<form><p>${TEXT}</p><p>哪个对？</p><p><input type="radio">甲</p><p><input type="radio" checked>乙</p>${'<p>再想想。</p>'.repeat(2)}</form>`;
  // The first radio button stands in no form, so its label stays as plain text without a circle.
  // The second part is a small form that asks for a subscription, and it goes as a whole.
  const others =
    '<div><input type="radio" checked>标签</div><form><p>订阅</p><input type="checkbox">同意<input value="x"></form>';
  const page = await read(`<article><p>${TEXT}</p>${tasks}${question}${others}<p>${TEXT}</p></article>`);
  expect(page?.markdown?.replaceAll(TEXT, '…')).toBe(
    '…\n\n- [x] 已经做完的事\n- [ ] 还没有做的事\n\n…\n\n哪个对？\n\n○甲\n\n●乙\n\n再想想。\n\n再想想。\n\n标签\n\n…',
  );
});

it('keeps a test with many questions, and nothing that the site asks on its own behalf', async () => {
  const choice = (words: string) => `<label><input type="checkbox" checked> ${words}</label>`;
  // Its few words are far below the 40 letters that holdsArticle asks for. What speaks for it are
  // its three checkboxes, as isTest needs more than one.
  const test = `<form><p>选出所有可变类型：</p><p>${['list', 'dict', 'set'].map(choice).join(' ')}</p><input value="x"></form>`;
  // Both have two checkboxes as well, so counting these is not enough to tell them from a test.
  // The first is given away by its email field, the second by the id of the box around it.
  const others = [
    `<form class="mc4wp-form"><p>${'订阅我们的周刊。'.repeat(9)}</p><input type="email">${choice('同意')}${choice('更多')}</form>`,
    `<div id="cookies"><form><p>${'我们使用 Cookie。'.repeat(9)}</p>${choice('必要')}${choice('营销')}</form></div>`,
  ];
  const page = await read(`<article><p>${TEXT}</p>${test}${others.join('')}<p>${TEXT}</p></article>`);
  expect(page?.markdown?.replaceAll(TEXT, '…')).toBe('…\n\n选出所有可变类型：\n\n☑ list ☑ dict ☑ set\n\n…');
});

// "research" contains "search" but must not count as such. In the second row the form opens above
// the article and closes behind it, so the password field is in the same form as the text. In the
// third the comment form repeats the text, which may come out just once.
it.each([
  ['in a form of its own', '', `<form class="research"><input type="hidden"><p>${TEXT}</p></form>`],
  [
    'with the whole page in one form',
    '<form><div class="top"><input name="key"><input type="password"></div>',
    `<p>${TEXT}</p></form>`,
  ],
  [
    'above a form for comments',
    '',
    `<p>${TEXT}</p><form class="comment-form">${TEXT}<textarea></textarea></form>`,
  ],
])('finds an article %s', async (_name, above, text) => {
  const page = await read(
    `<title>题</title>${above}<div class="main"><h2>通知</h2><p>3月2日</p>${text}</div>`,
  );
  expect(page?.markdown).toBe(`## 通知\n\n3月2日\n\n${TEXT}`);
});

// The id "a#" would break a selector put together without escaping. The second row has no
// aria-controls, so the answer has to be found by its place behind the heading. The last folds
// nothing, and there the button is a tool that must not become part of the heading.
it.each([
  [
    '<h3 class="accordion-header"><button aria-controls="a#">问题 <i aria-hidden="true">+</i></button></h3>',
    'id="a#" hidden',
  ],
  ['<h3><span><button>问题</button></span></h3>', 'aria-hidden="true"'],
  ['<h3><a aria-controls="b">问题</a></h3><p></p>', 'id="b" style="display: none"'],
  ['<h3>问题 <button>编辑</button></h3>', ''],
])('shows the questions and answers that %s folds', async (question, folded) => {
  const page = await read(
    `<h2>常见问题</h2><div>${question}<div ${folded}><p>${TEXT}</p></div></div><p>${TEXT}</p>`,
  );
  expect(page?.markdown).toBe(`## 常见问题\n\n### 问题\n\n${TEXT}\n\n${TEXT}`);
});

// What counts as a question points to its answer by aria-controls or is called "accordion". Being
// expandable is not enough: the switch in the last row has aria-expanded and is dropped, as is the
// one for sharing that stands below the text on all these pages.
it.each([
  ['<button aria-expanded="false" aria-controls="a">问题</button>', '问题\n\n'],
  ['<div><div role="button" aria-controls="a">问题</div></div>', '问题\n\n'],
  ['<button class="accordion">问题</button>', '问题\n\n'],
  ['<button>复制</button>', ''],
  ['<button aria-expanded="false">阅读全文</button>', ''],
])('tells by the switch %s whether it is a question', async (question, written) => {
  const page = await read(
    `<div><p>${TEXT}</p>${question}<div id="a"><p>${TEXT}</p></div></div>
      <button aria-expanded="false">分享</button><div hidden><a href="/w">微博</a></div>`,
  );
  expect(page?.markdown).toBe(`${TEXT}\n\n${written}${TEXT}`);
});

// Links for editing, empty anchors, words for screen readers and the pilcrow all stand in or
// beside the heading. Each form must give the same bare heading, and none may cost the heading
// itself.
it.each([
  '<div class="mw-heading"><h2 id="定义">定义</h2><span class="mw-editsection">[<a href="/edit">编辑</a>]</span></div>',
  '<div class="para-title"><h2>定义</h2><a href="/edit"></a></div>',
  '<div><h2 id="a">定义</h2><a href="#a"><span class="sr-only">名为“定义”的一节</span></a></div>',
  '<h2>定义<span class="mw-editsection">[编辑]</span></h2>',
  '<h2 id="b">定义<a href="#b" title="永久链接">¶</a></h2>',
])('keeps the heading of %s', async (heading) => {
  const page = await read(`<article><p>${TEXT}</p>${heading}<p>${TEXT}</p></article>`);
  expect(page?.markdown).toBe(`${TEXT}\n\n## 定义\n\n${TEXT}`);
});

it.each(['aside class="note"', 'div class="alert" role="alert"'])('keeps a remark in <%s>', async (tag) => {
  const remark = '升级之前先备份数据，再停掉服务。';
  // The first word of the row is the name of the element, so splitting at the space gives the end
  // tag without the attributes.
  const page = await read(
    `<article><p>${TEXT}</p><${tag}>${remark}</${tag.split(' ')[0]}><p>${TEXT}</p></article>`,
  );
  expect(page?.markdown).toBe(`${TEXT}\n\n${remark}\n\n${TEXT}`);
});

it('keeps words of a text whose names sound like surroundings', async () => {
  const page = await read(
    `<article><p>${TEXT}</p><p>点击 <span class="guimenu">文件</span> → <b class="menuitem">打印</b>。</p>
    <pre>a <span class="comment"># 注</span></pre><p>${TEXT}</p></article>`,
  );
  expect(page?.markdown).toBe(`${TEXT}\n\n点击 文件 → **打印**。\n\n\`\`\`\na # 注\n\`\`\`\n\n${TEXT}`);
});

it('keeps all questions beside the one with a long answer', async () => {
  const item = (answer: string, index: number) =>
    `<div class="accordion-item"><h2 class="accordion-header"><button aria-controls="c${index}">问${index}？</button></h2>
    <div id="c${index}" class="collapse"><div class="accordion-body">${answer}</div></div></div>`;
  // The middle answer has 600 characters, its neighbours 9 and 7. Whoever keeps just the wordiest
  // box would lose two of the three questions.
  const answers = ['在订单里申请退款。', `<p>${TEXT}</p><p>${TEXT}</p>`, '三到五天到账。'];
  const page = await read(
    `<main><h1>常见问题</h1><div class="accordion">${answers.map(item).join('')}</div></main>`,
  );
  expect(page?.markdown).toBe(
    `# 常见问题\n\n## 问0？\n\n在订单里申请退款。\n\n## 问1？\n\n${TEXT}\n\n${TEXT}\n\n## 问2？\n\n三到五天到账。`,
  );
});

it('keeps all parts of a text that stand in boxes of their own, and no other articles', async () => {
  // The wanted parts and the other articles are built alike, a heading over a short text. They
  // differ in the class, in the link within the heading and in the box around them.
  const part = (kind: string, heading: string, text: string) =>
    `<div class="${kind}"><h3>${heading}</h3><div>${text}</div></div>`;
  const parts = [
    ['职位描述', '撰写需求文档，推动落地。'],
    ['工作地址', '北京海淀区'],
    ['公司介绍', `<p>${TEXT}</p><p>${TEXT}</p>`],
  ];
  const others = ['甲', '乙'].map((name) =>
    part('related-card', `<a href="/${name}">${name}</a>`, '另一个职位的介绍，一句话。'),
  );
  const page = await read(
    `<div>${parts.map(([heading = '', text = '']) => part('part', heading, text)).join('')}</div><div>${others.join('')}</div>`,
  );
  expect(page?.markdown).toBe(
    `### 职位描述\n\n撰写需求文档，推动落地。\n\n### 工作地址\n\n北京海淀区\n\n### 公司介绍\n\n${TEXT}\n\n${TEXT}`,
  );
});

it('makes pictures of diagrams and links of what plays, and marks what only scripts can draw', async () => {
  // Two icons, one small by its width and the other by its viewBox. Neither may leave a trace in
  // the result, not even the word in the second.
  const icon = '<svg width="16"><path d="M0 0h9"/></svg><svg viewBox="0 0 24 24"><text>新</text></svg>';
  const [diagram, formula] = ['', ' class="MathJax"'].map(
    (name) => `<pre${name}><svg><symbol></symbol><text>一&nbsp;二</text></svg></pre>`,
  );
  const players = [
    '<p><video><source src="/1.mp4"></video></p>',
    '<audio src="/2.mp3"></audio>',
    '<div><iframe src="//player.bilibili.com/?a=1"></iframe></div><iframe src="https://ads.example.com/"></iframe>',
  ];
  const parts = [icon, diagram, formula, '<figure><canvas></canvas></figure>', ...players];
  const page = await read(`<article><p>${TEXT}</p>${parts.join('')}<p>${TEXT}</p></article>`);
  const picture = /base64,(.+?)\)/.exec(page?.markdown ?? '');
  // As a file of its own the drawing needs the namespace, which the page did not write. It must
  // also be valid XML, which knows no nbsp entity, so the character itself stands there.
  expect(Buffer.from(picture?.[1] ?? '', 'base64').toString()).toBe(
    '<svg xmlns="http://www.w3.org/2000/svg" style=";background:white"><symbol/><text>一\u00a0二</text></svg>',
  );
  // Splitting at the blank lines checks number and order at once. The icons and the frame from the
  // host for advertisements have no entry, so either of them would make the list too long.
  expect(page?.markdown?.replace(picture?.[1] ?? '', '…').split('\n\n')).toEqual([
    TEXT,
    '![](data:image/svg+xml;base64,…)',
    '![](data:image/none,)',
    '[视频](https://example.com/1.mp4)',
    '[录音](https://example.com/2.mp3)',
    '[视频](https://player.bilibili.com/?a=1)',
    TEXT,
  ]);
});

it('keeps a short table with links, and the attachments below the text', async () => {
  // One of the two columns is all links, yet this is part of the text, unlike the links to
  // neighbouring articles below it.
  const needed =
    '<div><table><tr><td><a href="/a">面粉</a><td>200 克<tr><td><a href="/b">糖</a><td>9 克</table></div>';
  // The address is that of a script and the same for both, so it is the words of the link that
  // tell of a document.
  const file = (name: string) => `<li>附件【<a href="/get?id=1">${name}</a>】已下载8次</li>`;
  const neighbours =
    '<div class="pager"><p>上一篇：<a href="/1">甲</a></p><p>下一篇：<a href="/2">乙</a></p></div>';
  // This link leads to a document, too, so such a link alone must not keep a box that stands
  // beside the article.
  const others = '<div class="sidebar"><h2>下载</h2><ul><li><a href="/old.doc">旧表格</a></li></ul></div>';
  const page =
    await read(`<title>题</title><div><h1>通知</h1><div><div><p>${TEXT}</p>${needed}<p>${TEXT}</p>${neighbours}</div></div>
    <p>附件：</p><ul>${file('甲.docx')}${file('乙.pdf')}</ul></div>${others}`);
  const link = '](https://example.com/';
  // The table has no header, but Markdown asks for one, hence the empty first row.
  expect(page?.markdown?.replaceAll(TEXT, '…')).toBe(
    `# 通知\n\n…\n\n|  |  |\n| --- | --- |\n| [面粉${link}a) | 200 克 |\n| [糖${link}b) | 9 克 |\n\n…\n\n附件：\n
- 附件【[甲.docx${link}get?id=1)】已下载8次\n- 附件【[乙.pdf${link}get?id=1)】已下载8次`,
  );
});

describe('of a page, the whole text comes, and nothing that stands around it', () => {
  // A whole sentence with its full stop, so that it reads as running text, and with the marker in
  // front by which the check below finds it again.
  const p = (word: string) =>
    `<p>${word}：工作人员每周两次检测水质，结果公布在网站上，居民可以随时查看。</p>`;
  // Replacing each character by a list item works as a loop over the four names. The word given
  // stands in every link, so that a list which slips through can be told by it.
  const links = (word: string) =>
    `<ul>${'甲乙丙丁'.replace(/./g, (name) => `<li><a href="/${name}">${word}${name}的标题</a></li>`)}</ul>`;
  const menu = `<div class="top">${links('菜单')}</div>`;

  // Each row has a description, the HTML of the page between menu and footer, and the markers
  // wanted in the order of their first appearance.
  it.each([
    [
      'chapters whose names sound like surroundings',
      `<div class="chapter">${p('甲')}<div class="sect1" id="comments"><h2>乙</h2>${p('丙')}</div>
        <div class="sect1" id="login"><h2>丁</h2><p>戊</p></div>
        <div class="sect1"><h2>己</h2>${p('庚').repeat(9)}</div></div>`,
      '甲乙丙丁戊己庚',
    ],
    [
      'what an article has below it in the same box',
      `<div class="left"><div class="text">${p('甲').repeat(5)}</div><div class="share-box">分享到：<a href="/w">微博</a></div>
        <div class="xg"><h3>相关阅读</h3>${links('推荐')}</div><div class="ad">广告</div>
        <div class="comments"><h3>评论</h3>${'<div class="comment"><a href="/u">读者</a><p>支持一下</p></div>'.repeat(9)}</div></div><div class="right">${links('热点')}</div>`,
      '甲',
    ],
    [
      'pictures in boxes called "media", and code that is only a comment',
      `<div>${p('甲')}<div class="media"><img src="a.png"><div class="caption">乙</div></div><pre><span class="comment"># 丙</span></pre>${p('丁')}</div>`,
      '甲乙丙丁',
    ],
    [
      'a text after hundreds of short lines',
      `<div>${'<p>甲</p>'.repeat(300)}<div>${p('乙').repeat(9)}</div></div>`,
      '甲乙',
    ],
    [
      'a list of short words',
      `<div>${'<dl><dt>甲这个词</dt><dd>乙这个意思</dd></dl>'.repeat(40)}</div>`,
      '甲乙',
    ],
    [
      'lines without paragraphs',
      `<div id="content">${'甲，读到夜里才睡，天亮又醒。<br><br>'.repeat(20)}</div>`,
      '甲',
    ],
    [
      'a heading above other lines, and none below the text',
      `<div><h1>甲</h1><div>发布时间：昨天</div><div>${p('乙').repeat(5)}</div><h3>热点</h3>${links('热点')}</div>`,
      '甲乙',
    ],
    [
      'a talk without headings',
      '甲乙丙'.replace(/./g, (name) => `<article><div class="said">${p(name).repeat(4)}</div></article>`),
      '甲乙丙',
    ],
    [
      'what people write in a forum',
      `<div><table><tr><td class="pls">推荐<td class="vwthd"><h1>题</h1><a href="/a">广告</a></table>${'甲乙丙'.replace(
        /./g,
        (name) =>
          `<div id="post_${name}"><table><tr><td class="pls"><a href="/u">名字</a><td><div class="pct"><table><tr><td>${p(name).repeat(3)}</table></div></table></div>`,
      )}</div>`,
      '甲乙丙',
    ],
    [
      'a text without its own contents',
      `<div><div id="toc"><h2>目录</h2>${'乙丙丁'.replace(/./g, (name) => `<li><a href="#${name}">${name}的用法</a>`)}</div>${p('甲').repeat(5)}
        <p>见${'戊己庚'.replace(/./g, (name) => `<a href="#${name}">${name}的使用方法</a>`)}</p></div>`,
      '甲戊己庚',
    ],
    [
      'what sums a text up below its title, and a box that says why a thing is recommended',
      `<div><h1>题</h1><div class="date">热点</div><div class="summary">${p('甲')}</div>
        <div>${p('乙').repeat(5)}<div class="recommend"><h3>丙</h3><p>丁，很好吃。</p></div>${p('戊').repeat(5)}</div></div>`,
      '甲乙丙丁戊',
    ],
    [
      'a note that is a mere link, in the footer of a page',
      `<main>${p('甲').repeat(5)}<p>${TEXT}<sup><a href="#n1">1</a></sup></p></main>
        <footer><ol><li id="n1"><a href="https://example.org/">乙</a></li></ol><p>版权</p></footer>`,
      '甲乙',
    ],
    [
      'lines that sound like tools, and lists of links, among the paragraphs of a text',
      `<div><h1>题</h1><p>上一篇《<a href="/1">水</a>》里装好了甲。</p>${p('乙')}<h2>其他</h2><ul><li><a href="/2">丙</a></li></ul>
        <div class="related"><a href="/3">丁</a></div><ol><li>返回</li><li>打印戊</li></ol>${p('己')}</div>`,
      '甲乙丙丁戊己',
    ],
    [
      'facts between a title and its text, and a box called "share" below it that has none to press',
      `<div><h1>题</h1><div class="info"><p>地点：甲</p></div><div class="text">${p('乙').repeat(3)}</div><div class="share"><p>丙，记得带伞。</p></div></div>
        <div class="others">${links('推荐')}</div>`,
      '甲乙丙',
    ],
    [
      'the answers of people who talk to each other',
      `<main><h1>题</h1><p>甲，你们怎么看这条河边的步道？</p><ul class="comments">${'乙丙丁'.replace(/./g, (name) => `<li class="comment">${p(name)}</li>`)}</ul></main>`,
      '甲乙丙丁',
    ],
    [
      'the whole of a folded text, without the beginning that stands before it',
      `<div><h1>题</h1><div class="short"><p>乙：工作人员……</p><a>(展开全部)</a></div><div class="all">${p('乙').repeat(3)}</div>
        <div><h2>甲</h2><span>播报 编辑</span></div>${p('丙')}</div>`,
      '乙甲丙',
    ],
    ['an album', `<div>${'<p><img src="a.png"></p>'.repeat(9)}<p>甲</p></div>`, '甲'],
  ])('%s', async (_what, text, wanted) => {
    const foot = '<div class="foot"><p>版权所有 某某网站</p></div>';
    // A page without an article gives an empty string here, so the case fails by comparison and
    // shows which markers are lacking.
    const markdown = (await read(`<title>题</title>${menu}${text}${foot}`))?.markdown ?? '';
    // The words before the brackets stand for what surrounds a text, the single characters within
    // them for its parts. No row wants any of the words, so one that slips through spoils the
    // comparison.
    const words = /菜单|推荐|热点|微博|广告|读者|版权|展开|编辑|[甲乙丙丁戊己庚]/g;
    // A set keeps the order in which its entries first came, so nine paragraphs marked 甲 count
    // once, while parts in the wrong order fail. The folded text wants 乙甲丙, for instance, as its
    // heading 甲 stands below the first part.
    expect([...new Set(markdown.match(words))].join('')).toBe(wanted);
    // The picture has to come through where the row has one, and must not turn up elsewhere.
    expect(markdown.includes('![](https://example.com/a.png)')).toBe(text.includes('<img'));
  });
});
