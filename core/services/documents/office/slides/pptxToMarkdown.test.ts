/*
 * Builds small presentations in memory with `zipWith`, converts them with `pptxToMarkdown` and
 * compares the whole Markdown, so blank lines, numbering and escapes count too. The XML holds
 * little more than what the converter looks up: the list of slide ids, the relationships that turn
 * an id into a path, and the slides.
 */
import { expect, it } from 'vitest';
import { zipWith } from '../../../../../tests/support/officeFiles';
import { ImageBudget, showHeldParts } from '../../textUtils';
import { pptxToMarkdown } from './pptxToMarkdown';

/**
 * Without a placeholder or a bullet, the text is neither a title nor a list item and comes out as
 * a plain paragraph.
 */
const box = (text: string) => `<sp><p><t>${text}</t></p></sp>`;

it('follows the order of the presentation and of groups; a lost slide keeps its number', async () => {
  // The shown order is c, unknown, b, a. `unknown` has no relationship and takes no number; `b`
  // has one, but no entry behind it, so it uses up number 2 and `a` becomes page 3.
  const file = zipWith({
    'ppt/presentation.xml': `<all xmlns:r="r">${['c', 'unknown', 'b', 'a'].map((id) => `<sldId id="1" r:id="${id}"/>`).join('')}</all>`,
    'ppt/_rels/presentation.xml.rels': `<all><Relationship Id="a" Target="slides/1.xml"/>
      <Relationship Id="b" Target="slides/lost.xml"/><Relationship Id="c" Target="/ppt/slides/3.xml"/></all>`,
    'ppt/slides/1.xml': `<sld><spTree>${box('a')}<grpSp><grpSp>${box('b')}</grpSp></grpSp><graphicFrame/>${box('- c')}</spTree></sld>`,
    'ppt/slides/3.xml':
      '<sld><spTree><sp><ph type="subTitle"/><p><t>副</t><t>题</t><br/><r><t>二</t></r></p></sp></spTree></sld>',
  });
  const { markdown } = await pptxToMarkdown(file, { budget: new ImageBudget() });
  // The subtitle serves as the title, its line break turned into a blank. The empty frame leaves a
  // picture mark, and the dash is escaped, or it would start a list.
  expect(markdown).toBe('## 副题 二\n\n## 第 3 页\n\na\n\nb\n\n［图片］\n\n\\- c');
});

// Each row has a name, the shapes of one slide and the text expected below its heading. Among the
// answers, the circled number begins at 1 because its scheme differs from that of A and B, while
// the last item becomes 2 because it continues the first, which has the same level and scheme.
it.each([
  [
    'a text with a formula, which also comes as a picture',
    `<AlternateContent><Choice><sp><p><r><t>质能 </t></r><m><oMath><r><t>E=m</t></r><sSup><e><r><t>c</t></r></e><sup><r><t>2</t></r></sup></sSup></oMath></m></p></sp></Choice>
      <Fallback><sp><p><r><t> </t></r></p></sp></Fallback></AlternateContent>`,
    '质能 $E=mc^{2}$',
  ],
  [
    'powers',
    '<sp><p><r><t>10</t></r><r><rPr baseline="30000"/><t>1</t></r><r><rPr baseline="30000"/><t>2</t></r><r><rPr baseline="0"/><t> H</t></r><r><rPr baseline="-25000"/><t>2</t></r></p></sp>',
    '10^12 H2',
  ],
  [
    'signs of other fonts',
    '<sp><p><r><rPr><sym typeface="Symbol"/></rPr><t>1% \uf0ae 5%, \uf0b3 3</t></r></p></sp>',
    '1% → 5%, ≥ 3',
  ],
  ['icons', '<sp><p><r><rPr><latin typeface="Icons"/></rPr><t>\uf073 3/1</t></r></p></sp>', '\uf073 3/1'],
  [
    'levels, wherever they begin',
    `<sp><ph type="body"/>${[2, 4, 2, 0, 3].map((level) => `<p><pPr lvl="${level}"/><r><t>${level}</t></r></p>`).join('')}</sp>`,
    '- 2\n  - 4\n- 2\n- 0\n  - 3',
  ],
  [
    'the letters of answers',
    `<sp><ph/>${[
      ['0', 'arabicPeriod'],
      ['1', 'alphaUcPeriod'],
      ['1', 'alphaUcPeriod'],
      ['1', 'circleNumDbPlain'],
      ['0', 'arabicPeriod'],
    ]
      .map(([level, type]) => `<p><pPr lvl="${level}"><buAutoNum type="${type}"/></pPr><r><t>a</t></r></p>`)
      .join('')}</sp>`,
    '1. a\n\n   A. a\n\n   B. a\n\n   ① a\n\n2. a',
  ],
  [
    'code, and what else stands in its font',
    [
      ['if a:', '  打印(a)', '# 完。'],
      ['先用 print 函数。'],
      ['mkdir 图片'],
      ['$ ls', '文档', '图片', '下载'],
    ]
      .map(
        (lines) =>
          `<sp>${lines.map((line) => `<p><r><latin typeface="Consolas"/><t>${line}</t></r></p>`).join('')}</sp>`,
      )
      .join(''),
    '```\nif a:\n  打印(a)\n# 完。\n```\n\n先用 print 函数。\n\n```\nmkdir 图片\n```\n\n```\n$ ls\n文档\n图片\n下载\n```',
  ],
])('keeps %s', async (_what, shapes, text) => {
  const file = zipWith({
    'ppt/presentation.xml': '<all xmlns:r="r"><sldId r:id="a"/></all>',
    'ppt/_rels/presentation.xml.rels': '<all><Relationship Id="a" Target="slides/1.xml"/></all>',
    'ppt/slides/1.xml': `<sld><spTree>${shapes}</spTree></sld>`,
  });
  const { markdown } = await pptxToMarkdown(file, { budget: new ImageBudget() });
  // Formulas leave the converter in a held form, which has to be shown before the comparison.
  expect(showHeldParts(markdown)).toBe(`## 第 1 页\n\n${text}`);
});

