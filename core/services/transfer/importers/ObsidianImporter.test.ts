/*
 * Runs whole imports on files written for each test, and compares the notes, stored files,
 * warnings and events that come out. `createTestTransfer` gives each test its service and the
 * helpers around one root: sources mostly lie in `vault`, the program stores its copies below
 * `data`, and exports go to `out`. All tests but the last go through `importObsidianVault`; that
 * one drives `BaseImporter` directly. Stored files get names that can't be foretold, so the tests
 * match them by pattern and read them back, which is why the sample files hold a word that tells
 * them apart.
 */
import { readdirSync, symlinkSync } from 'node:fs';
import path from 'node:path';
import { expect, it, vi } from 'vitest';
import { TagDAO } from '../../../dao/TagDAO';
import { useTestDatabase } from '../../../dao/testDatabase';
import { formatStoredTime } from '../../../utils/time/storedTime';
import { createTestTransfer, dataOf } from '../testTransfer';
import { BaseImporter } from './BaseImporter';

/**
 * One database serves all the tests. Many compare the whole list of notes, so each test counts on
 * finding it empty.
 */
const manager = useTestDatabase();
/**
 * Code may hold the signs of links, as a shell test does. It has to come through unchanged, down
 * to the last line break.
 */
const CODE = '`[[ -f x ]]`\n\n```\n[[a]] ![[a.png]]\n```\n';

// A title comes from the properties, else from the first heading with text, else from the file's
// name; a "#" inside a code fence is no heading. Tags come from properties and text together, but
// a "#" after a letter or digit starts none, nor do digits alone: of "2#楼", "C#代码", "#345" and
// "#2024/计划" only the last counts. A time without a zone is one of the local clock, one with "Z"
// is not. Front matter needs a field and a line break after its closing fence; otherwise it stays
// in the text.
it.each([
  [
    '---\ntitle: "a: b"\ntags: [x, #y]\n---\n\n# Head #z #中文',
    { title: 'a: b', tags: 'x,y,z,中文', content: '# Head #z #中文' },
  ],
  ['---\r\ntags:\r\n- x\r\n    - y\r\n---\r\n#\n# Head', { title: 'Head', tags: 'x,y' }],
  ['\ufeff---\ntags: ["x", \'y\']\ntitle: "a \\"b\\" \\\\"\n---\n', { title: 'a "b" \\', tags: 'x,y' }],
  ['---\ntitle: "[a,b]"\ntags: x, #y\n---\n', { title: '[a,b]', tags: 'x,y' }],
  ['```sh\n# install\n```\n', { title: 'file' }],
  ['```sh\n# install\n```\n# Run `it` $x$\n', { title: 'Run `it` $x$' }],
  ['# 长*宽*高，==和===的**区别** <u>甲</u>', { title: '长*宽*高，==和===的区别 甲' }],
  ['2#楼封顶，C#代码，见 PR #345 #2024/计划', { tags: '2024/计划' }],
  ['---\nTags: "#翻译 #合同，急"\n---\n', { tags: '翻译,合同,急', content: '' }],
  ['---\ntag:\n  - a b\n---\n', { tags: 'a b', content: '' }],
  ['#📌重要 #✅ #待办📌 #️⃣', { tags: '📌重要,✅,待办📌' }],
  ['# C# notes', { title: 'C# notes', content: '# C# notes' }],
  [
    'https://a.example/b#c，#标签 [[b#d]] [#e](a#f) <i style="color:#fff">#über</i> color:#abc &#39; #g/h-1/ `#k`\n\n```\n#l\n```',
    { tags: '标签,über,g/h-1' },
  ],
  [
    '---\ncreated: 2020-01-02\nmodified: 2021-01-02T03:04:05Z\n---\n',
    { created_at: formatStoredTime(new Date(2020, 0, 2)), updated_at: '2021-01-02 03:04:05' },
  ],
  ['---\ntitle: [a] b [2]\n---\n', { title: '[a] b [2]' }],
  ['---\ntitle: a\n---', { title: 'file', content: '---\ntitle: a\n---' }],
  ['---\n---\ntitle: a\n---\n', { title: 'file' }],
  ['---\n今天很好。\n\n---\n正文', { title: 'file', content: '---\n今天很好。\n\n---\n正文' }],
  ['a[[0, 1) and [[b]]', { content: 'a[[0, 1) and [[b]]' }],
  [CODE, { content: CODE }],
  [
    '<h1 align="center"><img src="a.png">\n项目</h1>\n\n[![CI][b]][c]\n\n[b]: a.png\n[c]: https://c',
    {
      title: '项目',
      content: expect.stringMatching(
        /^# !\[]\(images\/\S+\) 项目\n\n\[!\[CI]\(images\/\S+\)]\(https:\/\/c\)$/,
      ),
    },
  ],
])('reads %j', async (text, expected) => {
  const { service, at, write, allNotes } = createTestTransfer(manager);
  // The name "file" is the one that shows up as title when the text offers none. The picture is
  // there for the case whose HTML heading and reference both need it.
  write({ 'vault/file.md': text, 'vault/a.png': 'a' });
  await service.importObsidianVault({ folderPath: at('vault') });
  expect(allNotes()).toMatchObject([expected]);
});

