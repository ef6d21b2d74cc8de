import { expect, it, vi } from 'vitest';
import { zipWith } from '../../../../../tests/support/officeFiles';
import { ImageBudget, showHeldParts } from '../../textUtils';
import { formatNumber } from '../numbering/numberFormats';
import { docxToMarkdown } from './docxToMarkdown';

// The first conversion loads the library.
vi.setConfig({ testTimeout: 60_000 });

const OFFICE = 'http://schemas.openxmlformats.org';
const NAMESPACES = [
  `xmlns:w="${OFFICE}/wordprocessingml/2006/main"`,
  `xmlns:m="${OFFICE}/officeDocument/2006/math"`,
  `xmlns:a="${OFFICE}/drawingml/2006/main"`,
  `xmlns:pic="${OFFICE}/drawingml/2006/picture"`,
  `xmlns:wp="${OFFICE}/drawingml/2006/wordprocessingDrawing"`,
  `xmlns:r="${OFFICE}/officeDocument/2006/relationships"`,
  `xmlns:mc="${OFFICE}/markup-compatibility/2006"`,
  'xmlns:wps="http://schemas.microsoft.com/office/word/2010/wordprocessingShape"',
  'xmlns:v="urn:schemas-microsoft-com:vml"',
].join(' ');

const level = (depth: number) =>
  `<w:lvl w:ilvl="${depth}"><w:start w:val="1"/><w:numFmt w:val="decimal"/><w:lvlText w:val="%${depth + 1}."/></w:lvl>`;
const chapters = [
  '<w:numFmt w:val="chineseCountingThousand"/><w:lvlText w:val="第%1章"/>',
  '<w:numFmt w:val="decimal"/><w:isLgl/><w:lvlText w:val="%1.%2"/>',
].map((looks, depth) => `<w:lvl w:ilvl="${depth}"><w:start w:val="1"/>${looks}</w:lvl>`);
const choices = [
  '<w:numFmt w:val="upperLetter"/><w:lvlText w:val="%1."/>',
  '<w:numFmt w:val="lowerLetter"/><w:lvlText w:val="(%2)"/>',
].map((looks, depth) => `<w:lvl w:ilvl="${depth}"><w:start w:val="1"/>${looks}</w:lvl>`);
const NUMBERING = `<w:numbering ${NAMESPACES}>
  <w:abstractNum w:abstractNumId="0">${level(0)}${level(1)}</w:abstractNum>
  <w:abstractNum w:abstractNumId="1">${chapters.join('')}</w:abstractNum>
  <w:abstractNum w:abstractNumId="2">${choices.join('')}</w:abstractNum>
  <w:num w:numId="4"><w:abstractNumId w:val="2"/></w:num>
  <w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>
  <w:num w:numId="3"><w:abstractNumId w:val="1"/></w:num>
  <w:num w:numId="2"><w:abstractNumId w:val="0"/>
    <w:lvlOverride w:ilvl="0"><w:startOverride w:val="5"/></w:lvlOverride></w:num>
</w:numbering>`;

const STYLES = `<w:styles ${NAMESPACES}>
  <w:style w:type="paragraph" w:styleId="Inner"><w:name w:val="List Number 2"/><w:pPr><w:numPr><w:numId w:val="1"/></w:numPr></w:pPr></w:style>
  <w:style w:type="paragraph" w:styleId="Clause"><w:name w:val="c"/><w:basedOn w:val="Chapter"/></w:style>
  <w:style w:type="paragraph" w:styleId="Chapter"><w:name w:val="d"/><w:pPr><w:numPr><w:numId w:val="3"/></w:numPr></w:pPr></w:style>
</w:styles>`;

type Entries = Readonly<Record<string, string | Buffer>>;

async function convert(body: string, entries: Entries = {}): Promise<string> {
  const file = wordFile(body, entries);
  return showHeldParts((await docxToMarkdown(file, { budget: new ImageBudget() })).markdown);
}

