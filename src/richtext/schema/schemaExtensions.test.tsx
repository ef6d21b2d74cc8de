/*
 * Runs the whole schema in a bare editor, with the Markdown reader and writer around it. A test
 * opens a note or an empty document, types, runs a command or selects, and then compares either
 * the node tree or the Markdown that would be stored. All tests share the one `editor` variable:
 * `open` must come first, since `type` and `stored` use whatever editor it holds, and it is
 * destroyed after each test. Positions are those of ProseMirror, where the start and the end of a
 * block count as one each.
 */
import { Editor } from '@tiptap/core';
import { afterEach, expect, it } from 'vitest';
import { clipboardMarkdown } from '../bridge/clipboardMarkdown';
import { markdownToFragment } from '../bridge/readMarkdown';
import { writeMarkdown } from '../bridge/writeMarkdown';
import { schemaExtensions } from './schemaExtensions';
import { typeInto } from './testTyping';

let editor: Editor;
afterEach(() => editor.destroy());

function open(markdown: string): void {
  // The editor's own views extend many of them once more.
  editor = new Editor({ extensions: schemaExtensions().map((extension) => extension.extend()) });
  const { tr, doc } = editor.state;
  // Puts the parsed note in place of the whole document without typing it, so no input rule has a
  // say. For an empty string the blank paragraph of the new editor stays, and there is something
  // to type in.
  if (markdown)
    editor.view.dispatch(tr.replaceWith(0, doc.content.size, markdownToFragment(editor.schema, markdown)));
}

const type = (text: string) => typeInto(editor, text);
const stored = () => writeMarkdown(editor.state.doc.content);