it('turns wiki links into Markdown links only when asked', async () => {
  const { service, at, write, allNotes } = createTestTransfer(manager);
  // "$&" has a meaning in the replacement text of `String.replace` and must come out as written. A
  // target with a blank gets angle brackets, while embeds, links to a heading of the same note and
  // the "[[" of an interval stay.
  write({ 'vault/a.md': '[[a]] [[a b#h\\|b $&]] ![[c]] [[#d]] a[[0, 1) and [[b]]' });
  await service.importObsidianVault({ folderPath: at('vault'), config: { convertWikiLinks: true } });
  expect(allNotes()).toMatchObject([{ content: '[a](a) [b $&](<a b#h>) ![[c]] [[#d]] a[[0, 1) and [b](b)' }]);
});

// The links stand in `Home/file.md`. A wiki link by name alone prefers the top of the vault, then
// the note beside it: `[[Sam]]` means `Sam.md`, `[[Twin]]` means `Home/Twin.md`. A Markdown link
// starts from the note's own folder, so `[x](Sam.md)` means `Home/Sam.md`. Where the title differs
// from the file's name, the link gets the title as target and keeps the old words as its text;
// inside a table the bar between them stays escaped.
it.each([
  // A link to a file, and what finds its note in the program.
  ['[[plan]]', '[[plan]]'],
  ['[[Work/Anna Smith]] [[Anna Smith|her]]', '[[Anna Smith]] [[Anna Smith|her]]'],
  [
    '[[Old#Part 1]] [[Old.md|x]] ![[Old#Part]]',
    '[[New: name#Part 1|Old]] [[New: name|x]] ![[New: name#Part]]',
  ],
  ['[x](Old.md) [x](<Old.md#Part 1> "t")', '[[New: name|x]] [[New: name#Part 1|x]]'],
  ['[a](Work/Anna%20Smith.md) [b](/Work/Twin.md)', '[[Anna Smith|a]] [[Twin at work|b]]'],
  ['[[Twin]] [[Work/Twin]] [[./Twin]]', '[[Twin at home|Twin]] [[Twin at work|Twin]] [[Twin at home|Twin]]'],
  ['| a |\n| --- |\n| [x](Old.md) [[Old\\|y]] |', '| a |\n| --- |\n| [[New: name\\|x]] [[New: name\\|y]] |'],
  ['[[Sharp]] [[gone]] [x](gone.md) `[[Old]]`', '[[C# and F#|Sharp]] [[gone]] [x](gone.md) `[[Old]]`'],
  ['[[Sam]] [x](Sam.md) [[Home/Sam]]', '[[Sam at the top|Sam]] [[Sam at home|x]] [[Sam at home|Sam]]'],
  ['[w](https://a.example/Old.md)', '[w](https://a.example/Old.md)'],
  [
    '[[mailto:a@b.example|Anna]] [[app://note/1#x|n]] [[attachments/a b.pdf]]',
    '[Anna](mailto:a@b.example) [n](app://note/1#x) [attachments/a b.pdf](<attachments/a b.pdf>)',
  ],
])('makes %j lead to the notes of its vault', async (content, expected) => {
  const { service, at, write, allNotes } = createTestTransfer(manager);
  // Most titles differ from the names of their files, so a link that wasn't followed can be told
  // from one that was. The two empty notes are called by their files.
  write({
    'vault/Home/file.md': content,
    'vault/plan.md': '',
    'vault/Old.md': '---\ntitle: "New: name"\n---\n',
    'vault/Sam.md': '# Sam at the top',
    'vault/Home/Sam.md': '# Sam at home',
    'vault/Home/Twin.md': '# Twin at home',
    'vault/Work/Twin.md': '# Twin at work',
    'vault/Work/Anna Smith.md': '',
    'vault/Sharp.md': '---\ntitle: C# and F#\n---\n',
  });
  await service.importObsidianVault({ folderPath: at('vault') });
  expect(allNotes().find(({ title }) => title === 'file')?.content).toBe(expected);
});