function wordFile(body: string, entries: Entries = {}): Buffer {
  return zipWith({
    'word/document.xml': `<w:document ${NAMESPACES}><w:body>${body}</w:body></w:document>`,
    'word/numbering.xml': NUMBERING,
    'word/styles.xml': STYLES,
    'word/_rels/document.xml.rels': `<Relationships xmlns="${OFFICE}/package/2006/relationships">
      <Relationship Id="emf" Target="a.emf"/><Relationship Id="jpg" Target="a.jpg"/>
      <Relationship Id="diagram" Target="diagram.xml"/><Relationship Id="h1" Target="header1.xml"/>
      <Relationship Id="h2" Target="header2.xml"/></Relationships>`,
    'word/diagram.xml':
      '<all><pt><t><p><r><t>需求</t></r></p></t></pt><pt><t><p><r><t>设计</t></r></p></t></pt></all>',
    'word/a.emf': 'emf',
    'word/a.jpg': 'jpg',
    '[Content_Types].xml': `<Types xmlns="${OFFICE}/package/2006/content-types">
      <Default Extension="emf" ContentType="image/x-emf"/><Default Extension="jpg" ContentType="image/jpg"/></Types>`,
    ...entries,
  });
}

const run = (text: string) => `<w:r><w:t xml:space="preserve">${text}</w:t></w:r>`;
const COMMENTS = {
  'word/comments.xml': `<w:comments ${NAMESPACES}><w:comment w:id="0" w:initials="张"><w:p>${run('请核对')}</w:p></w:comment></w:comments>`,
};
const math = (text: string) => `<m:r><m:t>${text}</m:t></m:r>`;
const item = (list: number, depth: number, text: string) =>
  `<w:p><w:pPr><w:numPr><w:ilvl w:val="${depth}"/><w:numId w:val="${list}"/></w:numPr></w:pPr>${run(text)}</w:p>`;

it('counts paragraphs whose style belongs to a list', async () => {
  const styled = (style: string) => `<w:p><w:pPr><w:pStyle w:val="${style}"/></w:pPr>${run('甲')}</w:p>`;
  expect(await convert(styled('Chapter') + styled('Clause'))).toBe('第一章 甲\n\n第二章 甲');
  expect(await convert(item(2, 0, 'a') + styled('Inner'))).toBe('5. a\n   6. 甲');
});

it.each([
  [
    'the boxes of a form',
    ['F0FE', 'F0FD', 'F0A8'].map((box) => `<w:r><w:sym w:font="Wingdings" w:char="${box}"/></w:r>`).join(''),
    '☑☒☐',
  ],
  [
    'a formula in a line',
    `${run('Energy ')}<m:oMath>${math('E=m')}<m:sSup><m:e>${math('c')}</m:e><m:sup>${math('2')}</m:sup></m:sSup></m:oMath>${run(' is known')}`,
    'Energy $E=mc^{2}$ is known',
  ],
  [
    'a formula that was changed',
    `${run('Say ')}<m:oMath><w:ins w:id="1" w16du:dateUtc="2026-01-02T03:04:05Z">${math('x')}</w:ins></m:oMath>`,
    'Say $x$',
  ],
  [
    'a formula of its own',
    `<m:oMathPara><m:oMath><m:f><m:num>${math('a+b')}</m:num><m:den><m:rad><m:deg/><m:e>${math('c')}</m:e></m:rad></m:den></m:f></m:oMath></m:oMathPara>`,
    '$$\n\\frac{a+b}{\\sqrt{c}}\n$$',
  ],
  [
    'a mixed number',
    `<m:oMath>${math('2')}<m:f><m:num>${math('1')}</m:num><m:den>${math('2')}</m:den></m:f></m:oMath>`,
    '$$\n2\\frac{1}{2}\n$$',
  ],
  [
    'words with their reading above them',
    `<w:r><w:ruby><w:rubyPr/><w:rt>${run('hàn')}</w:rt><w:rubyBase>${run('汉')}</w:rubyBase></w:ruby></w:r>${run('字')}`,
    '汉（hàn）字',
  ],
  [
    'a place to fill in',
    `${run('甲方')}<w:r><w:rPr><w:u w:val="single"/></w:rPr><w:t xml:space="preserve">      </w:t></w:r>${run('借款')}`,
    '甲方\\_\\_\\_\\_\\_\\_借款',
  ],
  [
    'formulas in a row',
    `${run('Say ')}<m:oMath>${math('x')}</m:oMath><m:oMath>${math('y')}</m:oMath>`,
    'Say $x y$',
  ],
  [
    'the number in a circle, which a field draws',
    `${run('第')}<w:r><w:fldChar w:fldCharType="begin"/></w:r><w:r><w:instrText>eq \\o\\ac(○,</w:instrText></w:r>
      <w:r><w:instrText>1)</w:instrText></w:r><w:r><w:fldChar w:fldCharType="end"/></w:r>${run('步')}`,
    '第①步',
  ],
  [
    'a fraction that is a power, which a field draws',
    `${run('a')}<w:r><w:fldChar w:fldCharType="begin"/></w:r><w:r><w:rPr><w:vertAlign w:val="superscript"/></w:rPr>
      <w:instrText>eq \\f(1,2)</w:instrText></w:r><w:r><w:fldChar w:fldCharType="end"/></w:r>`,
    'a$^{\\frac{1}{2}}$',
  ],
  [
    'words that are drawn as a picture',
    '<w:r><w:pict><v:shape><v:textpath string="春节快乐"/></v:shape></w:pict></w:r>',
    '春节快乐',
  ],
  [
    'the signs of fonts that have no letters',
    ['Symbol">5 m', 'Wingdings">ü', 'Arial">m']
      .map((text) => text.replace('">', '"/></w:rPr><w:t xml:space="preserve">'))
      .map((text) => `<w:r><w:rPr><w:rFonts w:ascii="${text}</w:t></w:r>`)
      .join(''),
    '5 μ✓m',
  ],
  [
    'no hidden text',
    `${run('答案：')}<w:r><w:rPr><w:vanish/><w:sz w:val="21"/></w:rPr><w:t>C</w:t><w:br/><w:t>D</w:t></w:r>
      <w:r><w:rPr><w:vanish w:val="0"/></w:rPr><w:t>？</w:t></w:r>`,
    '答案：？',
  ],
  [
    'the number of a caption',
    `${run('Figure ')}<w:fldSimple w:instr="SEQ">${run('7')}</w:fldSimple>`,
    'Figure 7',
  ],
])('keeps %s', async (_what, content, markdown) => {
  expect(await convert(`<w:p>${content}</w:p>`)).toBe(markdown);
});

