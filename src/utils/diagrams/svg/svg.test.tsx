/*
 * Checks the path from pasted SVG code to a whiteboard element: what cleaning removes and keeps,
 * which code is refused, how a size is read and how large the element gets. The cleaning cases
 * compare only the markup within the root. The last test decodes the file to show that it holds
 * the same text as the element's source.
 */
import { expect, it } from 'vitest';
import { createSvgImageElement } from './createSvgImageElement';
import { sanitizeSvgCode } from './sanitizeSvgCode';
import { decodeDataUrlText } from './svgMarkup';

/**
 * Binds the prefix l to the link namespace, so that l:href parses. A root left empty is serialized
 * as one self-closing tag, which the first half of the pattern removes whole.
 */
const inside = (markup: string) =>
  sanitizeSvgCode(`<svg xmlns:l="http://www.w3.org/1999/xlink">${markup}</svg>`).svgText.replace(
    /^<svg[^>]*>|<\/svg>$/g,
    '',
  );

it.each([
  ['<script>alert(1)</script><style>*{}</style><foreignObject><p/></foreignObject><g/>', '<g/>'],
  ['<g onclick="a()" OnLoad="b()" id="g"><animate attributeName="href"/></g>', '<g id="g"/>'],
  [
    '<a href="https://x.test"/><use href="#arrow"/><use l:href="//x.test"/><image href="data:image/png;base64,AQID"/>',
    '<a/><use href="#arrow"/><use/><image href="data:image/png;base64,AQID"/>',
  ],
  [`<g fill="url( '#grad')" stroke="url(//x.test)" mask="url(#a) URL(b)"/>`, `<g fill="url( '#grad')"/>`],
  [
    '<g style="fill:red; mask:url(//x.test);behavior :x;stroke:url(#a)"/>',
    '<g style="fill:red; stroke:url(#a)"/>',
  ],
  [
    `<style>@import "//x.test"; .a{fill:red;mask:url(//x.test)} @media screen{.b{fill:url(#a)}}</style><g class="a"/>`,
    '<style>.a { fill: red }\n@media screen { .b { fill: url("#a") } }</style><g class="a"/>',
  ],
  ['<style>@font-face{src:url(//x.test)} .a{--b:\\75 rl("//x.test")}</style>', ''],
  ['<g style="@import x" a="JavaScript :a()" b="data: text/html,a"/>', '<g/>'],
])('cleans %s', (markup, cleaned) => {
  expect(inside(markup)).toBe(cleaned);
});

// The spaces alone reach the limit of 500,000 characters, and the tags push the code over it. With
// the root, 2500 groups make 2501 elements.
it.each([
  [' ', '请输入完整的 SVG 代码'],
  [`<svg>${' '.repeat(500_000)}</svg>`, 'SVG 代码过大'],
  ['<svg><!ENTITY a "b"></svg>', 'SVG 不允许包含 DOCTYPE 或实体声明'],
  ['<svg><g></svg>', 'SVG 语法无效'],
  ['<html/>', '代码必须以 <svg> 为根元素'],
  [`<svg>${'<g/>'.repeat(2500)}</svg>`, 'SVG 元素过多'],
])('refuses case %#', (code, message) => {
  expect(() => sanitizeSvgCode(code)).toThrow(message);
});

it('takes as many elements as are allowed', () => {
  // The root is the 2500th element; each group is written back as four characters.
  expect(inside('<g/>'.repeat(2499))).toHaveLength(4 * 2499);
});

// 254 mm are 10 inches, so 960 pixels; 36 pt are half an inch, so 48. Percentages alone, or a view
// box of no width, lead to 1200 × 800.
it.each([
  ['viewBox="0,0 400 200" width="100%"', 400, 200, '0,0 400 200'],
  ['width="300px" height="150"', 300, 150, '0 0 300 150'],
  ['width="254mm" height="36pt"', 960, 48, '0 0 960 48'],
  ['width="100%" height="50%"', 1200, 800, '0 0 1200 800'],
  ['viewBox="0 0 0 5" xmlns="other"', 1200, 800, '0 0 1200 800'],
])('sizes a picture with %s', (attributes, width, height, viewBox) => {
  const { svgText, ...size } = sanitizeSvgCode(
    `Here it is:\n\`\`\`svg\n<svg ${attributes}><g/></svg>\n\`\`\``,
  );
  const root = new DOMParser().parseFromString(svgText, 'image/svg+xml').documentElement;
  expect(size).toEqual({ width, height });
  expect(root.getAttribute('viewBox')).toBe(viewBox);
  expect(root.firstElementChild?.namespaceURI).toBe('http://www.w3.org/2000/svg');
});

// The last case doubles to 20 and is then raised to the minimum of 24.
it.each([
  [2000, 1000, 960, 480],
  [100, 50, 200, 100],
  [200, 100, 320, 160],
  [10, 10, 24, 24],
])('makes of %i × %i an element of %i × %i', (ownWidth, ownHeight, width, height) => {
  const { elements, files } = createSvgImageElement(
    `<svg viewBox="0 0 ${ownWidth} ${ownHeight}"><text>文</text></svg>`,
  );
  const [element] = elements;
  const svgSource = decodeDataUrlText(files[element.fileId]?.dataURL ?? '');
  expect(element).toMatchObject({ width, height, customData: { kind: 'svg-image', svgSource } });
});