// Both diary notes have the same heading, yet keep the names of their files. Of the three named
// 会议, the one at the top keeps the bare name and the others get their folder in front. A link to
// one of these still shows the bare name, as in `[[乙/会议|会议]]`.
it.each([
  ['a vault', 'vault/.obsidian/app.json'],
  ['a folder', 'vault/app.json'],
])('calls the notes of %s by their files, and keeps those of one name apart', async (_kind, settings) => {
  const { service, at, write, allNotes } = createTestTransfer(manager);
  write({
    [settings]: '{}',
    'vault/日记/2024-03-01.md': '# 日记\n[[2024-03-02]] [[乙/会议]] [[会议]]',
    'vault/日记/2024-03-02.md': '# 日记',
    'vault/甲/会议.md': '[[乙/会议|另一次]]',
    'vault/乙/会议.md': '',
    'vault/会议.md': '',
  });
  await service.importObsidianVault({ folderPath: at('vault') });
  // A map holds one entry for each title, so two notes with the same title would leave its keys
  // one short.
  const notes = new Map(allNotes().map(({ title, content }) => [title, content]));
  expect([...notes.keys()].toSorted()).toEqual(
    ['2024-03-01', '2024-03-02', '乙/会议', '会议', '甲/会议'].toSorted(),
  );
  expect(notes.get('2024-03-01')).toBe('# 日记\n[[2024-03-02]] [[乙/会议|会议]] [[会议]]');
  expect(notes.get('甲/会议')).toBe('[[乙/会议|另一次]]');
});

it('keeps the notes of a second vault apart from those of the same names, but not from themselves', async () => {
  const { service, notes, at, write, allNotes } = createTestTransfer(manager);
  await notes.createNote({ title: '清单', content: '[[会议]]' });
  await notes.createNote({ title: '欢迎', content: '你好' });
  const linked = { '会议.md': '', '日记/一月.md': '[[会议]] [[清单#1]]', '清单.md': '', '欢迎.md': '你好' };
  for (const vault of ['甲', '乙', '乙']) {
    write(Object.fromEntries(Object.entries(linked).map(([name, text]) => [`${vault}/${name}`, text])));
    write({ [`${vault}/.obsidian/app.json`]: '{}' });
    await service.importObsidianVault({ folderPath: at(vault) });
  }
  const texts = allNotes().map(({ title, content }) => `${title}：${content}`);
  expect(texts.filter((text) => text === '欢迎：你好')).toHaveLength(4); // Each program has one.
  // The first vault, 甲, finds only 清单 taken and puts its own name before that one. For 乙, 会议 and
  // 一月 are taken as well; a folder inside the vault is enough to tell 日记/一月 apart. Importing 乙
  // again gives the same three titles and links, not a third set of names. 欢迎 keeps its title
  // throughout, as title and text are both the same.
  const second = ['乙/会议：', '日记/一月：[[乙/会议|会议]] [[乙/清单#1|清单]]', '乙/清单：'];
  expect(texts.filter((text) => text !== '欢迎：你好').toSorted()).toEqual(
    [
      '清单：[[会议]]',
      '会议：',
      '一月：[[会议]] [[甲/清单#1|清单]]',
      '甲/清单：',
      ...second,
      ...second,
    ].toSorted(),
  );
});