it('lets the numbers of a list go on behind a remark, and start where they are told to', async () => {
  const remark = `<w:p>${run('x')}</w:p>`;
  const markdown = await convert(
    [
      item(1, 0, 'a'),
      item(1, 1, 'b'),
      remark,
      item(1, 0, 'c'),
      item(1, 1, 'd'),
      remark,
      item(2, 0, 'e'),
    ].join(''),
  );
  expect(markdown).toBe('1. a\n   1. b\n\nx\n\n2. c\n   1. d\n\nx\n\n5. e');
});

it("keeps the numbers of a table's rows", async () => {
  const row = (text: string) =>
    `<w:tr><w:tc>${item(1, 0, '').replace(run(''), '')}</w:tc><w:tc><w:p>${run(text)}</w:p></w:tc></w:tr>`;
  expect(await convert(`<w:tbl>${row('a')}${row('b')}</w:tbl>`)).toBe(
    '| 1\\. | a |\n| --- | --- |\n| 2\\. | b |',
  );
});

it('keeps a form together when one of its cells holds a small table', async () => {
  const text = (value: string) => `<w:p><w:r><w:t>${value}</w:t></w:r></w:p>`;
  const row = (...cells: string[]) => `<w:tr>${cells.map((cell) => `<w:tc>${cell}</w:tc>`).join('')}</w:tr>`;
  const years = `<w:tbl>${row(text('2019'), text('甲'))}${row(text('2021'), text('乙'))}</w:tbl><w:p/>`;
  const form = [row(text('姓名'), text('张三')), row(text('电话'), text('010')), row(text('经历'), years)];
  expect(await convert(`<w:tbl>${form.join('')}</w:tbl>`)).toBe(
    '| 姓名 | 张三 |\n| --- | --- |\n| 电话 | 010 |\n| 经历 | 2019 甲<br>2021 乙 |',
  );
});

it('keeps the cells of rows whose formulas have bars', async () => {
  const size = `<m:oMath>${math('|x|')}</m:oMath>`;
  const among = '<m:d><m:dPr><m:begChr m:val="{"/><m:endChr m:val="}"/></m:dPr>';
  const set = `<m:oMath>${among}<m:e>${math('x')}</m:e><m:e>${math('x=1')}</m:e></m:d></m:oMath>`;
  const row = [size, set].map((cell) => `<w:tc><w:p>${cell}</w:p></w:tc>`).join('');
  expect(await convert(`<w:tbl><w:tr>${row}</w:tr></w:tbl>`)).toBe(
    '| $\\vert x\\vert$ | $\\left\\{x\\middle\\vert x=1\\right\\}$ |\n| --- | --- |',
  );
});

