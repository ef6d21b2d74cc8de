/*
 * Pins down what the cleaning changes in Mermaid source and, just as much, what it must not touch.
 * Tables of sources and expected results cover flowcharts first, through a helper that supplies
 * the header, and then other diagrams, whose sources bring their own. Most sources in the "alone"
 * tables look much like something that is mended elsewhere, so a rule that is widened for one
 * table is likely to show up in another.
 */
import { expect, it } from 'vitest';
import { cleanMermaidSource } from './cleanMermaidSource';

/**
 * Adds the header that makes the body a flowchart and takes it off the result. If the cleaning
 * changed the header, nothing would be taken off and the comparison would fail.
 */
const flowchart = (body: string) => cleanMermaidSource(`flowchart TD\n${body}`).replace('flowchart TD\n', '');

it('takes off a code fence, carriage returns, wide blanks and empty lines', () => {
  // The tab and the ideographic space U+3000 each become two ordinary spaces, so the indentation
  // survives. No line break is left at the end.
  expect(cleanMermaidSource('```Mermaid\r\ngraph LR\r\n\r\n\tA-->B\r\n\u3000B-->C\r\n```\r\n')).toBe(
    'graph LR\n  A-->B\n  B-->C',
  );
});

// Signs in a name turn into an underscore and their hexadecimal code: "1. 开始" becomes "1_2e_20开始",
// from 2e for the full stop and 20 for the space. The old name is kept as a quoted label unless
// the node has a label already. Made-up subgraph names count up from sg_1 and skip those in use,
// hence sg_2 where a node is called sg_1; a style line has to follow such a renaming.
it.each([
  ['a keyword as a node', 'A --> end[结束]', 'A --> _end[结束]'],
  ['a hyphenated subgraph', 'subgraph front-end[前端]\nA\nend', 'subgraph front-end ["前端"]\nA\nend'],
  ['a label with a keyword', 'A[call end(x)] --> B', 'A["call end(x)"] --> B'],
  ['special labels', 'A[9:00] --> B{f(x)} --> C(a;b)', 'A["9:00"] --> B{"f(x)"} --> C("a;b")'],
  ['a label in a shape of two brackets', 'A[(db:1)] --> B([9:00])', 'A[("db:1")] --> B(["9:00"])'],
  [
    'special labels in other shapes',
    'A[[f(x)]] --> B{{x: 1}} --> C[/a;b\\] --> D(f(x)) --> E((a|b))',
    'A[["f(x)"]] --> B{{"x: 1"}} --> C[/"a;b"\\] --> D("f(x)") --> E(("a|b"))',
  ],
  ['a Chinese edge label', 'A -->| 是 | B -->|no| C', 'A -->|"是"| B -->|no| C'],
  [
    'names with signs',
    'A（一） -->|是，好| 二：乙[乙，丙]',
    'A_ff08一_ff09["A（一）"] -->|"是，好"| 二_ff1a乙[乙，丙]',
  ],
  [
    'a name with signs alone on its line',
    'subgraph 甲\n登录（旧版）\n退出（旧版）:::old\n注册（新）[新]\nend\n以上，是流程。',
    'subgraph 甲\n登录_ff08旧版_ff09["登录（旧版）"]\n退出_ff08旧版_ff09["退出（旧版）"]:::old\n注册_ff08新_ff09[新]\nend',
  ],
  [
    'names of several words alone on their line',
    'A（甲） & B（乙）\n登录 旧版\n1. 开始;',
    'A_ff08甲_ff09["A（甲）"] & B_ff08乙_ff09["B（乙）"]\n登录_20旧版["登录 旧版"]\n1_2e_20开始["1. 开始"]',
  ],
  ['remarks behind statements', 'A["%% a"] --> B(5 %% x) %% why (x)', 'A["%% a"] --> B(5 %% x)'],
  ['prose', 'A --> B\nThis explains it.\n%% a comment\nC', 'A --> B\n%% a comment\nC'],
  [
    'statements on one line',
    'A --> B classDef hot fill:red class A,B hot',
    'A --> B\nclassDef hot fill:red\nclass A,B hot',
  ],
  ['an inline style', 'A --> B style A fill:red', 'A --> B\nstyle A fill:red'],
  [
    'unsafe declarations',
    'style A fill:red, stroke:url(#a,b), color:#fff\nstyle B filter: blur',
    'style A fill:red,color:#fff',
  ],
  ['a subgraph without a title', 'subgraph\nA\nend', 'subgraph sg_1\nA\nend'],
  ['a subgraph with a title alone', "subgraph['前端']\nA\nend", 'subgraph sg_1 ["前端"]\nA\nend'],
  ['a subgraph named like a node', 'subgraph A\nA --> sg_1\nend', 'subgraph sg_2 ["A"]\nA --> sg_1\nend'],
  [
    'the style of a renamed subgraph',
    'subgraph 组.1[甲]\nA\nend\nstyle 组.1 fill:red',
    'subgraph sg_1 ["甲"]\nA\nend\nstyle sg_1 fill:red',
  ],
  [
    'subgraphs that would lie in each other',
    'subgraph A\nx --> B\nend\nsubgraph B\ny --> A\nend',
    'subgraph sg_1 ["A"]\nx --> B\nend\nsubgraph sg_2 ["B"]\ny --> A\nend',
  ],
  ['empty subgraphs', 'subgraph a\nsubgraph b\nend\nend\nA', 'A'],
])('mends %s', (_what, source, cleaned) => {
  expect(flowchart(source)).toBe(cleaned);
});

