/*
 * Renders inline constructs and compares the HTML: quotes, highlights, colours, underlines, tags,
 * wiki links and formulas. Most cases share one renderer without callbacks or titles. Tests that
 * depend on such options make their own.
 */
import { expect, it } from 'vitest';
import { createTitleLookup } from '../../../common/markdown/wikiLinks';
import { createMarkdownRenderer } from '../createMarkdownRenderer';

const renderer = createMarkdownRenderer({ html: true });
/**
 * Takes off the paragraph around the text, so that the cases state only what is inside.
 */
const render = (markdown: string) =>
  renderer
    .render(markdown)
    .trim()
    .replace(/^<p>|<\/p>$/g, '');

const MARK = 'markdown-highlight';
const COLOR = 'markdown-color-text';

// Quotes beside Chinese take turns, but one behind a number, as in `27"`, turns this off for the
// whole text and stays straight. Words in a coloured highlight or in `++` keep their asterisks,
// while a plain highlight reads the markup inside. The first closing mark wins: after `{Red}a{/}`
// the later `{/color}` is text.
it.each([
  ['**"甲"**和"2"，说"乙"。', '<strong>“甲”</strong>和“2”，说“乙”。'],
  ['一台27"的，"乙" 5"屏幕和6"', '一台27&quot;的，“乙” 5&quot;屏幕和6&quot;'],
  ['==a *b*==', `<mark class="${MARK}">a <em>b</em></mark>`],
  [
    '=={red}a *b*==',
    `<mark class="${MARK} ${MARK}-red" style="background-color: var(--highlight-red, red)">a *b*</mark>`,
  ],
  ['=={#ff0}a==', `<mark class="${MARK} ${MARK}-#ff0" style="background-color: #ff0">a</mark>`],
  ['++a *b*++', '<u>a *b*</u>'],
  ['++++', '++++'],
  ['C++ and C++, i++; 用Git++提交++', 'C++ and C++, i++; 用Git<u>提交</u>'],
  ['{Red}a{/} b{/color}', `<span class="${COLOR} ${COLOR}-Red" style="color: #ef4444">a</span> b{/color}`],
  ['{color:#123456}a{/color}', `<span class="${COLOR} ${COLOR}-#123456" style="color: #123456">a</span>`],
  ['@teal{a <b}', `<span class="${COLOR} ${COLOR}-teal" style="color: teal">a &lt;b</span>`],
])('renders %s', (markdown, html) => {
  expect(render(markdown)).toBe(html);
});

// No element but `code` may appear, so the escaped marks and those within code must stay text.
it.each([
  '\\==a==',
  '\\++a++',
  '\\{red}a{/}',
  '\\@red{a}',
  '\\#a',
  '\\[[a]]',
  '\\$a$',
  '`==a== #b [[c]] $d$`',
])('shows %s as it is meant', (markdown) => expect(render(markdown)).not.toMatch(/<(?!\/?code)/));

it.each([
  ['#tag', 'tag'],
  ['see #tag.', 'tag'],
  ['(#标签)', '标签'],
  ['x\n#a-b_1 y', 'a-b_1'],
  ['- #tag', 'tag'],
])('finds the tag in %j', (markdown, tag) => {
  expect(renderer.render(markdown)).toContain(`<span class="markdown-tag" data-tag="${tag}">#${tag}</span>`);
});

// A tag needs an edge on both sides. The full-width comma, the slash and the curly quote are none,
// a digit or hyphen can't begin a tag, and `](` before the sign means a link's address.
it.each(['A#', 'a#b', '#1st', '#-x', '#标签，', '#a/b', '“#a”', 'x/#a', '[x](#top)', '&#35;a'])(
  'finds no tag in %s',
  (markdown) => expect(render(markdown)).not.toContain('data-tag'),
);