it('keeps the numbers of headings and articles as they read', async () => {
  const heading = (depth: number, text: string) =>
    item(3, depth, text).replace('<w:pPr>', `<w:pPr><w:pStyle w:val="Heading${depth + 1}"/>`);
  const chapter = (text: string) => heading(0, text) + heading(1, 'x');
  const markdown = await convert(Array.from('甲乙', chapter).join('') + item(3, 0, '丙'));
  expect(markdown).toBe('# 第一章 甲\n\n## 1.1 x\n\n# 第二章 乙\n\n## 2.1 x\n\n第三章 丙');
});

it('keeps the letters of choices, and the numbers of clauses as others refer to them', async () => {
  const clauses = item(3, 0, '甲') + item(3, 1, 'a') + item(3, 1, 'b');
  const question = item(1, 0, '问') + item(4, 0, '上海') + item(4, 0, '北京') + item(1, 0, '问');
  const steps = item(1, 1, '答') + item(4, 1, '首付') + item(1, 0, '问');
  expect(await convert(clauses + question + steps)).toBe(
    [
      '第一章 甲',
      '1.1 a',
      '1.2 b',
      '1. 问',
      'A. 上海',
      'B. 北京',
      '2. 问\n   1. 答',
      '   (a) 首付\n3. 问',
    ].join('\n\n'),
  );
});

it.each([
  [10, 'chineseCounting', '十'],
  [21, 'chineseCountingThousand', '二十一'],
  [105, 'japaneseCounting', '一百零五'],
  [2, 'chineseLegalSimplified', '贰'],
  [4, 'upperRoman', 'IV'],
  [28, 'lowerLetter', 'bb'],
  [3, 'decimalEnclosedCircle', '③'],
])('writes %d in the format %s', (number, format, text) => {
  expect(formatNumber(number, format)).toBe(text);
});

it('takes an item without a sign for a further paragraph, and shows a word that stands for one', async () => {
  const looks = [
    '"none"/><w:lvlText w:val=""/><w:pPr><w:ind w:left="720"/></w:pPr>',
    '"none"/><w:lvlText w:val="Note:"/>',
  ];
  const others = looks.map((text, index) => `<w:lvl w:ilvl="${index + 1}"><w:numFmt w:val=${text}</w:lvl>`);
  const numbering = NUMBERING.replace(level(1), others.join(''));
  const body = item(1, 1, 'a') + item(1, 0, 'b') + item(1, 1, 'c') + item(1, 0, 'd') + item(1, 2, 'e');
  expect(await convert(body, { 'word/numbering.xml': numbering })).toBe(
    'a\n\n1. b\n\n   c\n2. d\n\n   Note: e',
  );
});

it('reads pages and Word files that Word would take in, and leaves out what belongs to the fields of a form', async () => {
  const entries = {
    'word/page.html': '<html><body><h1>周报</h1><p>完成</p></body></html>',
    'word/part.docx': wordFile(item(2, 0, '附件')),
    'word/_rels/document.xml.rels':
      '<Relationships><Relationship Id="p" Target="page.html"/><Relationship Id="d" Target="part.docx"/></Relationships>',
    'word/styles.xml': `<w:styles ${NAMESPACES}><w:style w:type="paragraph" w:styleId="z"><w:name w:val="HTML Top of Form"/>
      <w:rPr><w:vanish/></w:rPr></w:style></w:styles>`,
  };
  const hidden = `<w:p><w:pPr><w:pStyle w:val="z"/></w:pPr>${run('窗体顶端')}</w:p>`;
  expect(
    await convert(`<w:p>${run('a')}</w:p>${hidden}<w:altChunk r:id="p"/><w:altChunk r:id="d"/>`, entries),
  ).toBe('a\n\n# 周报\n\n完成\n\n5. 附件');
});

it('keeps comments, and the text around one that is lost', async () => {
  const comment = (id: number) => `<w:r><w:commentReference w:id="${id}"/></w:r>`;
  expect(await convert(`<w:p>${run('a')}${comment(0)}${run('b')}${comment(7)}</w:p>`, COMMENTS)).toBe(
    'a\\[张1\\]b\n\n批注 \\[张1\\]：请核对',
  );
});

it('keeps the comments of a text that was deleted', async () => {
  const mark = '<w:r><w:commentReference w:id="0"/></w:r>';
  expect(await convert(`<w:p>${run('a')}<w:del>${mark}</w:del></w:p>`, COMMENTS)).toBe(
    'a\n\n批注 \\[张1\\]：请核对',
  );
});

