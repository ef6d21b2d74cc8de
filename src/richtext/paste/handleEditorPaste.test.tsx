/*
 * Tests pasting from the clipboard event to the stored Markdown. Most cases render an editor,
 * place the selection by ProseMirror positions, send a made-up paste and compare the Markdown that
 * comes out. The clipboard is a record from MIME type to content, and small helpers build the
 * records that a plain text, a web page, a code editor or a rich-text editor would leave. Some
 * cases go past the event and call the view or the plain-text insertion directly.
 */
import { act } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { type NotifyAction, subscribeNotify } from '../../ui/notify/notify';
import { renderEditor } from '../editor/renderEditor';
import { insertPastedText } from './insertPastedText';

type Flavours = Readonly<Record<string, string>>;

const text = (content: string): Flavours => ({ 'text/plain': content });
/**
 * The plain flavour differs from the HTML on purpose: if a paste fell back to it, "two words"
 * would show up in the result.
 */
const html = (content: string): Flavours => ({ 'text/html': content, 'text/plain': 'two words' });
/**
 * Here the words are in the plain flavour, and the HTML holds just an "x" that must not appear.
 * The language comes from the JSON beside them.
 */
const code = (content: string, mode: string): Flavours => ({
  'text/plain': content,
  'text/html': '<meta charset="utf-8"><div style="font-family: Menlo; white-space: pre;">x</div>',
  'vscode-editor-data': JSON.stringify({ mode }),
});

function open(content = '') {
  const { editor, handle } = renderEditor(content);
  const paste = (flavours: Flavours) => {
    // A type that is absent gives an empty string, as a real DataTransfer does. There are no
    // files, so pictures from the clipboard need an event of their own.
    const clipboardData = { getData: (type: string) => flavours[type] ?? '', items: [], files: [] };
    // A plain Event has no clipboardData, so it is put on by hand. It must be cancelable for a
    // handler's preventDefault to have an effect.
    const event = Object.assign(new Event('paste', { bubbles: true, cancelable: true }), { clipboardData });
    act(() => void editor.view.dom.dispatchEvent(event));
  };
  return { editor, paste, stored: handle.getMarkdown };
}

