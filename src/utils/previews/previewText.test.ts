/*
 * Holds the stripper to its results on small samples and to its speed on huge ones. Each row of
 * the first table runs through the whole chain of blocks, embeds, tags, links and inline marks, so
 * a row can fail because two steps changed places. The remaining tests look at the block step
 * alone, at the check for a lone picture or recording, and at unclosed marks.
 */
import { expect, it } from 'vitest';
import { replaceMarkdownBlocks } from './markdownBlocks';
import { isMediaOnlyPreview, stripMarkdownToPreviewText } from './previewText';

it.each([
  ['', ''],
  [null, ''],
  // blocks
  ['# 标题\r\n\r\n- [x] 完成\r> 引用', '标题 完成 引用'],
  ['地址：\\\n\\\n北京路', '地址： 北京路'],
  ['1) 一\n  * 二\n+ 三\n##无', '一 二 三 ##无'],
  ['> [!tip]- 提示\n> 正文', '提示 正文'],
  ['::: warning 小心\n正文\n:::', '小心 正文'],
  ['a\n```js\nx\n```\nb', 'a 【代码】 b'],
  ['a\n~~~\nx', 'a 【代码】'],
  ['a $$\nx^2\n$$ b $$', 'a 【公式】 b $$'],
  ['| a | b |\n|:-:|---:|\n| 1 |  | 2 |', 'a  b 1  2'],
  [
    'a\n:::zezar-table v=1\n{"version":1,"rows":[[{"text":"\\"甲\\"","colspan":2}],[{"text":"1"},{"text":"2"}]]}\n:::\nb',
    'a "甲" 1  2 b',
  ],
  ['a\n* _ -\nb', 'a b'],
  ['---\nweather: 晴\n---\n今天去了公园', '今天去了公园'],
  // embeds, tags, links
  ['![录音](audio/rec_1.ogg)\n然后', '【语音】 然后'],
  ['合同：![租赁_合同_.pdf](attachments/1.pdf)![](attachments/2.csv)', '合同：租赁_合同_.pdf【附件】'],
  ['![](x.WEBM?t=1)![a](<images/b (1).png>)', '【语音】【图片】'],
  ['a<b>粗</b>c<br\n/>d', 'a 粗 c d'],
  ['a <span style="x', 'a'],
  ['a <b\n更多', 'a <b 更多'],
  [
    'A组<B组，方案 <https://a.org/x> 有效<br>List<String> a>b',
    'A组<B组，方案 https://a.org/x 有效 List<String> a>b',
  ],
  ['<picture><source srcset="a"></picture>图<caption>表</caption>长<wbr>词', '图 表 长 词'],
  ['李雷 <lilei@corp.cn>', '李雷 lilei@corp.cn'],
  ['if (a) {\n&#9;b();', 'if (a) { b();'],
  ['&lt;b&gt; &amp;lt; &#39;x&#39;&nbsp;y', "<b> &lt; 'x' y"],
  ['[维基](https://x/A_(b)) [[1]](u) [![图](a.png)](u)', '维基 [1] 【图片】'],
  ['[文件](<file:///a (1).pdf>)', '文件'],
  // inline marks
  ['{color:red}红{/color} ==亮== =={yellow}黄== ++下++', '红 亮 黄 下'],
  ['[[计划#目标|别名]] ![[计划#目标]] `代码`', '别名 计划 代码'],
  ['[[C# 入门 | 知乎]] [[C#]] [[C# 入门#变量|它]]', 'C# 入门 | 知乎 C# 它'],
  ['[[甲 _急_]] `__init__ <b> [x](y)`', '甲 _急_ __init__ <b> [x](y)'],
  ['C++ 和 G++，++下++', 'C++ 和 G++，下'],
  ['- 用C++写\n- ++重点++\n\n++第一行\n第二行++', '用C++写 重点 第一行 第二行'],
  ['=={#ff0}黄== @red{重要} {blue}蓝{/} `@red{x}` @article{a}', '黄 重要 蓝 @red{x} @article{a}'],
  ['**粗\n体** __b__ ***都*** ~~删~~', '粗 体 b 都 删'],
  ['合同_终稿_2 姓名____年龄____ 甲__乙__丙', '合同_终稿_2 姓名____年龄____ 甲__乙__丙'],
  ['*斜* _i_ snake_case_name 2 * 3 * 4', '斜 i snake_case_name 2 * 3 * 4'],
  ['$x$ $xy$ $ a $', '$x$ xy $ a $'],
  ['长 $|AB|$cm，$\\vec{a}\\cdot$b', '长 |AB|cm，\\vec{a}\\cdotb'],
  ['=SUM($A$1:$B$5) $x^2$', '=SUM($A$1:$B$5) x^2'],
  ['2 \\* 3 \\* 4 \\[x\\] \\\\ `C:\\` \\_a\\_', '2 * 3 * 4 [x] \\ C:\\ _a_'],
  ['| [[计划\\|别名]] | a \\| b |', '别名  a | b'],
  // What a note shows as plain text stays whole.
  ['a == b, c == d; $50-$60', 'a == b, c == d; $50-$60'],
])('makes one line of %j', (markdown, line) => {
  expect(stripMarkdownToPreviewText(markdown)).toBe(line);
});

// The signs of the heading and the list go, but the line break and the asterisks stay, because
// joining lines and removing marks are later steps.
it('can leave the text in lines and its inline marks alone', () => {
  expect(replaceMarkdownBlocks('# a\n- **b**')).toBe('a\n**b**');
});

// The preview must equal the placeholder once trimmed, so a single further word makes it an
// ordinary text.
it('tells a note that is nothing but a picture or a recording', () => {
  expect(isMediaOnlyPreview(stripMarkdownToPreviewText('![](a.png)\n'))).toBe(true);
  expect(isMediaOnlyPreview('【图片】 x')).toBe(false);
});

/** With a search that starts anew at every mark, each of these would take minutes. */
it.each([
  ...['`a ', '```', '$$ ', '$a ', '**a ', '__a ', '~~a ', '_a ', '==a ', '++', '{color:x}', '{color:'],
  ...[
    '<',
    '<a ',
    '<a b=c ',
    '</a\n',
    '[',
    '![',
    '[[a',
    '[a](',
    '[a](<',
    '[a](()',
    ' ',
    ' \n',
    '|---',
    '- ',
    '&lt',
    '\\*',
    '[[a\\',
  ],
])('stays quick on a long text of "%s"', (mark) => {
  // About 400,000 characters for each mark. `repeat` drops the fraction of a count, so a mark of
  // three characters comes 133,333 times.
  const text = mark.repeat(400_000 / mark.length);
  // What matters is that the call comes back soon. The pattern merely makes sure that the text
  // before the marks survives, as what becomes of the marks differs from row to row.
  expect(stripMarkdownToPreviewText(`始${text}终`)).toMatch(/^始/);
});
