/*
 * Pins down how editor blocks become stored Markdown and how that Markdown reads back. Small
 * helpers build nodes on the shared schema, `write` stores them without a source to keep bytes
 * from, `read` parses a text, and `rewrite` runs a text through both. The groups differ in what
 * they demand: a full round trip, a written form that a second pass leaves alone, a text that
 * doesn't change at all, or just the shape of what was read. The preview is rendered from the same
 * stored text, to see that it agrees.
 */
import { type Attrs, Fragment, type Mark, type Node } from '@tiptap/pm/model';
import { afterEach, describe, expect, it } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import { useTodoCacheStore } from '../../store/todos/todoCache';
import { containsFunctionSource } from './containsFunctionSource';
import { markdownToFragment } from './readMarkdown';
import { previewHtml, rewrite, schema } from './testRoundTrip';
import { writeMarkdown } from './writeMarkdown';

type Content = Node | string;
const toNode = (content: Content) => (typeof content === 'string' ? schema.text(content) : content);
/**
 * `schema.node` checks the content and throws when the schema forbids it. `cell` below uses
 * `create`, which doesn't check, so that it can put a quote into a header cell.
 */
const node = (name: string, ...content: Content[]) => schema.node(name, null, content.map(toNode));
/** What an earlier edition has left open can hold all blocks. */
const cell = (name: string, content: Node, attrs?: Attrs) =>
  schema.nodes[name]?.create(attrs, content) ?? content;
const p = (...content: Content[]) => node('paragraph', ...content);
/**
 * The order of the marks given here has no effect, since `schema.text` sorts them by their rank in
 * the schema.
 */
const marked = (text: string, ...marks: (Mark | string)[]) =>
  schema.text(
    text,
    marks.map((mark) => (typeof mark === 'string' ? schema.mark(mark) : mark)),
  );
const math = (latex: string) => schema.node('inlineMath', { latex });
/**
 * Nodes are immutable, so one break can stand in many documents.
 */
const br = node('hardBreak');
const red = schema.mark('highlight', { color: '#ef4444' });
const link = schema.mark('link', { href: 'https://a.b/', title: 'a "b"' });
/**
 * Columns come first: `merged(2, 1, content)` covers two columns of one row.
 */
const merged = (colspan: number, rowspan: number, content: Node) =>
  cell('tableCell', content, { colspan, rowspan });
/**
 * The blocks come with no source, so what is tested is their written form and not text kept from
 * an earlier load.
 */
const write = (...blocks: Node[]) => writeMarkdown(Fragment.from(blocks));
const read = (text: string) => markdownToFragment(schema, text);

