import { expect, it } from 'vitest';
import { normalizeManifest, parseManifest, writeManifest } from './manifest';
import { widgetCode } from './testWidgets';
import { MAX_CODE_LENGTH, validateCode } from './validateCode';

const hosts = Array.from({ length: 25 }, (_, index) => `h${index}.example.org`);

it.each([
  ['name', '   ', '未命名组件'],
  ['name', ` ${'名'.repeat(100)}`, '名'.repeat(80)],
  ['sdkVersion', 1.5, 1],
  ['sizes', ['full', 'tiny', ' full', 3], ['full', 'full']],
  ['sizes', ['tiny'], ['medium', 'full']],
  ['permissions', ['camera', 'notes:read'], ['notes:read']],
  ['data', [1], {}],
  ['imports', ['w1.books', 'w1.', 'w1.9x', 'w 1.books'], ['w1.books']],
  [
    'network',
    ['A.org', 'a.org', '10.0.0.1', 'localhost', '*.b.org', 'https://c.org', '*.org', '-d.org'],
    ['a.org', '*.b.org'],
  ],
  ['network', [hosts[0], ...hosts], hosts.slice(0, 20)],
])('reads %s %j', (field, given, read) => {
  expect(normalizeManifest({ [field]: given })).toHaveProperty(field, read);
});

it.each([
  ['<p>no block</p>', false, '未命名组件'],
  ['<script type="application/zezar-widget">null</script>', true, '未命名组件'],
  ['<script data-type="application/zezar-widget">{"name":"a"}</script>', false, '未命名组件'],
  [`<script>1</script><SCRIPT id=m TYPE = 'Application/Zezar-Widget' x>{"name":"a"}</Script>`, true, 'a'],
  [widgetCode({ name: 'first' }) + widgetCode({ name: 'second' }), true, 'first'],
  ['<script '.repeat(250_000), false, '未命名组件'],
])('finds the block of document %#', (html, found, name) => {
  expect(parseManifest(html)).toMatchObject({ found, error: null, manifest: { name } });
});

it('refuses what can be no widget, and counts UTF-16 units', () => {
  expect(() => validateCode(' \n')).toThrow('组件代码为空');
  expect(() => validateCode('<script type="application/zezar-widget">{"a"</script>')).toThrow(
    '组件清单不是合法 JSON：',
  );
  // As it is, no list with this widget would reach a window.
  const deep = `{"name":"a","data":${'{"a":'.repeat(2000)}1${'}'.repeat(2001)}`;
  expect(() => validateCode(`<script type="application/zezar-widget">${deep}</script>`)).toThrow('嵌套过深');
  expect(validateCode('字'.repeat(MAX_CODE_LENGTH)).name).toBe('未命名组件');
  expect(() => validateCode('x'.repeat(MAX_CODE_LENGTH + 1))).toThrow('组件代码超过 2MB 上限');
});

it.each([
  [
    widgetCode({ name: 'old' }, widgetCode({ name: 'second' })),
    /^<!doctype html><html><head><script.*second/s,
  ],
  ['<HEAD lang="zh"><title>t</title>', /^<HEAD lang="zh">\n<script.*<\/script><title>/s],
  ['<header>h</header>', /^<script.*<\/script>\n<header>h/s],
])('writes any text into the manifest of document %#', (html, shape) => {
  const manifest = normalizeManifest({ name: "$& $' $1", help: '</script><!-- <script>' });
  const written = writeManifest(html, manifest);
  expect(parseManifest(written).manifest).toEqual(manifest);
  expect(written).toMatch(shape);
});