it('keeps the words of headers that are shown', async () => {
  const header = (content: string) => `<w:hdr ${NAMESPACES}>${content}</w:hdr>`;
  const field = (instruction: string, result: string) =>
    `<w:r><w:fldChar w:fldCharType="begin"/></w:r><w:r><w:instrText>${instruction}</w:instrText></w:r>
      <w:r><w:fldChar w:fldCharType="separate"/></w:r>${run(result)}<w:r><w:fldChar w:fldCharType="end"/></w:r>`;
  const unfilled = `<w:sdt><w:sdtPr><w:showingPlcHdr/></w:sdtPr><w:sdtContent>${run('[在此处键入]')}</w:sdtContent></w:sdt>`;
  const cell = (content: string) => `<w:tc><w:p>${content}</w:p></w:tc>`;
  const markdown = await convert(
    `<w:p>${run('a')}</w:p><w:sectPr><w:headerReference w:type="default" r:id="h1"/>
      <w:headerReference w:type="first" r:id="h2"/><w:titlePg w:val="0"/></w:sectPr>`,
    {
      'word/header1.xml': header(
        `<w:p><w:pPr><w:tabs><w:tab/></w:tabs></w:pPr>${field('DOCPROPERTY x', '编号 A-17')}${run(' 第 ')}${field(' PAGE ', '3')}${run(' 页')}${unfilled}
          <w:r><w:pict><v:shape><v:textpath string="机密"/></v:shape></w:pict></w:r></w:p>
          <w:tbl><w:tr>${cell(run('电话'))}${cell(run('010'))}</w:tr></w:tbl>`,
      ),
      'word/header2.xml': header(`<w:p>${run('no')}</w:p>`),
    },
  );
  expect(markdown).toBe('a\n\n页眉：编号 A-17\n\n页眉：机密\n\n页眉：电话 010');
});

it('marks the place of drawings that no browser knows', async () => {
  const picture = (id: string) => {
    const blip = `<pic:pic><pic:blipFill><a:blip r:embed="${id}"/></pic:blipFill></pic:pic>`;
    return `<w:r><w:drawing><wp:inline><a:graphic><a:graphicData>${blip}</a:graphicData></a:graphic></wp:inline></w:drawing></w:r>`;
  };
  expect(await convert(`<w:p>${run('a')}${picture('emf')}${picture('jpg')}</w:p>`)).toBe(
    'a［图片］![](data:image/jpeg;base64,anBn)',
  );
});

it.each([
  ['the place of a chart', '<c:chart r:id="emf"/>', 'a［图片］b'],
  ['the words of a diagram', '<dgm:relIds r:dm="diagram" r:lo="x"/>', 'a  \n需求  \n设计  \nb'],
])('keeps %s', async (_what, content, markdown) => {
  const drawing = `<w:r><w:drawing><wp:inline><a:graphic><a:graphicData>${content}</a:graphicData></a:graphic></wp:inline></w:drawing></w:r>`;
  expect(await convert(`<w:p>${run('a')}${drawing}${run('b')}</w:p>`)).toBe(markdown);
});

const newBox = (content: string) =>
  `<w:drawing><wp:anchor><a:graphic><a:graphicData><wps:wsp><wps:txbx><w:txbxContent>${content}</w:txbxContent></wps:txbx></wps:wsp></a:graphicData></a:graphic></wp:anchor></w:drawing>`;
const oldBox = (content: string, shape = 'shape') =>
  `<w:pict><v:${shape}><v:textbox><w:txbxContent>${content}</w:txbxContent></v:textbox></v:${shape}></w:pict>`;
const twoForms = (choice: string, fallback?: string) =>
  `<mc:AlternateContent><mc:Choice Requires="wps">${choice}</mc:Choice>${fallback === undefined ? '' : `<mc:Fallback>${fallback}</mc:Fallback>`}</mc:AlternateContent>`;
const inBoth = (content: string) => twoForms(newBox(content), oldBox(content));
const line = (content: string) => `<w:p>${content}</w:p>`;
const inRun = (content: string) => `<w:r>${content}</w:r>`;

