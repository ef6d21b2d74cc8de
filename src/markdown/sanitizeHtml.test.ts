// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { sanitizeHtml } from './sanitizeHtml';
import { sanitizeStyle } from './sanitizeStyle';

// Each pair gives the HTML and the exact markup that must remain. A refused element leaves its
// text, so `a<sup>2</sup>` becomes `a2`, while a refused address costs only the attribute. `x.png`
// goes because it begins with none of the listed schemes, `#` or `/`, and `//a.b` because the
// single slash must not be followed by another.
it.each([
  ['<img src="x.png" onerror="a()">', '<img>'],
  ['<img src="https://a.b/x.png" alt="x">', '<img src="https://a.b/x.png" alt="x">'],
  ['<a href="https://a.b">x</a>', '<a href="https://a.b" rel="noopener noreferrer">x</a>'],
  ['<a href=" java\nscript:a()">x</a>', '<a rel="noopener noreferrer">x</a>'],
  ['<a href="//a.b">x</a>', '<a rel="noopener noreferrer">x</a>'],
  ['a<sup>2</sup>', 'a2'],
  ['<section><b onclick="a()">x</b></section>', '<b>x</b>'],
  ['<script>a("<b>")</script>', 'a("&lt;b&gt;")'],
  ['<style><img src=x onerror=a()></style>', '&lt;img src=x onerror=a()&gt;'],
  ['<svg onload="a()"><text>x</text><a href="javascript:a()"></a></svg>', 'x'],
  ['<ol start="3" reversed><li>x</li></ol>', '<ol start="3"><li>x</li></ol>'],
  ['<img src="data:text/html,x">', '<img>'],
  ['', ''],
  [
    '<iframe src="https://a.b"></iframe><form action="/x"><input type="text" name="a"></form>',
    '<input type="text">',
  ],
  ['x<!-- y -->', 'x'],
  ['<span style="color: red; position: fixed">x</span>', '<span style="color: red">x</span>'],
  ['<span style="background-color: url(x)">x</span>', '<span>x</span>'],
])('cleans %s', (html, clean) => {
  expect(sanitizeHtml(html)).toBe(clean);
});

// The hook empties the span before its child is looked at. Then everything but `data-type` and
// `data-latex` is removed, and the class is written from the type, so `big`, the id and the style
// are gone.
it('typesets formulas anew and trusts nothing else in them', () => {
  const html = sanitizeHtml(
    '<span data-type="math-inline" data-latex="x&lt;y" class="big" id="a" style="color: red"><img src="https://a.b"></span>',
  );
  // A `<` within an attribute may be written out as it is or as an entity, and both mean the same
  // formula.
  expect(html).toMatch(/^<span data-type="math-inline" data-latex="x(?:<|&lt;)y" class="math-inline"><math/);
  expect(html).not.toContain('<img');
});

// The formulas are compared after parsing the result again, so their escaping doesn't matter. The
// last one ends in a blank that trimming would take away.
it.each(['E[X]>0', 'a-->b', 'a\\ '])('keeps the formula "%s" to the letter', (latex) => {
  const page = document.createElement('div');
  page.innerHTML = sanitizeHtml(`<span data-type="math-inline" data-latex="${latex}"></span>`);
  expect(page.querySelector('span')?.dataset.latex).toBe(latex);
  expect(page.querySelector('math')).not.toBeNull();
});

it('leaves nothing that could run, however it is nested', () => {
  const hostile = [
    '<math><mtext><table><mglyph><style><!--</style><img title="--&gt;&lt;img src=1 onerror=a()&gt;">',
    '<noscript><p title="</noscript><img src=x onerror=a()>">',
    '<svg></p><style><a id="</style><img src=1 onerror=a()>">',
    '<template><img src=x onerror=a()></template>',
    '<textarea><img title="</textarea><img src=x onerror=a()>">',
    '<span data-type="math-inline" data-latex="\\href{javascript:a()}{x}\\htmlStyle{x}{y}">',
    '<details open ontoggle=a()><summary autofocus onfocus=a()>',
  ];
  for (const html of hostile) {
    // What counts is how a page reads the answer.
    const page = new DOMParser().parseFromString(sanitizeHtml(html), 'text/html');
    for (const element of page.body.querySelectorAll('*')) {
      expect(element.tagName).not.toMatch(/^(?:script|style|svg|iframe|object|embed|form|template)$/i);
      for (const { name, value } of element.attributes) {
        expect(name).not.toMatch(/^on/i);
        // LaTeX is kept as written, so `data-latex` may hold these words as mere text. The formula
        // with `\href` above does.
        if (name !== 'data-latex') expect(value).not.toContain('javascript:');
      }
    }
  }
});

// The style is split at each semicolon. An empty piece, or `color` without a colon, yields the
// property "" and is dropped. What stays keeps its inner spacing, hence `margin-bottom:0`.
it.each([
  ['color: red;; margin-bottom:0', 'color: red; margin-bottom:0'],
  ['text-align:center', 'text-align:center'],
  ['color: expression (a())', ''],
  ['color:', ''],
  ['color', ''],
  ['font-weight: JavaScript:a()', ''],
])('keeps of the style "%s" only "%s"', (style, allowed) => {
  expect(sanitizeStyle(style)).toBe(allowed);
});