describe('what was typed', () => {
  // Each pair must hold in both directions. The escapes matter as much as their absence: "5 $ and
  // 6 $" needs backslashes, or the dollars would read as a formula, while "C++ 比 C++" must stay
  // bare.
  it.each<[string, Node]>([
    ['5 \\$ and 6 \\$', p('5 $ and 6 $')],
    ['&lt;div> &amp;amp; a < b', p('<div> &amp; a < b')],
    [
      'a\n\\# b\n\\- c\n1\\. d\n\\===\n\\::: tip',
      p('a', br, '# b', br, '- c', br, '1. d', br, '===', br, '::: tip'),
    ],
    ['a\\\n\\\nb', p('a', br, br, 'b')],
    ['[草稿]', p('[草稿]')],
    ['> [!tip] 见 [1\\](附件)', node('blockquote', p('[!tip] 见 [1](附件)'))],
    ['[a\\](b)', p('[a](b)')],
    ['C++ 比 C++, a == b, c == d', p('C++ 比 C++, a == b, c == d')],
    ['\\=\\=a\\=\\= \\+\\+b\\+\\+', p('==a== ++b++')],
    [
      'see https://a.b/~c/_d_?a==1&b==2 #tag snake_case',
      p('see https://a.b/~c/_d_?a==1&b==2 #tag snake_case'),
    ],
    ['> [!warning] Cost $5', node('blockquote', p('[!warning] Cost $5'))],
    ['- [ \\] no task', node('bulletList', node('listItem', p('[ ] no task')))],
    ['<strong>Note:</strong>text **b**', p(marked('Note:', 'bold'), 'text ', marked('b', 'bold'))],
    ['**重点：**这是', p(marked('重点：', 'bold'), '这是')],
    [
      '++a++ <u>**b**</u> <u>c\\*</u>',
      p(marked('a', 'underline'), ' ', marked('b', 'underline', 'bold'), ' ', marked('c*', 'underline')),
    ],
    ['=={#ef4444}a==', p(marked('a', red))],
    ['<mark data-color="#ef4444" style="background-color:#ef4444">*a*</mark>', p(marked('a', red, 'italic'))],
    ['wow\\![**`a`**](<https://a.b/> "a \\"b\\"")', p('wow!', marked('a', link, 'bold', 'code'))],
    ['`` `a` ``', p(marked('`a`', 'code'))],
    ['\\(x\\)5', p(math('x'), '5')],
    ['\\(x=\\)y', p(math('x='), 'y')],
    ['\\(x=\\)(y)', p(math('x='), '(y)')],
    ['````\n```\n````', node('codeBlock', '```')],
  ])('is stored as %j and reads back', (stored, block) => {
    expect(write(block)).toBe(stored);
    // A fragment's JSON is a list of its nodes. Comparing it with a list of one also proves that
    // the text wasn't split into several blocks.
    expect(read(stored).toJSON()).toEqual([block.toJSON()]);
  });

  // Writing changes these blocks, so they can't be compared with what is read back: the blank of
  // "bold " moves out of the bold, and breaks at the end of a paragraph are dropped. Between "a"
  // and "b" stand three empty paragraphs, written as five line ends. `readGap` finds four empty
  // lines there, takes one as the divider and returns three.
  it.each<[string, ...Node[]]>([
    ['**bold** next', p(marked('bold ', 'bold'), 'next')],
    ['$a$ $b$', p(math('a'), math('b'))],
    ['a', p('a', br, br)],
    ['a\n\n\n\n\nb', p('a'), p('\u200b'), p(), p('\u200b'), p('\u200bb')],
    ['[[Cost $5]] ![[a_b_]] [[N#P|x]]', p('[[Cost $5]] ![[a_b_]] [[N#P|x]]')],
    ['&nbsp;&nbsp;&nbsp;&nbsp;no code', p('    no code')],
    [
      '> - a\n>\n> &nbsp;&nbsp;no item',
      node('blockquote', node('bulletList', node('listItem', p('a'))), p('  no item')),
    ],
    ['- a\n\n&nbsp;&nbsp;no item', node('bulletList', node('listItem', p('a'))), p('  no item')],
    ['=={#ef4444}a==', p(marked('a', schema.mark('highlight', { color: 'rgb(239, 68, 68)' })))],
    [
      '<span style="color:#010203">a</span>',
      p(marked('a', schema.mark('textColor', { color: 'rgba(1,2,3,0.5)' }))),
    ],
    ['[Habit 2](app://widget/a%2F%23)', schema.node('widgetEmbed', { reference: 'a/#', title: 'Habit [2]' })],
    [
      '| a\\|b<br>[c](<https://a.b/> "a \\"b\\"")<br>![](images/d.png) |\n| --- |',
      node(
        'table',
        node(
          'tableRow',
          node('tableHeader', p('a|b'), p(marked('c', link)), schema.node('image', { src: 'images/d.png' })),
        ),
      ),
    ],
    [
      '| 苹果 |\n| --- |',
      node('table', node('tableRow', cell('tableHeader', node('blockquote', p('[!tip] 苹果'))))),
    ],
    [
      '| -5°C |\n| --- |',
      node('table', node('tableRow', cell('tableHeader', node('blockquote', p('[!tip]-5°C'))))),
    ],
  ])('is stored as %j', (stored, ...blocks) => {
    expect(write(...blocks)).toBe(stored);
    // A second pass must change nothing, or a note would drift each time that it is written.
    // `rewrite` also checks the document against the schema, so a text that reads as an invalid
    // tree fails here.
    expect(rewrite(stored)).toBe(stored);
  });

  it('shows in the preview with the marks that it was given', () => {
    // The colon and the brackets touch letters. By the rules of CommonMark, stars can't close or
    // open emphasis there, so plain `**` and `*` would show as stars in the preview.
    const stored = write(
      p(marked('Note:', 'bold'), 'a', marked('(b)', 'italic'), 'c', marked('d', red, 'strike')),
    );
    expect(previewHtml(stored)).toMatch(
      /<strong>Note:<\/strong>a<em>\(b\)<\/em>c<mark [^>]*#ef4444"><s>d<\/s>/,
    );
  });
});