// The links name paths from the top of the vault, though only the folder 项目 is imported. They must
// work in both places. `外.png` lies above that folder, so it is found only while the folder lies
// in 库, whose `.obsidian` marks it as a vault; otherwise it costs one warning. The unused picture
// up there isn't reported.
it.each([
  ['lies in its vault', '库/项目', ['outside']],
  ['was taken out of its vault', '项目', []],
])('finds what the notes of a folder mean that %s', async (_way, folder, outside) => {
  const { service, at, read, write, allNotes } = createTestTransfer(manager);
  write({
    '库/.obsidian/app.json': '{}',
    '库/外.png': 'outside',
    '库/b.md': '',
    '库/没有用到.png': '',
    [`${folder}/笔记/a.md`]:
      '![[项目/附件/图.png]] ![](项目/附件/图.png) [[项目/附件/表.pdf]] [[项目/笔记/b|乙]] ![[附件/图.png]]\n![[外.png]]',
    [`${folder}/笔记/b.md`]: '',
    [`${folder}/附件/图.png`]: 'picture',
    [`${folder}/附件/表.pdf`]: 'pdf',
  });
  const { warnings } = dataOf(await service.importObsidianVault({ folderPath: at(folder) }));
  const [inside, last = ''] =
    allNotes()
      .find(({ title }) => title === 'a')
      ?.content.split('\n') ?? [];
  // Dropping the stored names leaves the folder and extension to compare.
  expect(inside?.replace(/\/\w+\./g, '/.')).toBe(
    '![图](images/.png) ![](images/.png) [表.pdf](attachments/.pdf) [[b|乙]] ![图](images/.png)',
  );
  expect(last.match(/images\/\w+\.png/g)?.map((file) => read(`data/${file}`)) ?? []).toEqual(outside);
  expect(warnings).toHaveLength(1 - outside.length);
});

// Three notes carry the title 未命名 from a template, and a file of that name exists too, so the
// names of their files win. 甲/三月 is taken from the property, as its file's name is only a form of
// it that a file can have. A name of digits gives way to 卡片. 合同 replaces 终稿 only in a plain
// folder; in a vault the file's name stays.
it.each([
  ['a vault', 'vault/.obsidian/app.json', '终稿'],
  ['a folder', 'vault/app.json', '合同'],
])('keeps the names of notes whose template left another title in %s', async (_kind, settings, contract) => {
  const { service, notes, at, write, allNotes } = createTestTransfer(manager);
  const made = '---\ntitle: 未命名\n---\n';
  write({
    [settings]: '{}',
    'vault/林女士.md': made,
    'vault/陈先生.md': `${made}[[林女士]] [[甲-三月]]`,
    'vault/未命名.md': '',
    'vault/甲-三月.md': '---\ntitle: 甲/三月\n---\n',
    'vault/终稿.md': '---\ntitle: 合同\n---\n',
    'vault/日记.md': '',
    'vault/202403051230.md': '---\ntitle: 卡片\n---\n',
    'vault/202403051231.md': made,
    'vault/日记-20240305.md': '---\ntitle: 日记\n---\n',
  });
  await service.importObsidianVault({ folderPath: at('vault') });
  expect(
    allNotes()
      .map(({ title }) => title)
      .toSorted(),
  ).toEqual(
    [
      ...[contract, '未命名', '林女士', '甲/三月', '陈先生'],
      ...['日记', '日记-20240305', '卡片', '202403051231'],
    ].toSorted(),
  );
  await service.exportToObsidian({ exportPath: at('out') });
  const chen = allNotes().find(({ title }) => title === '陈先生');
  // The title that lost remains as a property in the text, and the link shows the file's name
  // while it leads to the title.
  expect(chen?.content).toBe('---\ntitle: 未命名\n---\n\n[[林女士]] [[甲/三月|甲-三月]]');

  const known = allNotes().map(({ title, content }) => ({ title, content }));
  // With the old notes gone, whatever is found below has to come from the files in `out`, and no
  // name is taken beforehand. The two files added there share a title that neither is called by,
  // as if they had been renamed in the vault.
  await notes.batchPermanentDeleteNotes(allNotes().map(({ id }) => id));
  const renamed = ['新名', '旧名-2025'];
  for (const name of renamed) write({ [`out/${name}.md`]: '---\ntitle: 旧名\ntype: markdown\n---\n' });
  await service.importObsidianVault({ folderPath: at('out') });
  const back = allNotes().map(({ title, content }) => ({ title, content }));
  expect(back).toEqual(expect.arrayContaining(known));
  expect(back.map(({ title }) => title)).toEqual(expect.arrayContaining(renamed));
});