it('puts the footer behind the slides once, without their numbers and the day', async () => {
  const placeholder = (type: string, text: string) => `<sp><ph type="${type}"/><p>${text}</p></sp>`;
  const slide = (number: number) =>
    `<sld><spTree>${[
      placeholder('body', `<r><t>第${number}点</t></r>`),
      placeholder('dt', '<fld type="datetime1"><t>2024/5/1</t></fld>'),
      placeholder('ftr', `<r><t>内部资料 | </t></r><fld type="slidenum"><t>${number}</t></fld>`),
      placeholder('sldNum', `<fld type="slidenum"><t>${number}</t></fld>`),
    ].join('')}</spTree></sld>`;
  const file = zipWith({
    'ppt/presentation.xml': '<all xmlns:r="r"><sldId r:id="a"/><sldId r:id="b"/></all>',
    'ppt/_rels/presentation.xml.rels':
      '<all><Relationship Id="a" Target="slides/1.xml"/><Relationship Id="b" Target="slides/2.xml"/></all>',
    'ppt/slides/1.xml': slide(1),
    'ppt/slides/2.xml': slide(2),
  });
  const { markdown } = await pptxToMarkdown(file, { budget: new ImageBudget() });
  // The number field becomes the same sign on both slides, so their footers agree and appear once.
  // The day and the shape of the slide number add no words.
  expect(markdown).toBe('## 第 1 页\n\n- 第1点\n\n## 第 2 页\n\n- 第2点\n\n页脚：内部资料');
});

it('lists the words of a diagram', async () => {
  // The target of `d` is relative to the folder of the slide. The first point has an empty
  // paragraph and gives no line; the two runs of the second join into one.
  const file = zipWith({
    'ppt/presentation.xml': '<all xmlns:r="r"><sldId r:id="a"/></all>',
    'ppt/_rels/presentation.xml.rels': '<all><Relationship Id="a" Target="slides/1.xml"/></all>',
    'ppt/slides/1.xml':
      '<sld xmlns:r="r"><spTree><graphicFrame><relIds r:dm="d"/></graphicFrame></spTree></sld>',
    'ppt/slides/_rels/1.xml.rels': '<all><Relationship Id="d" Target="../diagrams/data1.xml"/></all>',
    'ppt/diagrams/data1.xml':
      '<all><pt><t><p/></t></pt><pt><t><p><r><t>需</t></r><r><t>求</t></r></p></t></pt><pt><t><p><r><t>设计</t></r></p></t></pt></all>',
  });
  const { markdown } = await pptxToMarkdown(file, { budget: new ImageBudget() });
  expect(markdown).toBe('## 第 1 页\n\n- 需求\n- 设计');
});