// Each row has the clipboard and the Markdown expected in an empty note. Neighbouring rows often
// mark a boundary: "# Title" with one item stays literal and is escaped, while a second item makes
// the text count as Markdown. Likewise "报告.docx" stays a word, but "a.org/main.py?b=1" becomes a
// link. The row with "vscode-editor-data" set to "{" holds broken JSON, which must not stop the
// paste.
it.each<readonly [Flavours, string]>([
  [text('<https://a.org/x>'), '[https://a.org/x](<https://a.org/x>)'],
  [text('[文件](file:///tmp/a.txt)'), '[文件](<file:///tmp/a.txt>)'],
  [text('https://a.org/路'), '[https://a.org/路](<https://a.org/%E8%B7%AF>)'],
  [text('https://a.org/x，密码1'), '[https://a.org/x](<https://a.org/x>)，密码1'],
  [text('1.明天去买菜'), '1.明天去买菜'],
  [text('报告.docx'), '报告.docx'],
  [text('a.org/main.py?b=1'), '[a.org/main.py?b=1](<https://a.org/main.py?b=1>)'],
  [html('<p>链接：https://a.org/x，密码1</p>'), '链接：[https://a.org/x](<https://a.org/x>)，密码1'],
  [text('[x](javascript:alert(1))'), '[x](javascript:alert(1))'],
  [
    text('see a.org, [[b.com]] and `c.com $x$`'),
    'see [a.org](<http://a.org/>), [[b.com]] and \\`c.com \\$x\\$\\`',
  ],
  [code('PATH=$HOME/bin:$PATH $x$\n', 'shellscript'), 'PATH=\\$HOME/bin:\\$PATH $x$'],
  [text('cost $5 and $6, $x$'), 'cost \\$5 and \\$6, $x$'],
  [text('a\r\nb\n\n\nc\n$$\nx\n$$\nd'), 'a\nb\n\n\nc\n\n$$\nx\n$$\n\nd'],
  [text('# Title\n- a'), '\\# Title\n\\- a'],
  [text('# Title\n- a\n- b'), '# Title\n\n- a\n- b'],
  [text('| a | b |\n| --- | --- |\n| 1 | 2 |'), '| a | b |\n| --- | --- |\n| 1 | 2 |'],
  [code('# a\n- b\n- c\n\n', 'python'), '```\n# a\n- b\n- c\n```'],
  [code('# a', 'markdown'), '# a'],
  [code('__init__\n', 'python'), '\\_\\_init\\_\\_'],
  [{ ...text('a b'), 'vscode-editor-data': '{' }, 'a b'],
  [html('<dl><dt>a</dt><dt><code>b</code></dt><dd>c</dd></dl>'), 'a\n\n`b`\n\nc'],
  [
    html('<table><tr><td><pre>if a:\n  b()</pre></td><td>c</td></tr><tr><td>d</td><td>e</td></tr></table>'),
    '| `if a:`<br>`  b()` | c |\n| --- | --- |\n| d | e |',
  ],
  [
    html('<p><a href="ftp://a.org">a</a> <a href="b.org">b</a> $x$ <code>$y$</code></p>'),
    'a [b](<https://b.org/>) $x$ `$y$`',
  ],
  [
    html('<p><code>__main__</code> <code>ls *.js *.ts</code> a *b* _c_ ~~d~~ `e` **f**</p>'),
    '`__main__` `ls *.js *.ts` a \\*b\\* \\_c\\_ \\~\\~d\\~\\~ \\`e\\` \\*\\*f\\*\\*',
  ],
  [
    html(
      '<p class=MsoListParagraph><span>·<span>&nbsp; </span></span>a</p><p class=MsoListParagraph><span>·<span>&nbsp; </span></span>b</p>',
    ),
    '- a\n- b',
  ],
  [
    html(
      '<ul><li class="task-list-item" data-todo-ref="t1"><input type="checkbox"><a href="app://todo/t1">买机票</a></li></ul>',
    ),
    '- [ ] [买机票](app://todo/t1)',
  ],
  [
    html(
      '<p>图<img src="http://zezar.localhost/app/images/a.png" data-original-src="app://images/a.png"></p><button data-stored-file="app://attachments/b.pdf" data-stored-name="合同.pdf">PDF合同.pdf</button><p><a data-wiki-target="甲" href="http://zezar.localhost/w/1/#note">乙</a> <a href="http://zezar.localhost/w/1/">丙</a></p>',
    ),
    '图\n\n![](images/a.png)\n\n![合同.pdf](attachments/b.pdf)\n\n[[甲|乙]] 丙',
  ],
  [
    html(
      '<h2 style="font-weight: 700">一</h2><p><a href="https://a.cn/" style="text-decoration: underline">甲</a></p><table><caption>表<b>1</b></caption><tr><th style="font-weight: bold">乙</th></tr><tr><td>丙</td></tr></table>',
    ),
    '## 一\n\n[甲](<https://a.cn/>)\n\n表**1**\n\n| 乙 |\n| --- |\n| 丙 |',
  ],
  [
    html(
      '<h2><a href="https://a.cn/"><img src="https://a.cn/b.png"></a> 题<img src="https://a.cn/c.png"></h2>',
    ),
    '[![](https://a.cn/b.png)](<https://a.cn/>)\n\n## 题\n\n![](https://a.cn/c.png)',
  ],
  [html('<p>a</p><pre><code class="language-js">b {\n  c\n}\n</code></pre>'), 'a\n\n```js\nb {\n  c\n}\n```'],
  [html('<pre><div>a</div><div>  b</div></pre>'), '```\na\n  b\n```'],
  [html('<pre>run <code>ls</code> here</pre>'), '```\nrun ls here\n```'],
  [html('<pre><div>bash<button>Copy</button></div><span>1\n</span><code>ls\n</code></pre>'), '```\nls\n```'],
  [
    html(
      '<table><tr><td><pre>1<br>2<br></pre></td><td><pre><span style="display: block;">a</span><span style="display: block;">  b</span></pre></td></tr></table>',
    ),
    '```\na\n  b\n```',
  ],
  [html('<p>a</p><p>$$<br>x<br>$$</p><p>b</p>'), 'a\n\n$$\nx\n$$\n\nb'],
  [
    html(
      '<p>a <span class="katex"><math><annotation encoding="application/x-tex">x^2</annotation></math>x2</span></p>',
    ),
    'a $x^2$',
  ],
  [
    html(
      '<ul><li><input type="checkbox" checked> a<ul><li><label><input type="checkbox">b</label></li></ul></li><li>c</li></ul>',
    ),
    '- [x] a\n  - [ ] b\n- c',
  ],
  [
    html(
      '<ul><li role="checkbox" aria-checked="true"><img aria-roledescription="checkbox" src="https://a.org/on.png"><p>a</p></li></ul>',
    ),
    '- [x] a',
  ],
  [
    html('<table><tr><td>a</td></tr><tr><td>b</td><td>c</td></tr></table>'),
    '| a |  |\n| --- | --- |\n| b | c |',
  ],
  [
    html('<table><tr><td><input type="checkbox" checked></td><td>a</td></tr></table>'),
    '| ☑ | a |\n| --- | --- |',
  ],
  [
    html('<table><tr><th style="text-align: left">a</th><th style="text-align: right">b</th></tr></table>'),
    '| a | b |\n| --- | ---: |',
  ],
  [
    html(
      ['#1f2328', 'black', 'oklch(0.21 0.034 264)', '#c00']
        .map((color) => `<span style="color: ${color}">a </span>`)
        .join(''),
    ),
    'a a a <span style="color:#cc0000">a</span>',
  ],
  [
    html(
      '<img data-pm-slice="0 0 []" alt="图" src="data:image/png;base64,AA==" data-stored-src="images/a.png">',
    ),
    '![图](images/a.png)',
  ],
  [{ ...html('<p data-pm-slice="1 1 []">README.md $x$</p>'), ...text('README.md') }, 'README.md \\$x\\$'],
])('pastes %j', (flavours, expected) => {
  const { paste, stored } = open();
  paste(flavours);
  // Blank space at the end is left out of the comparison, but at the beginning it counts.
  expect(stored().trimEnd()).toBe(expected);
});