// The note lies in 笔记. A bare name in a wiki link means the file at the top, one in a Markdown
// link the file beside the note. Upper and lower case don't matter, and the end of a path is
// enough: 合同/1.png finds files/合同/1.png. But a path whose folder is missing finds nothing,
// although other files are called 1.png.
it.each([
  ['![[1.png]]', 'top'],
  ['![](1.png)', 'beside'],
  ['![[./1.png]]', 'beside'],
  ['![[files/1.png]] ![](files/1.png)', 'files'],
  ['![[Files/合同/1.PNG]] ![](files/合同/1.png) ![](/files/合同/1.png)', 'deep'],
  ['![[合同/1.png]]', 'deep'],
  ['![[2.png]]', 'elsewhere'],
  ['![[gone/1.png]] ![](gone/1.png) ![](../gone/1.png) ![](/gone/1.png)', ''],
  ['[[1.pdf]] ![[1.pdf]]', 'top'],
  ['[a](1.pdf)', 'beside'],
  ['[[files/合同/1.pdf]] [a](</files/合同/1.pdf>)', 'deep'],
  ['[[attachments/1.pdf]]', 'attachments'],
  ['![[gone/1.pdf]]', ''],
])('takes for %j the file that the vault shows', async (content, expected) => {
  const { service, at, read, write, allNotes } = createTestTransfer(manager);
  for (const type of ['png', 'pdf']) {
    write({
      [`vault/1.${type}`]: 'top',
      [`vault/笔记/1.${type}`]: 'beside',
      [`vault/files/1.${type}`]: 'files',
      [`vault/attachments/1.${type}`]: 'attachments',
      [`vault/笔记/attachments/1.${type}`]: 'nested',
      [`vault/files/合同/1.${type}`]: 'deep',
      [`vault/乙/2.${type}`]: 'elsewhere',
    });
  }
  write({ 'vault/笔记/a.md': content });
  await service.importObsidianVault({ folderPath: at('vault') });
  const text = allNotes()[0]?.content ?? '';
  // A long name marks a stored file; a path left as written, such as attachments/1.pdf, doesn't
  // match.
  const stored = text.match(/(?:images|attachments)\/\w{30,}\.\w+/g) ?? [];
  // No target here holds a blank, so splitting at blanks counts the links. Each of them must have
  // been stored, and the next check wants the same file behind all of them.
  expect(stored).toHaveLength(expected ? content.split(' ').length : 0);
  expect([...new Set(stored.map((file) => read(`data/${file}`)))]).toEqual(expected ? [expected] : []);
});

it('finds notes and pictures whose names a Mac has taken apart', async () => {
  const { service, at, write, allNotes } = createTestTransfer(manager);
  // In this form "é" is two characters, a letter and its accent, while the links in the note have
  // it as one. Comparing the names as they are would find nothing.
  const apart = (name: string) => `vault/${name}`.normalize('NFD');
  write({
    'vault/a.md': '[[プロジェクト]] ![[Café.png]] ![](Café.png)',
    [apart('プロジェクト.md')]: '',
    [apart('é/Café.png')]: 'menu',
    [apart('é/b.md')]: '',
  });
  const { warnings } = dataOf(await service.importObsidianVault({ folderPath: at('vault') }));
  expect(warnings).toEqual([]);
  const notes = new Map(allNotes().map(({ title, ...note }) => [title, note]));
  expect(notes.get('a')?.content).toMatch(
    /^\[\[プロジェクト]] !\[Café]\(images\/\w+\.png\) !\[]\(images\/\w+\.png\)$/,
  );
  expect(notes.has('プロジェクト')).toBe(true);
  expect(notes.get('b')?.category).toBe('é');
});

it('brings the covers that properties name, there and back', async () => {
  const { service, at, read, write, allNotes } = createTestTransfer(manager);
  const others = 'image: https://a.example/b.png\nbanner: gone.png';
  write({
    'vault/书/a.md': `---\ncover: "附件/书封.png"\n${others}\n---\n\n正文`,
    'vault/附件/书封.png': 'cover',
  });
  const { warnings } = dataOf(await service.importObsidianVault({ folderPath: at('vault') }));
  expect(warnings).toEqual([]);
  const [, cover = ''] = /^---\ncover: "(images\/\w+\.png)"\n/.exec(allNotes()[0]?.content ?? '') ?? [];
  expect(read(`data/${cover}`)).toBe('cover');

  await service.exportToObsidian({ exportPath: at('out') });
  const [, copy = ''] = /\ncover: "(.+)"\n/.exec(read('out/书/a.md')) ?? [];
  expect(read(`out/${copy}`)).toBe('cover');
  await service.importObsidianVault({ folderPath: at('out') });
  // The address on the web and the missing banner stay as they were, and neither gave a warning.
  // The second note is the one that came back from the export; the first is still there.
  const pattern = new RegExp(`^---\\ncover: "images/\\w+\\.png"\\n${others}\\n---\\n\\n正文$`);
  expect(allNotes()[1]?.content).toMatch(pattern);
});