// Keywords, signs and "%%" inside labels or edge texts are content, even where a label runs over
// several lines and one of them is just "end". A hyphenated subgraph that already has its quoted
// title stays too, so cleaning such a source again changes nothing.
it.each([
  'A["f(x:y)"] --> B[(database)] --> C([start])',
  'A[the style guide says no] --> B',
  'A[first class seat here] --> B',
  'A["a [b] end(x)"] --> B',
  'A ~~~ B\nC -. text .- D\nE:::big',
  'subgraph 前端\n登录\n注册\nend\nmy-node\nA;\nB & C\n3',
  'A -- f(x: y) --> B --调用 g(z)--> C',
  'A["`一\n二，三 --> x`"] -- 50 %% y --> B',
  'A["第一行\n中间 一行（甲）\nend\nstyle it\n第三行"] -- "x\ny z\nw" --> B',
  'A[第一行\n中间 一行\n第三行] --> B((一\n二 二\n三))',
  'subgraph one\nA\nend\nlinkStyle 0 stroke:red',
  'subgraph front-end ["前端"]\nA\nend\nsubgraph 后端\nB["front-end (old)"]\nend\nfront-end---->后端',
  'subgraph all\nsubgraph one\nA\nend\nsubgraph two\nB\nend\none --> two\nend',
])('leaves %j alone', (source) => {
  // The source is also the expected value, so even a changed blank fails.
  expect(flowchart(source)).toBe(source);
});

// The header decides which rules apply: a sequence diagram keeps its prose and loses the linkStyle
// line, while a flowchart does the reverse. An entity called CLASS must be renamed in the relation
// and in its block alike, or the two would no longer match. A directive or front matter ahead of
// the header must not hide that a flowchart follows.
it.each([
  [
    'sequenceDiagram\nA->>B: the style of it\nsome prose\nlinkStyle 0 stroke:red',
    'sequenceDiagram\nA->>B: the style of it\nsome prose',
  ],
  ['classDiagram\nclass Animal{\n+run()\n}', 'classDiagram\nclass Animal {\n+run()\n}'],
  [
    'erDiagram\nORDER ||--o{ CLASS : has\nCLASS{\nint order\n}',
    'erDiagram\nORDER ||--o{ CLASS_ : has\nCLASS_{\nint order\n}',
  ],
  ['%%{init: {}}%%\n\ngraph TD\nA[9:00]', '%%{init: {}}%%\ngraph TD\nA["9:00"]'],
  ['---\ntitle: 题\n---\ngraph TD\nA[9:00]', '---\ntitle: 题\n---\ngraph TD\nA["9:00"]'],
])('mends other diagrams by their own rules: %j', (source, cleaned) => {
  expect(cleanMermaidSource(source)).toBe(cleaned);
});

// These hold words that mean something elsewhere: "class" in a message, CLASS within quotes, and a
// task that begins with "Style".
it.each([
  'sequenceDiagram\nA->>B: click()',
  'sequenceDiagram\nA->>B: 加入 class math today',
  'erDiagram\nA ||--o{ B : "in CLASS now"',
  'gantt\nStyle guide (draft) :a1, 2024-01-01, 3d',
])('leaves other diagrams alone: %j', (source) => {
  expect(cleanMermaidSource(source)).toBe(source);
});