// The stored address of the picture is one on the web, though its data is already in the HTML. The
// spy sits on the prototype, so it hears requests from whichever XMLHttpRequest is made.
it('asks no other computer about the pictures of a page', () => {
  const ask = vi.spyOn(XMLHttpRequest.prototype, 'open');
  open().paste(html('<img src="data:image/png;base64,AA==" data-stored-src="https://a.b/c.png">'));
  expect(ask).not.toHaveBeenCalled();
  ask.mockRestore();
});

// Part of a heading, an item, a task or code gives just its words: "one" before "last" makes
// "onelast", with no sign of the source's form. The third column is what the last paragraph
// becomes, while the source must stay unchanged.
it.each([
  ['# one two', 'one', 'onelast'],
  ['- one two', 'one', 'onelast'],
  ['- [ ] one two', 'one', 'onelast'],
  ['# one two', 'one two', 'one twolast'],
  ['```\none two\n```', 'one', 'onelast'],
])('takes from %j the words "%s" into the beginning of a paragraph', (source, words, expected) => {
  const { editor, stored } = open(`${source}\n\nlast`);
  const { view } = editor;
  const places: number[] = [];
  // The `void` matters: a callback that returns false keeps `descendants` out of that node's
  // children, and for a block the expression is false, so no text would be found.
  editor.state.doc.descendants((node, position) => void (node.isText && places.push(position)));
  // The first text is the source and the second is "last". In "# one two" they begin at 1 and 10.
  const [from = 0, last = 0] = places;
  editor.commands.setTextSelection({ from, to: from + words.length });
  // Goes through the editor's own clipboard form, so that the paste sees what a real copy would
  // write.
  const { dom } = view.serializeForClipboard(editor.state.selection.content());
  editor.commands.setTextSelection(last);
  // Without an event, `pasteHTML` makes a ClipboardEvent itself. This one has no clipboard data,
  // which leaves the HTML as the sole source.
  const event = Object.assign(new Event('paste'), { clipboardData: null });
  act(() => void view.pasteHTML(dom.innerHTML, event));
  expect(stored().trimEnd()).toBe(`${source}\n\n${expected}`);
});

it('leaves a heading its form beside a selected picture', () => {
  const { editor, paste, stored } = open('words\n\n![a](images/a.png)');
  // The paragraph "words" fills positions 0 to 7: five letters and its two edges. The picture
  // therefore starts at 7.
  editor.commands.setNodeSelection(7);
  paste(html('<h1>Title</h1>'));
  expect(stored()).toBe('words\n\n![a](images/a.png)\n\n# Title');
});