// Title, tags and times move into fields of the note, and properties without a value are dropped,
// so the first block vanishes altogether. What the note can't take over stays in the text: a
// `created` that is no date, or a category other than the folder 书.
it.each([
  ['title: a\ntags:\n  - x\ndate: 2024-03-05\naliases: []\nstatus:', ''],
  ['title: a\nauthor: 张三\ncast:\n  - b\n  - c', 'author: 张三\ncast:\n  - b\n  - c'],
  ['created: 春天\ntype: book\ncategory: 小说', 'created: 春天\ntype: book\ncategory: 小说'],
])('keeps what %j says beyond title, tags and times', async (block, kept) => {
  const { service, at, write, allNotes } = createTestTransfer(manager);
  write({ 'vault/书/a.md': `---\n${block}\n---\n正文` });
  await service.importObsidianVault({ folderPath: at('vault') });
  expect(allNotes()).toMatchObject([{ content: kept ? `---\n${kept}\n---\n\n正文` : '正文' }]);
});

it('looks for pictures in the folder "images" too, and lets be what the program has stored itself', async () => {
  const { service, at, read, write, allNotes } = createTestTransfer(manager);
  write({
    'vault/a.md':
      '![one](images/one.png) ![[one.png\\|100]] ![own](images/own.png) ![gone](images/gone.png) <img title="老家" src="one.png">',
    'vault/images/one.png': 'one',
    'data/images/own.png': 'own',
  });
  const { warnings } = dataOf(await service.importObsidianVault({ folderPath: at('vault') }));
  // The digit in the pattern tells a stored name from the original `images/one.png`, which would
  // otherwise pass as well.
  const [, one = ''] = /^!\[one]\((images\/\d\w+\.png)\)/.exec(allNotes()[0]?.content ?? '') ?? [];
  expect(read(`data/${one}`)).toBe('one');
  expect(allNotes()).toMatchObject([
    {
      content: `![one](${one}) ![one](${one}) ![own](images/own.png) ![gone](images/gone.png) ![](${one} "老家")`,
    },
  ]);
  expect(warnings).toMatchObject([{ context: 'images/gone.png' }]);
});

// Two links with different case and encoding mean one file, so one copy is stored and both lead to
// it. Only `a.md` may become a note: the other three lie in a hidden folder, in a folder of
// packages and behind a link.
it('stores each picture once, wherever it lies, and leaves hidden folders, packages and links alone', async () => {
  const { service, at, read, write, allNotes } = createTestTransfer(manager);
  write({
    'vault/Work/deep/a.md':
      '![[p $&.png|300]]\n\n![x](p%20$&.png "全家福 (1)") ![[gone.png]] ![w](https://a.example/w.png)',
    'vault/elsewhere/P $&.png': 'picture',
    'vault/.trash/b.md': '',
    'vault/node_modules/c.md': '',
    'outside/d.md': '',
  });
  symlinkSync(at('outside'), at('vault/link'));
  const result = dataOf(await service.importObsidianVault({ folderPath: at('vault') }));
  const stored = readdirSync(at('data/images')).filter((name) => name.endsWith('.png'));
  expect(stored.map((name) => read(`data/images/${name}`))).toEqual(['picture']);
  // `stored` is an array with one name, which a template writes as that name alone.
  expect(allNotes()).toMatchObject([
    {
      category: 'Work',
      content: `![p $&](images/${stored})\n\n![x](images/${stored} "全家福 (1)") ![[gone.png]] ![w](https://a.example/w.png)`,
    },
  ]);
  expect(result.warnings).toMatchObject([{ context: 'gone.png', message: '找不到图片（a.md）' }]);
});