it('keeps what the cells of a table with merged ones hold', () => {
  const board = schema.node('whiteboardEmbed', { reference: 'b-1' });
  // The brackets in the alternative text and the quotes in the title would end their own field
  // early if they were stored without escapes.
  const picture = schema.node('image', { src: 'app://images/1_a.png', alt: '图 [1]', title: 'a "b"' });
  const linked = schema.node('image', { src: 'https://a.b/c.png', href: 'https://a.b/?c=1&d=2' });
  // Each entry fills the left cell of one row: a picture with text below it, a linked picture, an
  // embed, and a link within the page.
  const contents = [
    [picture, p('下面')],
    [linked],
    [board],
    [p(marked('顶', schema.mark('link', { href: '#top' })))],
  ];
  const title = p('见 ', marked('a <b>', link, 'bold'), marked('c', link, 'code'), '。');
  // The first cell spans both columns and has a width for each: 120 for the first, 0 for the
  // second, which has none set. The rows below agree with it, as their left cells repeat 120 and
  // their right ones give no width.
  const table = node(
    'table',
    node('tableRow', schema.node('tableCell', { colspan: 2, align: 'center', colwidth: [120, 0] }, title)),
    ...contents.map((content) =>
      node('tableRow', schema.node('tableCell', { colwidth: [120] }, content), node('tableCell', p('x'))),
    ),
  );
  const stored = write(table);
  // The JSON includes the attributes, so spans, alignment, widths and the addresses of pictures
  // must all survive, not just the words.
  expect(read(stored).firstChild?.toJSON()).toEqual(table.toJSON());
  // As who looks for the files of a note finds it.
  expect(stored).toContain('](app://images/1_a.png ');
  // The link has to enclose the bold text, and "<b>" must show as words instead of becoming a tag.
  expect(previewHtml(stored)).toContain(
    '<a href="https://a.b/" title="a &quot;b&quot;"><strong>a &lt;b&gt;</strong></a>',
  );
  // A wiki link in the cell becomes a link with its ampersand escaped, while the same brackets
  // inside code must stay code.
  const toNotes = p('[[A & B|见]] ', marked('[[c]]', 'code'));
  expect(previewHtml(write(node('table', node('tableRow', merged(2, 1, toNotes)))))).toMatch(
    /<a [^>]*data-wiki-target="A &amp; B"[^>]*>见<\/a> <code>\[\[c\]\]<\/code>/,
  );
  const list = node(
    'taskList',
    schema.node('taskItem', { checked: true }, p('买菜')),
    node('taskItem', p('做饭')),
  );
  // The stored text holds a backslash and an "n" between the two tasks, not a line end. Each task
  // keeps its box, ticked or not, in these plain words.
  expect(write(node('table', node('tableRow', merged(2, 1, list))))).toContain(
    '"text":"[x] 买菜\\n[ ] 做饭"',
  );
});

it('keeps the formats of a table with merged cells', () => {
  const color = schema.mark('textColor', { color: '#ff0000' });
  const title = p(
    marked('姓名', 'bold'),
    marked('    ', 'underline'),
    br,
    marked('100', 'strike', color),
    ' 80 ',
    marked('a', red),
  );
  const table = node(
    'table',
    node('tableRow', merged(2, 1, title)),
    node(
      'tableRow',
      node('tableCell', p(math('a<"b"'), ' 元')),
      node('tableCell', p(marked('a&b', 'code', 'italic'))),
    ),
  );
  const stored = write(table);
  // "text" has the words alone, without colours, bold or strike. The comparison below can succeed
  // only if the marks are stored beside it, including the underline that covers nothing but
  // blanks.
  expect(stored).toContain('"text":"姓名    \\n100 80 a"');
  // `eq` compares types, attributes, marks and content all the way down.
  expect(read(stored).firstChild?.eq(table)).toBe(true);
  expect(rewrite(stored)).toBe(stored);
});