it('takes the picture itself where an Office program adds it to its place', async () => {
  // Saving answers with a fixed path, which must turn up in the Markdown in place of the local
  // path in the HTML.
  startFakeCore({ 'image:save-from-buffer': () => ({ success: true, data: 'images/a.png' }) });
  const { editor, handle } = renderEditor('');
  const picture = new File([], 'image.png', { type: 'image/png' });
  // The file is made empty, so the bytes to be saved are supplied here.
  Object.assign(picture, { arrayBuffer: async () => new ArrayBuffer(1) });
  // The HTML and the picture come together, and the HTML only points to a temporary file. The
  // helper above offers no files, hence the separate clipboard.
  const clipboardData = {
    getData: (type: string) => (type === 'text/html' ? '<img src="file:///C:/Temp/msohtmlclip1/1.png">' : ''),
    items: [{ type: picture.type, getAsFile: () => picture }],
    files: [picture],
  };
  const event = Object.assign(new Event('paste', { bubbles: true, cancelable: true }), { clipboardData });
  act(() => void editor.view.dom.dispatchEvent(event));
  // The picture is saved asynchronously, so its final address can be expected only after this.
  await handle.flushUploads();
  // The name is generated on pasting, so only its shape is compared.
  expect(handle.getMarkdown()).toMatch(/^!\[paste_\w+\.png\]\(images\/a\.png\)/);
});

/**
 * Text as copied from a ProseMirror editor, which it marks with `data-pm-slice`: open by one level
 * at both ends, with no surrounding nodes. The content goes into the HTML unescaped, so it must
 * hold no markup.
 */
const own = (content: string): Flavours => ({
  ...text(content),
  'text/html': `<p data-pm-slice="1 1 []">${content}</p>`,
});

it.each([
  [text('https://a.org'), '[one](<https://a.org/>) two'],
  [text('www.a.org'), '[one](<https://www.a.org/>) two'],
  [text('[x](https://a.org)'), '[one](<https://a.org/>) two'],
  [text('a.org'), '[a.org](<https://a.org/>) two'],
  [text('main.py'), 'main.py two'],
  [own('https://a.org'), '[one](<https://a.org/>) two'],
  [own('a.org'), 'a.org two'],
])('pastes %j over a word', (flavours, expected) => {
  const { editor, paste, stored } = open('one two');
  // Text in the first paragraph begins at 1, so this selects "one".
  editor.commands.setTextSelection({ from: 1, to: 4 });
  paste(flavours);
  expect(stored()).toBe(expected);
});

// The number is where the text begins: 1 in a paragraph, and 4 in the first cell, behind the
// openings of table, row, cell and paragraph. Adding the six characters of "Total:" puts the caret
// right behind the colon.
it.each([
  ['| Total: | b |\n| --- | --- |\n| c | d |', 4, '| Total:7 % | b |\n| --- | --- |\n| c | d |'],
  ['Total: a', 1, 'Total:7 % a'],
])('adds a single cell of a spreadsheet to the text in %j', (content, start, expected) => {
  const { editor, paste, stored } = open(content);
  editor.commands.setTextSelection(start + 'Total:'.length);
  paste(html('<table><tr><td>7 %</td></tr></table>'));
  expect(stored()).toBe(expected);
});

const ITEMS = '<ul><li>甲</li><li>乙</li></ul>';
const LINKED = '- [x] [买票](app://todo/a)\n  - [ ] 订房';

// The first pasted line takes the place of the words alone, so tick, link and subtasks stay.
// Further lines become items of the same kind behind it, unticked in a task list. A nested item
// goes ahead of the one already below, and even a pasted unticked box doesn't clear the tick.
it.each([
  [LINKED, ITEMS, '- [x] [甲](app://todo/a)\n  - [ ] 订房\n- [ ] 乙'],
  [LINKED, '<p>甲</p><p>乙</p>', '- [x] [甲](app://todo/a)\n  - [ ] 订房\n- [ ] 乙'],
  [LINKED, '<ul><li>甲<ul><li>乙</li></ul></li></ul>', '- [x] [甲](app://todo/a)\n  - 乙\n  - [ ] 订房'],
  [LINKED, '<ul><li><input type="checkbox">甲</li></ul>', '- [x] [甲](app://todo/a)\n  - [ ] 订房'],
  ['- 买票\n  - 订房', ITEMS, '- 甲\n  - 订房\n- 乙'],
])(
  'leaves %j its todo and what stands below where its words give place to %s',
  (content, pasted, expected) => {
    const { editor, paste, stored } = open(content);
    // List, item and paragraph open before the text, which so begins at 3, and the words replaced
    // are two characters long.
    editor.commands.setTextSelection({ from: 3, to: 5 });
    paste(html(pasted));
    expect(stored()).toBe(expected);
  },
);