it('reads a note of thousands of # and blanks within a moment', async () => {
  const { service, at, write, allNotes } = createTestTransfer(manager);
  // A pattern that tries long runs again from each position needs time that grows with the square
  // of their length, here 200,000. No limit is set in the test, so it is the runner's own that
  // would be exceeded.
  const text = `---\nauthor: ${' '.repeat(200_000)}a\n---\n\n[[a.b${'#'.repeat(200_000)}.]]`;
  write({ 'vault/a.md': text });
  await service.importObsidianVault({ folderPath: at('vault') });
  // Comparing first keeps a failure from printing both long texts.
  expect(allNotes()[0]?.content === text).toBe(true);
});

it('stores the pictures whose data stands in a text', async () => {
  const { service, at, write, allNotes } = createTestTransfer(manager);
  const data = 'data:image/png;base64,AAAA';
  write({ 'vault/a.md': `![a](${data}) ![b][1] \`![c](${data})\`\n\n[1]: <${data}> "图一"\n` });
  await service.importObsidianVault({ folderPath: at('vault') });
  const stored = String.raw`images/\w+\.png`;
  // The picture given by reference moves into the text with its title, and its definition
  // disappears. The same data inside code stays.
  expect(allNotes()[0]?.content).toMatch(
    new RegExp(String.raw`^!\[a]\(${stored}\) !\[b]\(${stored} "图一"\) \`!\[c]\(${data}\)\`\s*$`),
  );
});

it('brings along recordings and documents, and names what it leaves out', async () => {
  const { service, settings, at, read, write, allNotes } = createTestTransfer(manager);
  // With this limit the film of 1,100,000 bytes is too large by a little: 1 MB is 1,048,576 bytes,
  // so its warning rounds the size to 1.0 MB.
  settings.set('attachmentMaxSizeMB', 1, 'number');
  write({
    'vault/a.md':
      '![[录音.m4a]] ![[files/报告.pdf#page=2|报告]] [合同](files/合%20同.docx "签字版") `![[录音.m4a]]` ![[gone.pdf]] ' +
      '![[film.mp4]] [x](../key.pdf) [site](a.example) [[v1.2 final]]',
    'vault/deep/录音.m4a': 'sound',
    'vault/files/报告.pdf': 'pdf',
    'vault/files/合 同.docx': 'docx',
    'vault/film.mp4': 'x'.repeat(1_100_000),
    'vault/unused.zip': '',
    'vault/packed.md': 'PK\x03\x04\0',
    'key.pdf': 'secret',
  });
  const { warnings, errors } = dataOf(await service.importObsidianVault({ folderPath: at('vault') }));
  const content = allNotes()[0]?.content ?? '';
  const stored = [...content.matchAll(/attachments\/\w+\.\w+/g)].map(([file]) => file);
  expect(stored.map((file) => read(`data/${file}`))).toEqual(['sound', 'pdf', 'docx']);
  expect(content.replace(/attachments\/\w+/g, '')).toBe(
    '![录音.m4a](.m4a) ![报告](.pdf) [合同](.docx "签字版") `![[录音.m4a]]` ![[gone.pdf]] ' +
      '![[film.mp4]] [x](../key.pdf) [site](a.example) [[v1.2 final]]',
  );
  // The list is complete: a path out of the vault, a web address and a name with a dot in it, such
  // as "v1.2 final", are left as they are without a warning.
  expect(warnings.map(({ context, message }) => `${context}：${message}`)).toEqual([
    'gone.pdf：找不到附件（a.md）',
    'film.mp4：附件未导入：文件大小 1.0 MB 超过限制 1 MB',
    '1 个文件未导入，没有笔记用到：unused.zip',
  ]);
  expect(errors).toMatchObject([{ context: at('vault/packed.md'), message: '这不是文本文件' }]);
});