// Each row holds the typed text and the nodes it must become; a `\n` ends the line. In `1. - a`
// the second marker stands in the first block of a list item, so `outsideItems` declines and "- a"
// stays text. In `- > - a` the block around the caret is the quote, no list item, so a list is
// made there. For `- [ ] a` the item is the only one of its list: `makeTask` has nothing to keep
// above or below, and the task list replaces the bullet list entirely.
it.each([
  ['[[Plan]] a', 'paragraph(wikiLink("[[Plan]]"), " a")'],
  ['![[Plan]] [[]] [[#x]]', 'paragraph("![[Plan]] [[]] [[#x]]")'],
  ['$x^2$ \\(y\\)', 'paragraph(inlineMath, " ", inlineMath)'],
  ['$ x$', 'paragraph("$ x$")'],
  ['$5 and $6', 'paragraph("$5 and $6")'],
  ['从$5到$6，共$7', 'paragraph("从$5到$6，共$7")'],
  ['PATH=$HOME/bin:$PATH', 'paragraph("PATH=$HOME/bin:$PATH")'],
  ['$list[$i]', 'paragraph("$list[$i]")'],
  ['=SUM($A$1:$B$5)', 'paragraph("=SUM($A$1:$B$5)")'],
  ['$$ a', 'blockMath, paragraph("a")'],
  ['$$x^2$$a', 'blockMath, paragraph("a")'],
  ['$$\nx\n+y\n$$a', 'blockMath, paragraph("a")'],
  ['- $$x$$a', 'bulletList(listItem(blockMath, paragraph("a")))'],
  ['$$\n\n共 $$ 5$$', 'paragraph("$$"), paragraph, paragraph("共 $$ 5$$")'],
  ['``` $$ $x$', 'codeBlock("$$ $x$")'],
  ['a == b, c == d ==e==', 'paragraph("a == b, c == d ", highlight("e"))'],
  ['2 * 3 * 4 ls *.js *.ts', 'paragraph("2 * 3 * 4 ls *.js *.ts")'],
  ['a ~~ b ~~ c ** d ** _ e _', 'paragraph("a ~~ b ~~ c ** d ** _ e _")'],
  ['*a b* __c__ **d** ~~e~~', 'paragraph(italic("a b"), " ", bold("c"), " ", bold("d"), " ", strike("e"))'],
  ['_get_name __a__b _c_ d', 'paragraph("_get_name __a__b ", italic("c"), " d")'],
  ['明天**一定**要*去*。', 'paragraph("明天", bold("一定"), "要", italic("去"), "。")'],
  ['明天***一定***要 ___go___', 'paragraph("明天", bold(italic("一定")), "要 ", bold(italic("go")))'],
  ['姓名：___年龄：___，日期 __年__月_日_', 'paragraph("姓名：___年龄：___，日期 __年__月_日_")'],
  [
    'Date: __/__ at __:__ Name: __Age:__ _a_',
    'paragraph("Date: __/__ at __:__ Name: __Age:__ ", italic("a"))',
  ],
  ['苹果5$，梨6$，$x$', 'paragraph("苹果5$，梨6$，", inlineMath)'],
  ['设$|x|$和$\\|A\\|$，$a|$b', 'paragraph("设", inlineMath, "和", inlineMath, "，$a|$b")'],
  ['到25$^\\circ$C', 'paragraph("到25", inlineMath, "C")'],
  ['算2***3***4，**一定*', 'paragraph("算2***3***4，**一定*")'],
  ['3米*4米*5米，共**3**个', 'paragraph("3米*4米*5米，共", bold("3"), "个")'],
  ['周长=2*长+2*宽，面积=长*宽，体积=长*宽', 'paragraph("周长=2*长+2*宽，面积=长*宽，体积=长*宽")'],
  ['**一**、**二**和~~三~~', 'paragraph(bold("一"), "、", bold("二"), "和", strike("三"))'],
  ['VS**编辑**器（==重点==）', 'paragraph("VS", bold("编辑"), "器（", highlight("重点"), "）")'],
  ['("**a**") a_一_ 2*3*4 {**a,**b}', 'paragraph("(\\"", bold("a"), "\\") a_一_ 2*3*4 {**a,**b}")'],
  ['见[文档](https://a.org/b_(c))，好', 'paragraph("见", link("文档"), "，好")'],
  ['改main.py，list[0](item.name)，好', 'paragraph("改main.py，list[0](item.name)，好")'],
  ['修改 main.py 和 a.org 文件', 'paragraph("修改 main.py 和 ", link("a.org"), " 文件")'],
  ['见a.org，改b.py，好', 'paragraph("见", link("a.org"), "，改b.py，好")'],
  ['[x](javascript:a) \\[a](b.org)', 'paragraph("[x](javascript:a) \\\\[a](b.org)")'],
  ['网址：https://a.org/x，好', 'paragraph("网址：", link("https://a.org/x"), "，好")'],
  ['见https://a.org/路径这里 好', 'paragraph("见", link("https://a.org/路径这里"), " 好")'],
  ['- [ ] a', 'taskList(taskItem(paragraph("a")))'],
  ['1. - a', 'orderedList(listItem(paragraph("- a")))'],
  ['- 2. a', 'bulletList(listItem(paragraph("2. a")))'],
  ['- > - a', 'bulletList(listItem(blockquote(bulletList(listItem(paragraph("a"))))))'],
  ['![a](https://b.c/d) e', 'image, paragraph(" e")'],
  ['看图：![](https://b.c/d_(1).png "e")f', 'paragraph("看图："), image, paragraph("f")'],
  ['```js\na\n```\nb', 'codeBlock("a"), paragraph("b")'],
  ['~~~\n```\n~~~\nb', 'codeBlock("```"), paragraph("b")'],
  ['````c++\n```\na\n```\n````\nb', 'codeBlock("```\\na\\n```"), paragraph("b")'],
  ['```md\n```js\na\n```\n```\nb', 'codeBlock("```js\\na\\n```"), paragraph("b")'],
  ['```\n```\nb', 'codeBlock, paragraph("b")'],
])('makes of the typed %j', (text, nodes) => {
  open('');
  type(text);
  // The printed tree shows names, marks and texts but no attributes, so the LaTeX of a formula or
  // the target of a link isn't compared here.
  expect(editor.state.doc.toString()).toBe(`doc(${nodes})`);
});

// The number is the start of the item's text. In `- a\n- b` the list, item and paragraph open at
// 0, 1 and 2, "a" fills 3 to 4, two ends lead to 6, and "b" begins at 8 behind two more openings.
// The numbered list goes on with 3, as `makeTask` computes 1 + 1 + 1 from its start, the index of
// the item and one. In the last row the new task joins the task list right above it.
it.each([
  ['- a\n- b\n  - c\n- d', 8, '- a\n- [x] b\n  - c\n- d'],
  ['1. a\n2. b\n3. c', 8, '1. a\n\n- [x] b\n\n3. c'],
  ['- [ ] a\n- b', 10, '- [ ] a\n- [x] b'],
])('makes a task of one item of %j', (text, at, expected) => {
  open(text);
  editor.commands.setTextSelection(at);
  type('[x] ');
  expect(stored()).toBe(expected);
});

