import { expect, it } from 'vitest';
import { zipWith } from '../../../../../tests/support/officeFiles';
import { ImageBudget } from '../../textUtils';
import { odfToMarkdown } from './odfToMarkdown';

const NUMBERS = `<list-style name="L"><list-level-style-number level="1" num-format="1" num-suffix="."/>
  <list-level-style-number level="2" num-format="甲, 乙, ..." num-list-format="附件%2%"/></list-style>`;

const FORMULA = `<?xml version="1.0"?>\n<m:math xmlns:m="m"><m:semantics><m:mtable><m:mtr><m:mn>1</m:mn><m:mn>2</m:mn></m:mtr>
  <m:mtr><m:mn>3</m:mn></m:mtr></m:mtable><m:annotation>stack</m:annotation></m:semantics></m:math>`;

const convert = (body: string) =>
  odfToMarkdown(
    zipWith({ 'content.xml': `<all><body>${body}</body></all>`, 'Object 1/content.xml': FORMULA }),
    { budget: new ImageBudget() },
  );

it.each([
  ['<h outline-level="9">a\n  &lt;b</h><h/><h>c</h>', '###### a \\<b\n\n## c'],
  [
    '<p>a<s c="3"/>b<tab/>c<annotation><creator>x</creator><p>e</p></annotation><line-break/># d</p>',
    'a   b    c\n\\# d\n\n批注：e',
  ],
  [
    `<style name="T"><text-properties text-position="super 58%"/></style>
      <p>10<span style-name="T">5</span> 1<span style-name="T">st</span></p>`,
    '10^5 1st',
  ],
  [
    `<style name="U"><text-properties text-underline-style="solid"/></style><style name="H"><text-properties display="none"/></style>
      <p>甲方<span style-name="U"><s c="6"/></span>，<span style-name="U">乙</span><span style-name="H">C</span></p>`,
    '甲方\\_\\_\\_\\_\\_\\_，乙',
  ],
  [
    `<p><fieldmark type="a.FORMCHECKBOX"><param name="Checkbox_Checked" value="true"/></fieldmark>是
      <fieldmark type="a.FORMCHECKBOX"/>否<fieldmark type="a.FORMTEXT">b</fieldmark></p>`,
    '☑是 ☐否b',
  ],
  [
    `<tracked-changes><p><note><note-body><p>no</p></note-body></note></p></tracked-changes>
      <p>a<note><note-citation>i</note-citation><note-body><p>b</p><p>c</p></note-body></note></p>
      <table><table-row><table-cell><h>h</h><p>d<note><note-body><p>e</p></note-body></note></p></table-cell></table-row></table>`,
    'a[1]\n\n| h<br>d[2] |\n| --- |\n\n1. b\n\n   c\n2. e',
  ],
  ['<list><list-header><p>a</p></list-header><list-item><p>b</p></list-item></list>', 'a\n\n- b'],
  ['<page><g><custom-shape><p>a</p></custom-shape></g></page>', '## 幻灯片\n\na'],
  [
    '<footer-decl>b</footer-decl><page><frame><text-box><p>a</p></text-box></frame></page>',
    '## 幻灯片\n\na\n\n页脚：b',
  ],
  ['<p>a<g xmlns:svg="s"><svg:title>no</svg:title></g><title>b</title></p>', 'ab'],
  ['<p>a <frame><object href="./Object 1"/><image href="./b"/></frame> c</p>', 'a 1 2; 3 c'],
  ['<p>a<frame><object/><image href="Formula 1"/></frame>b</p>', 'a［图片］b'],
  [
    '<page name="a"><frame><text-box><p>a</p></text-box></frame><frame class="page-number"><text-box><p>b</p></text-box></frame></page>',
    '## a',
  ],
  ['<page name="a&#10;b"><frame><text-box><p>a<line-break/>b</p></text-box></frame></page>', '## a b'],
  ['<page><frame><image href="a.emf"/></frame></page>', '## 幻灯片\n\n［图片］'],
  ['<p>a<frame><text-box><p>b</p><p>c</p></text-box></frame>d</p>', 'ad\n\nb\n\nc'],
  ['<h>a<frame><text-box><p>b</p></text-box></frame></h>', '## a\n\nb'],
  [
    '<table><table-row><table-cell><p>a<frame><text-box><p>b</p></text-box></frame></p></table-cell></table-row></table>',
    '| a<br>b |\n| --- |',
  ],
  [
    `<table><table-header-rows><table-row><table-cell><p>a</p></table-cell><table-cell><p>b*</p></table-cell></table-row>
      </table-header-rows><table-row><covered-table-cell/><table-cell><p>c</p></table-cell></table-row></table>`,
    '| a | b\\* |\n| --- | --- |\n|   | c |',
  ],
  [
    `${NUMBERS}<list style-name="L" id="x"><list-item start-value="9"><p>a</p></list-item><list-item><p>b</p>
      <list><list-item><p>c</p></list-item></list></list-item></list>
      <p>d</p><list style-name="L" continue-list="x"><list-item><p>e</p></list-item></list>`,
    '9. a\n10. b\n    附件甲 c\n\nd\n\n11. e',
  ],
  [
    `${NUMBERS}<list style-name="L"><list-item><list><list-item><p>a</p></list-item></list></list-item></list>`,
    '附件甲 a',
  ],
  [
    `${NUMBERS}<list style-name="L"><list-item><p>a</p></list-item></list><p/>
      <list style-name="L"><list-item><p>b</p></list-item><list-item><p>c</p></list-item></list>`,
    '1. a\n\n1) b\n2) c',
  ],
  [
    `${NUMBERS}<table><table-row><table-cell><list style-name="L"><list-item><p>a</p></list-item></list></table-cell></table-row></table>`,
    '| 1. a |\n| --- |',
  ],
  [
    `<outline-style><outline-level-style level="1" num-format="一" num-prefix="第" num-suffix="章"/>
      <outline-level-style level="2" num-format="1" display-levels="2"/></outline-style><h>a</h><h outline-level="2">b</h>`,
    '## 第一章 a\n\n### 一.1 b',
  ],
  [
    '<p style-name="Preformatted_20_Text">if (a) {</p><p style-name="Preformatted_20_Text"><s c="2"/>b();</p>',
    '```\nif (a) {\n  b();\n```',
  ],
  [
    '<p style-name="Preformatted_20_Text">新网站周五上线 (v2.0)</p><p style-name="Preformatted_20_Text">订会议室 B201</p>',
    '新网站周五上线 (v2.0)\n\n订会议室 B201',
  ],
  [
    `<style name="T"><text-properties font-name="Courier New"/></style>
      <p>a</p><p style-name="T">It rained.<line-break/>We left.</p><p>b</p>`,
    'a\n\nIt rained.\nWe left.\n\nb',
  ],
  [
    `<style name="T"><text-properties font-name="Courier New"/></style>
      <p>a</p><p style-name="T">mkdir 图片<line-break/>cd 图片</p><p>b</p>`,
    'a\n\n```\nmkdir 图片\ncd 图片\n```\n\nb',
  ],
])('reads %s', async (body, markdown) => {
  expect(await convert(body)).toEqual({ markdown });
});

it('fails when nothing is left to show', async () => {
  await expect(convert('<text><p> </p></text>')).rejects.toThrow('文档里没有内容');
});