it('stores no picture through a link that leads out of the vault or to another kind of file', async () => {
  const { service, at, read, write } = createTestTransfer(manager);
  write({
    'vault/a.md': `![[key.png]] ![](../vault/key.png) ![](${at('vault/key.png')}) ![[photo.png]] ![](album/a.png) <img src="same.png" width="90">`,
    'vault/secret.key': 'key',
    'vault/deep/one.png': 'one',
    'photos/a.png': 'photo',
  });
  symlinkSync(at('vault/secret.key'), at('vault/key.png'));
  symlinkSync(at('photos/a.png'), at('vault/photo.png'));
  symlinkSync(at('photos'), at('vault/album'));
  symlinkSync(at('vault/deep/one.png'), at('vault/same.png'));
  const { warnings } = dataOf(await service.importObsidianVault({ folderPath: at('vault') }));
  const stored = readdirSync(at('data/images')).filter((name) => name.endsWith('.png'));
  expect(stored.map((name) => read(`data/images/${name}`))).toEqual(['one']);
  // The order shows that wiki embeds are handled before Markdown pictures: first key.png and
  // photo.png, then the two other ways to key.png and the picture in the album. `same.png` is a
  // link too, but leads to a picture inside the vault and is stored without complaint.
  expect(warnings.slice(0, -1).map(({ message }) => message.split('（')[0])).toEqual([
    ...['链接指向的不是图片', '链接指向 Vault 之外的文件，未导入'],
    ...['链接指向的不是图片', '链接指向的不是图片', '链接指向 Vault 之外的文件，未导入'],
  ]);
});

it('brings the others when one note is refused, in their order, and counts the tags once', async () => {
  const { service, notes, at, write, allNotes } = createTestTransfer(manager);
  const db = manager.getDatabase();
  db.exec(
    `CREATE TRIGGER refuse BEFORE INSERT ON notes WHEN new.title = '070' BEGIN SELECT RAISE(ABORT, 'no'); END`,
  );
  // The spy sits on the prototype, so it hears calls on any `TagDAO`, and it still lets the real
  // method run, which the count of 119 below needs.
  const count = vi.spyOn(TagDAO.prototype, 'recalculateTagUsage');
  const names = Array.from({ length: 120 }, (_, number) => String(number).padStart(3, '0'));
  write(Object.fromEntries(names.map((name) => [`vault/${name}.md`, '#tag'])));
  const created: string[] = [];
  notes.on('note-created', ({ title }) => created.push(title));

  const { results, errors } = dataOf(await service.importObsidianVault({ folderPath: at('vault') }));
  const files = results.map(({ filePath }) => path.parse(filePath).name);
  expect(files.toSorted()).toEqual(names);
  const others = files.filter((name) => name !== '070');
  // Events and rows follow the order of the results, with only the refused note left out.
  expect([created, allNotes().map(({ title }) => title)]).toEqual([others, others]);
  expect(results.filter(({ success }) => !success)).toMatchObject([
    { filePath: at('vault/070.md'), error: 'no' },
  ]);
  expect(errors).toHaveLength(1);
  expect(db.prepare(`SELECT count(*) FROM changes WHERE operation = 'create'`).pluck().get()).toBe(119);
  expect(new TagDAO(manager).findAll()).toMatchObject([{ name: 'tag', usage_count: 119 }]);
  expect(count).toHaveBeenCalledOnce();
});

it('lets a second run wait for the first, and tells of each once', async () => {
  const { service, at, write } = createTestTransfer(manager);
  write({ 'vault/a.md': 'a', 'vault/b.md': 'b' });
  const heard: unknown[] = [];
  service.on('obsidian-import-file-processing', ({ current }) => heard.push(current));
  service.on('obsidian-import-completed', ({ successCount }) => heard.push(`${successCount} done`));
  service.on('obsidian-import-error', () => heard.push('failed'));
  await Promise.all(
    ['vault', 'gone', 'vault'].map((name) => service.importObsidianVault({ folderPath: at(name) })),
  );
  // The counts start anew with each run, and the missing folder in the middle neither stops the
  // third run nor mixes its events with the others. A listener left over from an earlier run would
  // make numbers appear twice.
  expect(heard).toEqual([1, 2, '2 done', 'failed', 1, 2, '2 done']);
});

it('goes on after a file that fails or is skipped, also when nobody listens', async () => {
  const { notes, at, write } = createTestTransfer(manager);
  write({ 'in/a.txt': 'bad', 'in/b.txt': '', 'in/c.txt': 'good' });
  const importer = new BaseImporter(notes);
  // Replacing the method on this one importer stands in for a subclass. The three texts take the
  // three ways through `importEach`: an error that is caught, nothing, which skips the file, and a
  // note. No listener is attached, so reporting the bad file must not depend on one.
  importer.parseFile = async (content) => {
    if (content === 'bad') throw new Error('unreadable');
    return content ? { content } : undefined;
  };
  expect(dataOf(await importer.importFolder(at('in')))).toMatchObject({
    successCount: 1,
    errorCount: 1,
    skippedCount: 1,
  });
});
