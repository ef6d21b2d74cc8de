/*
 * Renders block constructs with one shared renderer and checks callouts, containers, tasks and
 * display formulas. Two helpers cut the HTML down to what a case is about: one writes a callout as
 * `{type title: body}`, the other collects the LaTeX of block formulas. Tests of exact attributes
 * use the full HTML instead.
 */
import { expect, it } from 'vitest';
import { createMarkdownRenderer } from '../createMarkdownRenderer';

const { render } = createMarkdownRenderer({ html: true });

/** What the markup says, without the elements that only carry classes. */
const outline = (markdown: string) =>
  render(markdown)
    .replace(/<div class="markdown-callout markdown-callout-(\w+)">/g, '{$1 ')
    .replace(/<span class="markdown-callout-icon">[^<]*<\/span>/g, '')
    .replace(/<span class="markdown-callout-title">([^<]*)<\/span>/g, '$1')
    .replace(
      /<div class="markdown-callout-header"[^>]*>([^<]*)<\/div><div class="markdown-callout-content">/g,
      '$1: ',
    )
    .replace(/<\/div><\/div>/g, '}')
    .replace(/\n/g, '');

// A sign behind the bracket is swallowed only if a blank or the end follows, so `-5°C` stays whole
// in the body. A marker counts just in the first paragraph of its quote. In nested quotes each end
// must match its own beginning, or a plain quote inside a callout would close the box. Container
// names are case-sensitive, which leaves `::: Note` as text.
it.each([
  ['> [!TIP]\n> body', '{tip 提示: <p>body</p>}'],
  ['> [!tip] 标题', '{tip 标题: }'],
  ['> [!tip]text', '{tip 提示: <p>text</p>}'],
  ['> [!tip]- 标题\n> a', '{tip 标题: <p>a</p>}'],
  ['> [!tip]+\n> a', '{tip 提示: <p>a</p>}'],
  ['> [!tip]-5°C', '{tip 提示: <p>-5°C</p>}'],
  ['> [!foo] x\n>\n> - a', '{foo x: <ul><li>a</li></ul>}'],
  ['> [!tip] a <b>\n> **x**', '{tip a &lt;b&gt;: <p><strong>x</strong></p>}'],
  ['> a\n>\n> [!tip] b', '<blockquote><p>a</p><p>[!tip] b</p></blockquote>'],
  ['> [!tip] a\n> > b\n>\n> c', '{tip a: <blockquote><p>b</p></blockquote><p>c</p>}'],
  [
    '> a\n> > [!tip] b\n> > > [!bug] c\n>\n> d',
    '<blockquote><p>a</p>{tip b: {bug c: }}<p>d</p></blockquote>',
  ],
  ['::: warning Look\n*x*\n:::', '{warning Look: <p><em>x</em></p>}'],
  [':::: note\n::: notes\nx\n:::\n::::', '{note 备注: {note s: <p>x</p>}}'],
  ['[^1]: 见《呐喊》\n    b', '<p>[^1]: 见《呐喊》<br>b</p>'],
  ['::: Note\nx\n:::', '<p>::: Note<br>x<br>:::</p>'],
])('renders %j', (markdown, html) => {
  expect(outline(markdown)).toBe(html);
});

it('renders the containers that are no callouts', () => {
  expect(render('::: details\nx\n:::')).toBe(
    '<details class="markdown-callout markdown-callout-details"><summary class="markdown-callout-header">' +
      '<span class="markdown-callout-icon">📋</span><span>详情</span></summary>' +
      '<div class="markdown-callout-content"><p>x</p>\n</div></details>\n',
  );
  expect(render('::: code-group\nx\n:::')).toContain('<div class="markdown-callout-code-tabs"></div>');
  // What stands in the braces becomes the style attribute. Its quotes are escaped, or they would
  // end the attribute early.
  const custom = render('::: custom{color: "red"} Title\nx\n:::');
  expect(custom).toContain(
    '<div class="markdown-callout markdown-callout-custom" style="color: &quot;red&quot;">',
  );
  expect(custom).toContain('>Title</div>');
});

it('renders tasks, and binds to a todo what is only a link to it', () => {
  const html = render(
    '- [x] [Buy](app://todo/abc)\n- [ ] [照图](app://todo/b)\n  ![](https://e.com/c.png)\n- [ ] see [a](app://todo/1) and [b](app://todo/2)\n  - plain\n- \\[ ] text',
  );
  expect(html).toContain('<ul class="contains-task-list">');
  expect(html).toContain(
    '<li class="task-list-item" data-checked="true" data-todo-ref="abc"><span class="task-list-checkbox">' +
      '<input type="checkbox" checked aria-label="已完成"></span><a href="app://todo/abc">Buy</a></li>',
  );
  expect(html).toContain('data-todo-ref="b"');
  expect(html).toContain('<li class="task-list-item" data-checked="false"><span');
  // The nested list has no tasks and must not get the class.
  expect(html.match(/contains-task-list/g)).toHaveLength(1);
  expect(html.match(/type="checkbox"/g)).toHaveLength(3);
});

const formulas = (markdown: string) =>
  [...render(markdown).matchAll(/<div data-type="math-block" data-latex="([^"]*)"/g)].map(
    ([, latex]) => latex,
  );

// A blank line inside doesn't end a formula, and its lines are trimmed: `$$ a\n\n b $$` gives
// `a\n\nb`. Nothing is found where text follows the closing mark, where the quote ends before it,
// where four blanks make the line code, or where a backslash escapes the closing dollar.
it.each([
  ['$$\nE=mc^2\n$$', ['E=mc^2']],
  ['text\n$$x$$\n- a\n  \\[\n  y\n  \\]', ['x', 'y']],
  ['$$ a\n\n b $$', ['a\n\nb']],
  ['$$a$$ is a formula\n\n$$b$$', ['b']],
  ['$$$$', []],
  ['\\[\\[a\\]\\]', []],
  ['> $$\n> a\n\n$$', []],
  ['    $$a$$', []],
  ['$$\na \\$$', []],
])('finds the formulas of %j', (markdown, latex) => {
  expect(formulas(markdown)).toEqual(latex);
});
