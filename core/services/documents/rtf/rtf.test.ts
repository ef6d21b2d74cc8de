import { expect, it } from 'vitest';
import { ImageBudget } from '../textUtils';
import { rtfToMarkdown } from '.';

const convert = (source: string) =>
  rtfToMarkdown(Buffer.from(source, 'latin1'), { budget: new ImageBudget() }).markdown;
const { raw } = String;

it.each([
  [raw`\ansicpg936 \'c4\'e3\'ba{\'c3}`, '你好'],
  ["\\ansicpg936 \\'c4\r\n\\'e3", '你'],
  [raw`\ansicpg1 \'c4\'e3\'93`, 'Äã“'],
  ["\\u20320?a{\\uc0\\u20320 b}\\u20320?c\\uc2\\u20320\\'c4?d", '你a你b你c你d'],
  ['\\u-10179?\\u-8704?', '😀'],
  [raw`{\fonttbl{\f0 Song;}}{\*\new{x}y\par}a{\pict\bin2 }}z}b`, 'a［图片］b'],
  [raw`a{\shp{\*\shpinst{\sp{\sn pib}{\sv {\pict 00}}}{\sp{\sn fillBlip}{\sv {\pict 00}}}}}b`, 'a［图片］b'],
  [
    raw`a{\*\shppict{\pict 00}}{\nonshppict{\pict 00}}b{\object{\result{\pict 00}}}{\header{\pict 00}}`,
    'a［图片］b［图片］',
  ],
  [raw`{\field{\*\fldinst HYPERLINK "x"}{\fldrslt link}}`, 'link'],
  ['a\\par b\\cell c\\cell\\row 1. d\\\ne', 'a\n\nb    c\n\n1\\. d\n\ne'],
  [raw`\{\\\}\~a\-b}}} c`, '{\\\\}\u00a0ab c'],
  [raw`don\rquote t\emdash x`, 'don’t—x'],
  [
    raw`\ansicpg1252{\fonttbl{\f0\fcharset238 A;}{\f1\fcharset204 B;}{\f2\fcharset128 C;}{\f3\fcharset0 D;}}\f0 \'e8{\f1 \'e4\'e0}\f2 \'83e\'83\'58\f3 \'e8`,
    'čдаテスè',
  ],
  [
    raw`\ansicpg936{\fonttbl{\f0\fcharset134 A;}{\f1\fcharset2 B;}}{\listtext\f1\'6c\tab}a\par{\pntext\f0\'b7\tab}b\par{\listtext\f0\u61623 ?\tab}c\par{\listtext\f0 1.\tab}d`,
    '•    a\n\n•    b\n\n•    c\n\n1\\.    d',
  ],
  [raw`a\_b c{d\*\new e}`, 'a\u2011b cde'],
  [raw`a\cell b\nestcell c\nestcell{\*\x\nestrow}{\nonesttables\par}\cell\row`, 'a    b    c'],
  [
    raw`a{\field{\*\fldinst {\b  }{EQ \\* jc2 \\* "Font:A" \\* hps10 \\o\\ad(\\s\\up 9(h\u224?n),\u27721?)}}{\fldrslt }}b`,
    'a汉（hàn）b',
  ],
  [
    raw`a{\field{\*\fldinst { EQ \\* jc0 \\* "Font:A" \\* hps12 \\o(\\s\\up 10(b),c)}}{\fldrslt }}`,
    'ac（b）',
  ],
  [raw`a{\ul     }b {\ul\tab}c {\ul 1.\tab d}`, 'a\\_\\_\\_\\_b \\_\\_\\_\\_c 1.    d'],
  [raw`{\super 1} 10{\super {1}2} m\super 2\nosupersub  1{\super st}`, '1 10^12 m^2 1st'],
  [
    raw`a{\super\chftn{\footnote\pard {\super\chftn} b{\super 1}\par c}} d{\super *}{\*\footnote\ftnalt e}{\header x{\footnote y}}`,
    'a[1] d\\*[2]\n\n1. b^1\n\n   c\n2. e\n3. y\n\n页眉：x[3]',
  ],
  [
    raw`a{\shp{\*\shpinst{\sp{\sn x}{\sv 1}}{\shptxt \b b{\shp{\*\shpinst{\shptxt c}}}\par d\par}}{\shprslt{\*\do\dptxbx{\dptxbxtext b}}}} e\par f`,
    'a e\n\nb\n\nc\n\nd\n\nf',
  ],
  [
    raw`a{\shp{\*\shpinst{\sp{\sn wzName}{\sv x}}{\sp{\sn gtextUNICODE}{\sv \u24418\'3f b}}{\sp{\sn gtextFont}{\sv x}}}}\par`,
    'a\n\n形 b',
  ],
  [raw`a{\*\do\dptxbx{\dptxbxtext b\par}\dpx1}{\header{\shp{\*\shpinst{\shptxt x}}}}`, 'a\n\nb\n\n页眉：x'],
  [
    raw`a{\header b\par{\field{\*\fldinst {\b  PAGE }}{\fldrslt 3}}}{\headerf b{\pict 00}}{\footer - \chpgn  -\par c}{\*\annotation{\*\atnref 1}d}`,
    'a\n\n批注：d\n\n页眉：b\n\n页脚：c',
  ],
  [
    raw`a{\deleted b{\pict 00}{\footnote c}\par}{\revised d}\deleted e\deleted0 f{\mvf g}\deleted h\plain i`,
    'adfi',
  ],
  [raw`a{\v b{\xe {\plain c}}{\*\annotation d}}{\tc e}\v f\v0 g{\v h\cell}i\cell\row`, 'ag    i\n\n批注：d'],
  [
    raw`{\shpgrp{\*\shpinst{\sp{\sn x}}{\shp{\*\shpinst{\shptxt a}}}{\shp{\*\shpinst{\shptxt b}}}}}\par`,
    'a\n\nb',
  ],
])('reads %s', (body, markdown) => {
  expect(convert(`{\\rtf1 ${body}}`)).toBe(markdown);
});

it('says that the end is missing', () => {
  expect(convert(raw`{\rtf1 {\b a} b`)).toBe('a b\n\n> 文件不完整，结尾可能缺失');
});

it('refuses what is no RTF or holds no text', () => {
  expect(() => convert('rtf')).toThrow('不是有效的 RTF 文件');
  expect(() => convert(raw`{\rtf1{\info a}\par}`)).toThrow('没有读到文字内容');
});