// Even the oddities must survive: a definition that nothing uses, two lists told apart by their
// bullets, and empty lines at the start. The 120 nested quotes go past `DEEPEST_LEVEL`, so
// `readBlock` keeps them as one verbatim block.
describe('a stored block that is written anew', () => {
  it.each([
    '---\ntitle:  a *b*\n---\n\ntext',
    '<details>\n<summary>a  b</summary>\n\nPress <kbd>Ctrl</kbd> <!-- c --> [](<https://a.b>)\n\n</details>',
    'wow\\![](<https://a.b>)',
    '[a][b] [b] [b][]\n\n![c][b]\n\n[b]: https://a.b "t"\n[unused]: x',
    '正文[^1]。\n\n[^1]: 见  《呐喊》\n[^2]: https://a.b',
    '[![a](https://a.b/c.png "t")](<https://a.b>)',
    '| a | b | c |\n| :--- | :---: | ---: |\n| `x\\|y` | **b** | [[N\\|x]] |',
    '```js title="a.js" {1}\nx\n```',
    '\\#tag #tag \\@red{x} \\[\\[no link\\]\\] a&nbsp;b',
    '[doc](README.md) [f](ftp://h/a) [t](#top) [n](<app://note/1>) [f](<file:///tmp/a.txt>)',
    '![a](<images/我的 图.png>)',
    '- # heading\n- > quote\n- ![a](images/a.png)\n  text',
    '- [ ] a\n- b\n- [x] c\n  - [ ] d',
    '7. a\n\n8. b',
    '- a\n\n* b',
    `${'> '.repeat(120)}deep`,
    '\n\n  a  b\n\n\n\nc\n',
  ])('stays %j', (text) => {
    expect(rewrite(text)).toBe(text);
  });

  // These texts have another written form, which they take once and then keep. The numbered list
  // with a task in it, for example, becomes three lists, and the last one counts from 1 again.
  it.each([
    ['![a](images/我的 图.png)', '![a](<images/我的 图.png>)'],
    ['a ![b](images/b.png) c', 'a\n\n![b](images/b.png)\n\nc'],
    ['| a |\n|-|\n| b | c |', '| a |\n| --- |\n| b \\| c |'],
    [
      '<table><tr><th align="right">a*</th></tr><tr><td><b>b</b></td></tr></table>',
      '| a\\* |\n| ---: |\n| **b** |',
    ],
    ['1. a\n2. [ ] b\n3. c', '1. a\n\n- [ ] b\n\n1. c'],
    ['[Board](app://whiteboard/a%2Fb)', '[关联画布](app://whiteboard/a%2Fb)'],
    ['[a](app://todo/1)', '- [ ] [a](app://todo/1)'],
    ['see [a](app://todo/1)', 'see [a](<app://todo/1>)'],
    ['- [x] [**a** \\[b\\] 2\\*3\\*4](<app://todo/x%20y>)', '- [x] [a \\[b\\] 2\\*3\\*4](app://todo/x%20y)'],
  ])('turns from %j into %j', (text, written) => {
    expect(rewrite(text)).toBe(written);
    // What came out of the first pass is the input of the second, so the written form has to be a
    // fixed point.
    expect(rewrite(written)).toBe(written);
  });
});

it.each([
  ['==a==b==', '<paragraph(highlight("a"), "b==")>'],
  ['`==x==` $a==b$', '<paragraph(code("==x=="), " ", inlineMath)>'],
  ['a[^1]\n\n[^1]: 见《呐喊》', '<paragraph("a[^1]"), paragraph("[^1]: 见《呐喊》")>'],
  ['![a](images/a.png)', '<image>'],
  ['[[a]] ![[b]]', '<paragraph(wikiLink("[[a]]"), " ![[b]]")>'],
  [
    '<table><tr><td colspan="99">a</td></tr><tr><td rowspan="9">b</td><td>c</td><td>d</td></tr><tr></tr></table>',
    '<table(tableRow(tableCell(paragraph("a"))), tableRow(tableCell(paragraph("b")), tableCell(paragraph("c")), tableCell(paragraph("d"))), tableRow(tableCell(paragraph), tableCell(paragraph)))>',
  ],
  ['<table><tr><td colspan="2"><kbd>a</kbd></td></tr></table>', '<verbatimBlock>'],
  ['---\n\na\n\n---', '<horizontalRule, paragraph("a"), horizontalRule>'],
  ['---\na\n\n---', '<horizontalRule, paragraph("a"), horizontalRule>'],
  ['<script>alert(1)</script>\n\n[a](javascript:b)', '<verbatimBlock, paragraph("[a](javascript:b)")>'],
])('reads %j', (text, nodes) => {
  // `toString` prints node names, with marks wrapped around their text, but no attributes. In the
  // table with a colspan of 99, the width of three shows in the last row: "b" still covers its
  // first column, so two empty cells are added, not 98.
  expect(read(text).toString()).toBe(nodes);
});

describe('a linked task', () => {
  afterEach(() => useTodoCacheStore.setState({ todos: [] }));

  it('keeps its tick, whatever this window knows of the todo', () => {
    useTodoCacheStore.setState({ todos: [todoRecord({ id: 1, sync_id: 'open' })] });
    const text = '- [x] [a](app://todo/open)\n- [x] [b](app://todo/gone)';
    expect(rewrite(text)).toBe(text);
  });

  it('stays linked when it has a picture', () => {
    // The picture is indented by two, which makes it a second block of the same item. The link is
    // then still alone in the task's first line.
    const text = '- [ ] [照图买灯](app://todo/a)\n  ![b](images/b.png)';
    expect(read(text).firstChild?.firstChild?.attrs.todoRef).toBe('a');
    expect(rewrite(text)).toBe(text);
  });
});

it('refuses the source of a function unless the note speaks of one', () => {
  // The brackets are escaped, as in stored Markdown, so the check has to recognise the phrase
  // through the backslashes. The Markdown is the same in both calls; only the first text decides.
  const markdown = 'a function link() { \\[native code\\] } b';
  expect(containsFunctionSource('a b', markdown)).toBe(true);
  expect(containsFunctionSource('native code', markdown)).toBe(false);
});