it('puts the lists of a page behind an item of its kind, and into no quote', () => {
  const { editor, paste, stored } = open('- 丙\n- 丁');
  // Behind "丙", so the pasted items have to come between the two that exist.
  editor.commands.setTextSelection(4);
  paste(html(`${ITEMS}<ol><li>戊</li></ol><blockquote>己</blockquote>`));
  // The `[^>]*` leaves the signs of the items open but allows no quote before "己", which must
  // itself be quoted.
  expect(stored()).toMatch(/^- 丙\n[^>]*甲\n[^>]*乙\n[^>]*戊\n\s*> 己\n/);
});

/**
 * Both samples are long but a single sentence. The dot in "Dr." must not count as the end of one.
 */
const CHINESE = '给王老师打电话，确认下周三下午三点的家长会是否改期，顺便问一下需要带哪些材料';
const ENGLISH = "Call Dr. Miller's office to move the children's check-up to a day after the holidays";

// Short lines and single sentences are taken as a list, one task for each paragraph. A letter,
// with a greeting and paragraphs of several sentences, stays in one task. The row of nine has one
// such paragraph among short lines and still counts as a list.
it.each([
  [['买牛奶', CHINESE, '交水电费'], 3],
  [[CHINESE, CHINESE, CHINESE], 3],
  [['Milk', ENGLISH, ENGLISH], 3],
  [['Milk', 'Bread', 'Rice', 'Salt', 'Tea', 'Soap', `${ENGLISH}. ${ENGLISH}.`, ENGLISH, ENGLISH], 9],
  [['您好：', `${CHINESE}。${CHINESE}。`, '\u00a0', `${CHINESE}。${CHINESE}。`, '谢谢！'], 1],
  [['Hello,', `${ENGLISH}. ${ENGLISH}.`, `${ENGLISH}. ${ENGLISH}.`, 'Thanks'], 1],
])('puts %j into an empty task, and makes %i of it', (paragraphs, count) => {
  const { editor, paste, stored } = open('- [ ] x');
  // Takes out the "x" at 3, which leaves an empty task with the caret's place at the same
  // position.
  editor.view.dispatch(editor.state.tr.delete(3, 4));
  editor.commands.setTextSelection(3);
  paste(html(paragraphs.map((line) => `<p>${line}</p>`).join('')));
  expect(stored().match(/- \[ \]/g)).toHaveLength(count);
});

// The typing and the paste follow at once, and the history would normally join such neighbouring
// changes. One undo must nevertheless remove just the paste.
it.each([text('one'), html('<b>one</b>')])('takes back %j without what was typed just before', (flavours) => {
  const { editor, paste, stored } = open();
  editor.commands.insertContent('typed');
  paste(flavours);
  editor.commands.undo();
  expect(stored()).toBe('typed');
});

it('keeps the paragraphs of a text that is pasted plain, and none of its links and formulas', () => {
  const { editor, stored } = open('上');
  editor.commands.setTextSelection(2);
  // Mixes both kinds of line ending. The two blank lines before "# 三" must leave one empty
  // paragraph, and the break at the very end must leave nothing.
  insertPastedText(editor.view, '一 $x$\r\n二\r\n\r\na.org\n\n\n# 三\n', { plain: true });
  expect(stored()).toBe('上一 \\$x\\$\n二\n\na.org\n\n\n\\# 三');
});

// The same kind of text becomes a heading and a list in an empty note, as a row above shows.
it('pastes into code as it stands', () => {
  const { editor, paste, stored } = open('```\nx\n```');
  editor.commands.setTextSelection(2);
  paste(text('# a\n- b\n- c'));
  expect(stored()).toBe('```\nx# a\n- b\n- c\n```');
});

// The action of the toast puts the pasted characters back as literal text, hence the escaped signs
// in the first row. "typed" stays in both. Once "!" follows the paste, the action must change
// nothing.
it.each([
  ['', 'typed\\*\\*a\\*\\*\n\\`b\\`'],
  ['!', 'typed**a**\n`b`!'],
])('takes back only the paste, and only while nothing follows it: %j', (later, expected) => {
  const actions: NotifyAction[] = [];
  // Collects the toasts that offer an action. What `subscribeNotify` returns is called when the
  // test ends, so the listener doesn't outlive it.
  onTestFinished(
    subscribeNotify((event) => event.type === 'toast' && event.action && actions.push(event.action)),
  );
  const { editor, paste, stored } = open();
  editor.commands.insertContent('typed');
  paste(text('**a**\n`b`'));
  if (later)
    editor.view.dispatch(editor.state.tr.insert(editor.state.selection.from, editor.schema.text(later)));
  actions[0]?.onClick();
  expect(stored()).toBe(expected);
});