it.each([
  ['with a formula', inBoth(line(`${run('a ')}<m:oMath>${math('b')}</m:oMath>`)), 'a $b$'],
  ['with a numbered list', inBoth(item(1, 0, 'a') + item(1, 0, 'b')), '1. a\n2. b'],
  ['in another one', inBoth(line(run('a')) + line(inRun(inBoth(line(run('b')))))), 'a\n\nb'],
  ['in its new form alone', newBox(line(run('a')) + line(inRun(newBox(line(run('b')))))), 'a\n\nb'],
  ['without a form for older programs', twoForms(newBox(line(run('a')))), 'a'],
  [
    'that older programs see as a picture',
    twoForms(newBox(line(run('a'))), '<w:pict><v:rect/></w:pict>'),
    'a',
  ],
  ['in an oval', twoForms(newBox(line(run('a'))), oldBox(line(run('a')), 'oval')), 'a'],
  ['that is a sign', twoForms('<w16se:symEx/>', '<w:t>😊</w:t>'), '😊'],
])('reads a text box %s once', async (_what, box, markdown) => {
  expect(await convert(line(inRun(box)))).toBe(markdown);
});

const asCode = (lines: readonly string[]) => `\`\`\`\n${lines.join('\n')}\n\`\`\``;
const asText = (lines: readonly string[]) => lines.join('\n\n');

const inCourier = (text: string) =>
  `<w:p>${run(text).replace('<w:t', '<w:rPr><w:rFonts w:ascii="Courier New"/></w:rPr><w:t')}</w:p>`;

it.each<[string[], (lines: readonly string[]) => string]>([
  [['if (a) {', '  b();', '}'], asCode],
  [['CREATE TABLE 学生 (', '  学号 INT PRIMARY KEY,', '  姓名 TEXT', ');', 'SELECT 姓名 FROM 学生;'], asCode],
  [['src', '├── 主程序.py', '│   └── 工具', '└── 文档'], asCode],
  [['$ useradd 张三', 'useradd：用户“张三”已存在 (9)', '$ id 张三', 'uid=1000(张三)'], asCode],
  [['Dear Anna,', 'The train comes at six.', 'See you soon.'], asText],
  [['Tom Barnes', '12 Mill Lane', 'Oxford', 'Dear Anna,', 'The train comes at six.', 'Love', 'Tom'], asText],
  [['Notes', 'New website goes live next week', 'Anna to call the printer', 'Next meeting 26 March'], asText],
  [
    ['周会 2024/3/12', '新网站周五上线 (v2.0)', '详见 https://a.example/b?c=d', 'TODO：订会议室 B201'],
    asText,
  ],
  [['重启网站 nginx', 'systemctl restart nginx', '重启数据库 mysql', 'systemctl restart mysqld'], asCode],
  [
    [...Array.from('甲乙丙丁戊己庚', (name) => `${name} 用 Python 3`), 'if a:', '  b(c)', '  d = 1'],
    (lines) => `${asText(lines.slice(0, -3))}\n\n${asCode(lines.slice(-3))}`,
  ],
])(
  'takes lines in a font of one width for code, and letters and notes for text: %j',
  async (lines, write) => {
    const style = '<w:pPr><w:pStyle w:val="Pasted"/></w:pPr>';
    const inStyle = lines.map((line) => `<w:p>${style}${run(line)}</w:p>`);
    const styles = `<w:styles ${NAMESPACES}><w:style w:type="paragraph" w:styleId="Pasted"><w:name w:val="HTML Preformatted"/></w:style></w:styles>`;
    expect(await convert(lines.map(inCourier).join(''))).toBe(write(lines));
    expect(await convert(inStyle.join(''), { 'word/styles.xml': styles })).toBe(write(lines));
  },
);

it.each<[string[], (lines: readonly string[]) => string]>([
  [['git clone 仓库地址', 'cd 项目目录', 'npm install'], asCode],
  [['SELECT 学号, 姓名', 'FROM 学生', 'ORDER BY 学号'], asCode],
  [['def 求和(a, b):', '    return a + b'], asCode],
  [['名称: 测试', '步骤:', '  - 安装'], asCode],
  [["ModuleNotFoundError: No module named 'requests'"], asCode],
  [['The rain had stopped.', 'The street was empty.'], asText],
])(
  'takes lines in a font of one width among others for code, unless they are sentences: %j',
  async (lines, write) => {
    const [before, after] = ['请执行：', '完成后继续。'];
    const body = [line(run(before)), ...lines.map(inCourier), line(run(after))].join('');
    expect(await convert(body)).toBe([before, write(lines), after].join('\n\n'));
  },
);