// The section may stand before or behind the alias. Without an alias the target is shown, or the
// section if there is no target. Half a surrogate pair can't be percent-encoded and comes out as
// U+FFFD, `%EF%BF%BD`.
it.each([
  ['[[Note#Sec|Alias]]', 'href="#Note#Sec" data-wiki-target="Note" data-wiki-section="Sec">Alias'],
  ['[[Note|Alias#Sec]]', 'href="#Note#Sec" data-wiki-target="Note" data-wiki-section="Sec">Alias'],
  ['[[ Note#Sec ]]', 'href="#Note#Sec" data-wiki-target="Note" data-wiki-section="Sec">Note'],
  ['[[a "b"&c]]', 'href="#a%20%22b%22%26c" data-wiki-target="a &quot;b&quot;&amp;c">a &quot;b&quot;&amp;c'],
  ['[[#Sec]]', 'data-wiki-target="" data-wiki-section="Sec">Sec'],
  ['[[\ud83d]]', 'href="#%EF%BF%BD"'],
])('links %s', (markdown, html) => {
  expect(render(markdown)).toContain(html);
});

it('leaves room for another note', () => {
  expect(render('![[A#b]]')).toBe(
    '<div class="markdown-wiki-link-embed" data-embed-target="A" data-embed-section="b">' +
      '<div class="markdown-wiki-link-embed-placeholder"><span class="markdown-wiki-link-embed-icon">📄</span>' +
      '<span class="markdown-wiki-link-embed-title">A &gt; b</span></div></div>',
  );
  // With nothing but blanks between the brackets there is no target, and the text stays as it is.
  expect(render('[[ ]] ![[]]')).toBe('[[ ]] ![[]]');
});

it('marks wiki links and tags for the caller that answers clicks', () => {
  // The callbacks are never called here. That they are given is enough for the attributes that
  // mark links and tags as clickable. The missing note is known by the `__not_found__` in the
  // resolved address.
  const { render } = createMarkdownRenderer({
    onWikiLinkClick: () => {},
    onTagClick: () => {},
    pluginOptions: { wikiLink: { resolveLink: (target) => `#note/${target}?__not_found__=1` } },
  });
  const html = render('[[Missing]] #tag');
  expect(html).toContain('class="markdown-wiki-link markdown-wiki-link-not-found"');
  expect(html).toContain('data-wiki-link="true"');
  expect(html).toContain('data-tag-clickable="true"');
});

// A known title decides where the target ends. `C# 入门` wins over `C` with a section, and `周会 [重要]`
// keeps its own bracket. `A` is no title, so its link ends at the first `]]` and the third bracket
// is text. In the table the escaped pipe belongs to the title and sets off no alias.
it.each([
  ['[[C# 入门]]', 'data-wiki-target="C# 入门">C# 入门</a>'],
  ['[[C# 入门#一|见这里]]', 'data-wiki-target="C# 入门" data-wiki-section="一">见这里</a>'],
  ['[[周会 [重要]]]', 'data-wiki-target="周会 [重要]">周会 [重要]</a>'],
  ['([[A]]])', 'data-wiki-target="A">A</a>])'],
  ['| a |\n| --- |\n| [[选电脑 \\| 知乎]] |', 'data-wiki-target="选电脑 | 知乎">选电脑 | 知乎</a>'],
])('reads %j with the titles of the notes', (markdown, html) => {
  const isTitle = createTitleLookup(['C# 入门', 'C', '周会 [重要]', '选电脑 | 知乎']);
  const renderer = createMarkdownRenderer({ pluginOptions: { wikiLink: { isTitle } } });
  expect(renderer.render(markdown)).toContain(html);
});

it('typesets formulas and carries their LaTeX', () => {
  const html = render('$a<"b"$ and \\(c\\)');
  expect(html).toContain(
    '<span data-type="math-inline" data-latex="a&lt;&quot;b&quot;" class="math-inline">',
  );
  // One for the dollars and one for `\(c\)`.
  expect(html.match(/<math\b/g)).toHaveLength(2);
});