// The source is expected to equal the line itself, except where a second value is given: an
// address in angle brackets comes back bare.
it.each([
  ['a $x^2$ <kbd>b</kbd> [c](https://a.example/x) d'],
  ['[a](https://a.example/x) b'],
  ['<https://a.example/x> b', 'https://a.example/x b'],
])('keeps what stands behind a typed fence as its source: %s', (line, source = line) => {
  open(line);
  editor.commands.setTextSelection(1);
  type('``` > ');
  expect(stored()).toBe(`\`\`\`\n> ${source}\n\`\`\``);
});

// The words lose their bold, but the link is spelled out with its target. An address that is its
// own text needs no brackets.
it('keeps the targets of links in what becomes code', () => {
  open('see [the **whole** plan](https://a.example/b) or [[Plan]], https://c.example');
  editor.commands.toggleCodeBlock();
  expect(stored()).toBe('```\nsee [the whole plan](https://a.example/b) or [[Plan]], https://c.example\n```');
});

it('gives the item that Enter makes no todo, and unlinks a task', () => {
  open('- [ ] [ab](app://todo/1)');
  editor.chain().setTextSelection(4).splitListItem('taskItem').run();
  expect(stored()).toBe('- [ ] [a](app://todo/1)\n- [ ] b');
  expect([editor.commands.unlinkTask(1), editor.commands.unlinkTask(1)]).toEqual([true, false]);
  expect(stored()).toBe('- [ ] a\n- [ ] b');
});

it('carries a note through its own HTML, as cut and paste do', () => {
  const text = [
    '[doc](README.md) [f](ftp://h/a) **`a`** \\#tag <kbd>b</kbd> =={red}c== $x$',
    '[![007](./images/a.png)](<https://a.b>)',
    '```js {1}\nx\n```',
    '<img src=x onerror="alert(1)">',
    '- [ ] [a](app://todo/1)\n\n- [ ] b',
    '[W](app://widget/1)',
  ].join('\n\n');
  open(text);
  expect([...editor.view.dom.querySelectorAll('img[src]')].map((image) => image.getAttribute('src'))).toEqual(
    ['app://images/a.png'],
  );
  editor.commands.setContent(editor.getHTML());
  expect(stored()).toBe(text);
});

// The stored target of "b" is checked again on reading, and being refused it leaves plain text. A
// background on a bare span is no highlight, while the text colour is kept in hex: 1, 2, 3 become
// `01`, `02`, `03`.
it('normalises the links of foreign HTML, and takes only a colour for one', () => {
  open('');
  editor.commands.setContent(
    '<p><a href="a.org">a</a> <a href="javascript:b" data-stored-href="javascript:b">b</a> ' +
      '<span style="background-color: red">c</span> <span style="color: rgb(1, 2, 3)">d</span></p>',
  );
  expect(stored()).toBe('[a](<https://a.org/>) b c <span style="color:#010203">d</span>');
});

// The numbers are the ends of the selection; one beyond the end of the note is clamped to it.
// Backslashes that only guard a character are dropped, so `50\*40` is copied as `50*40`. The bar
// in a table cell keeps its own, as a bare one would begin another cell. A selection within one
// word, like the bold "b", gives the word without its marks.
it.each([
  ['[x] ~a', 1, 7, '[x] ~a'],
  ['[a](https://a.b) b', 1, 2, '[a](https://a.b)'],
  ['<https://a.b/c_d_e> **f**', 1, 30, 'https://a.b/c_d_e **f**'],
  ['[a.org/?b=1](https://a.org/?b=1) [top](#top)', 1, 30, 'a.org/?b=1 [top](#top)'],
  ['- a **b** c', 5, 6, 'b'],
  ['- a\n- b', 3, 9, '- a\n- b'],
  ['```\na*b\n```', 2, 4, '*b'],
  ['C:\\\\temp\\\\a\\*b\\$1 \\<div>&nbsp;x', 1, 30, 'C:\\temp\\a*b$1 <div> x'],
  ['50\\*40\\*30\n\nC:\\\\报价', 1, 30, '50*40*30\n\nC:\\报价'],
  ['\\*a\\* **b** $x$', 1, 8, '*a* **b** $x$'],
  ['1\\. a\n\n&nbsp;&nbsp;&nbsp;&nbsp;\\# b\\\n\\\n`c\\`', 1, 30, '1. a\n\n    # b\n\n`c\\`'],
  [
    '- 2\\*3\n- **重点：**. \\<b>\n\n| a\\*b \\| c |\n| --- |',
    2,
    40,
    '- 2*3\n- **重点：**. <b>\n\n| a*b \\| c |\n| --- |',
  ],
])('copies from %j', (text, from, to, copied) => {
  open(text);
  editor.commands.setTextSelection({ from, to });
  expect(clipboardMarkdown(editor)).toBe(copied);
});
