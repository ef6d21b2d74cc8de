/*
 * Exports notes from a test database into a folder as a vault, and in many cases imports that
 * folder again. The written files are compared letter by letter, and the notes that come back are
 * compared with those that went out. Since an import adds copies beside the originals, tests
 * either expect each note twice or delete the originals in between. Times in the files are local
 * ones, so the time zone is fixed for the whole run.
 */
import { readdirSync, readFileSync, symlinkSync } from 'node:fs';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { tableBlockMarkdown } from '../../../../common/markdown/tableBlocks';
import { useTestDatabase } from '../../../dao/testDatabase';
import { createTestTransfer, dataOf } from '../testTransfer';

const manager = useTestDatabase();
// Stored times are in UTC and the front matter has local ones. With this zone 02:30 becomes 10:30
// on every machine.
beforeAll(() => void vi.stubEnv('TZ', 'Asia/Shanghai'));
afterAll(() => void vi.unstubAllEnvs());

it('writes front matter and links, and leaves code as it is', async () => {
  const { service, notes, at, read } = createTestTransfer(manager);
  // The links show what is turned into a wiki link and what is not. `A/z%20z.md#s` is decoded,
  // loses its ending and keeps its heading; targets with a scheme, a bare `#` target and code stay
  // as they are. In the table row the bar inside the link must be escaped, or it would end the
  // cell.
  await notes.createNote({
    title: 'a/b: "c"',
    content:
      '[x](x) [y](A/z%20z.md#s) [c](x(1).md) [w](https://a.example) [v](zotero://a/b) [o](onenote:#S&page-id={1}) [b](#c-d) `a[i](x)`\n| [t](u) |',
    tags: ['p', 'q'],
    category: 'Work',
    created_at: '2024-03-10T02:30:00Z',
    meta: { source: 'clip', more: { deep: [1] } },
  });
  await service.exportToObsidian({ exportPath: at('out') });
  // Slash, colon and quotes in the title each become a hyphen in the file name, and the true title
  // is kept in the front matter. Of `meta`, `more` is expected in the file but `source` is not.
  expect(read('out/Work/a-b- -c-.md')).toBe(
    '---\ntitle: "a/b: \\"c\\""\ncreated: "2024-03-10T10:30:00"\nupdated: "2024-03-10T10:30:00"\ntags:\n  - p\n  - q\n' +
      'category: Work\ntype: markdown\nmore:\n  deep: [1]\n---\n\n[[x]] [[A/z z#s|y]] [[x(1)|c]] [w](https://a.example) [v](zotero://a/b) [o](onenote:#S&page-id={1}) [b](#c-d) `a[i](x)`\n| [[u\\|t]] |',
  );
});

it('leads links to the files of their notes, in a vault and back', async () => {
  const { service, notes, at, read, allNotes } = createTestTransfer(manager);
  const content =
    '[[3/5 周会]] [[3/5 周会#议程|那次]] [[C# [重要]]] [[会议]] [[计划]] [[没有]]\n\n| a |\n| --- |\n| [[3/5 周会]] |';
  await notes.createNote({ title: '目录', content });
  // Two notes share the title `会议` but have different categories, so a bare name could not say
  // which is meant.
  const others = ['3/5 周会', 'C# [重要]', '会议', '会议', '计划'];
  for (const [index, title] of others.entries()) {
    await notes.createNote({ title, category: `组${index}`, created_at: `202${index}-01-01` });
  }
  await service.exportToObsidian({ exportPath: at('out'), config: { useFrontMatter: true } });
  // A link gets the file name, with the title as its label where the two differ. `计划` needs no
  // label, `没有` has no note and stays, and `会议` gets a folder and leads to the later of the two
  // notes, in `组3`.
  expect(read('out/目录.md').split('---\n\n')[1]).toBe(
    '[[3-5 周会|3/5 周会]] [[3-5 周会#议程|那次]] [[C- -重要-|C# [重要]]] [[组3/会议|会议]] [[计划]] [[没有]]\n\n' +
      '| a |\n| --- |\n| [[3-5 周会\\|3/5 周会]] |',
  );
  await service.importObsidianVault({ folderPath: at('out') });
  // The original and the copy must have the same content, so the import has to turn file names
  // back into titles.
  expect(allNotes().filter(({ title }) => title === '目录')).toMatchObject([{ content }, { content }]);
});

it('writes a table with merged cells so that other programs show it', async () => {
  const { service, notes, at, read } = createTestTransfer(manager);
  const table = tableBlockMarkdown([[{ text: '费用 <元>', colspan: 2 }], [{ text: '1' }, { text: '2' }]]);
  // The same table stands once in the text and once in a fence. Only the first may become HTML, as
  // the second is code.
  await notes.createNote({ title: '账', content: `前\n\n${table}\n后\n\n\`\`\`\n${table}\n\`\`\`` });
  await service.exportToObsidian({ exportPath: at('out') });
  const [, text = ''] = read('out/账.md').split('---\n\n');
  expect(text).toMatch(/^前\n\n<table>.*colspan="2" rowspan="1">费用 &lt;元&gt;<.*<\/table>\n\n后\n/);
  expect(text.endsWith(`\`\`\`\n${table}\n\`\`\``)).toBe(true);
});

it('leads the links of a table with merged cells to files, too', async () => {
  const { service, notes, at, read } = createTestTransfer(manager);
  const { sync_id } = dataOf(await notes.createNote({ title: '会议', content: '' }));
  // `runs` splits the text of a cell into pieces with their own looks and links. The link names
  // the note by its `sync_id`, which means nothing outside the program, so it must become a link
  // to the file.
  const runs = [{ text: '见 ' }, { text: '它', tags: '<strong>', link: `[它](<app://note/${sync_id}>)` }];
  const rows = [[{ text: '见 它', colspan: 2, runs }], [{ text: '1*2\n3|4*5' }, { text: '[[会议]]' }]];
  await notes.createNote({ title: '账', content: tableBlockMarkdown(rows) });
  await service.exportToObsidian({ exportPath: at('out') });
  // A table with links to notes is expected as a Markdown table, not as HTML. The merged cell is
  // followed by an empty one to keep two columns, the line break becomes `<br>`, and stars and
  // bars are escaped.
  expect(read('out/账.md').split('---\n\n')[1]).toBe(
    '| 见 <strong>[[会议\\|它]]</strong> |  |\n| --- | --- |\n| 1\\*2<br>3\\|4\\*5 | [[会议]] |',
  );
});

it('writes the looks that only a note has so that other programs show them', async () => {
  const { service, notes, at, read } = createTestTransfer(manager);
  // Pairs of `++` stand beside signs that only look like them: those of `C++`, in code, in a
  // formula and in a fence. One pair opens and closes on different lines of a quotation, and one
  // cell has an escaped bar inside its pair.
  const content =
    '用C++写，比++2*3++快 @red{急} =={#ff0}黄== `++a++` $x++y++z$\n\n> ++一\n> 二++\n\n| C++写 | ++a\\|b++ |\n| --- | --- |\n\n```\n++a++\n```';
  await notes.createNote({ title: '样子', content });
  await service.exportToObsidian({ exportPath: at('out') });
  expect(read('out/样子.md').split('---\n\n')[1]).toBe(
    '用C++写，比<u>2\\*3</u>快 <span style="color:#ef4444">急</span> <mark data-color="#ff0" style="background-color:#ff0">黄</mark>' +
      ' `++a++` $x++y++z$\n\n> <u>一\n> 二</u>\n\n| C++写 | <u>a\\|b</u> |\n| --- | --- |\n\n```\n++a++\n```',
  );
});

// Taking a wrong pair here would swallow signs that carry meaning, such as a blood group of
// findings or a rating. The file must hold each text unchanged.
it.each([
  '优点++，缺点--，效率++',
  'HER2（++），ER（+++），PR（++）',
  '白细胞+++ 红细胞++',
  '评级从AA++降到A++',
  '++见 [[甲]]++',
  '@article{knuth84, title={TeX}}',
])('takes the signs of %s for words rather than lose them', async (content) => {
  const { service, notes, at, read } = createTestTransfer(manager);
  await notes.createNote({ title: '样子', content });
  await service.exportToObsidian({ exportPath: at('out') });
  expect(read('out/样子.md').split('---\n\n')[1]).toBe(content);
});

it('writes one block for a note with properties of its own, and takes it back as it was', async () => {
  const { service, notes, at, read, write, allNotes } = createTestTransfer(manager);
  // The content begins with properties that the user wrote. The exporter adds its own, and a
  // second block after the first would be read as text by other programs.
  const note = {
    title: '三体',
    tags: '书',
    category: '读/书',
    content: '---\nauthor: 刘慈欣\nrating: 5\n---\n\n正文',
  };
  await notes.createNote({ ...note, created_at: '2024-03-05T10:20:30Z' });
  await service.exportToObsidian({ exportPath: at('out') });
  // The lookahead allows no line that begins with `---` before the properties of the note, so two
  // blocks in a row would not match.
  expect(read('out/读-书/三体.md')).toMatch(
    /^---\n(?:(?!---).*\n)+type: markdown\nauthor: 刘慈欣\nrating: 5\n---\n\n正文$/,
  );
  // This file has a time with a space and no time of change. It is expected back as 10:20:30, thus
  // read as UTC; a local reading would give 02:20:30. The exporter writes its own local times with
  // a `T`.
  write({ 'out/former.md': '---\ncreated: "2024-03-05 10:20:30"\ntype: markdown\n---\n' });
  await service.importObsidianVault({ folderPath: at('out') });
  const times = { created_at: '2024-03-05 10:20:30', updated_at: '2024-03-05 10:20:30' };
  const isFormer = ({ title }: { title: string }) => title === 'former';
  // The category comes back as `读/书` although its folder is called `读-书`, so the folder name alone
  // is not enough to restore it.
  expect(allNotes().filter((found) => !isFormer(found))).toMatchObject(Array(2).fill({ ...note, ...times }));
  expect(allNotes().find(isFormer)).toMatchObject({ created_at: times.created_at });
});

it('lets the properties of a note be what its user wrote, twice round', async () => {
  const { service, notes, at, read, allNotes } = createTestTransfer(manager);
  // Three of these keys are ones that the exporter writes too, and the values of the user must
  // win. `updated` is empty, so there the value of the exporter takes its place.
  const content = '---\ntype: book\ncategory: 小说\ncreated: 2024年3月5日\nupdated:\n---\n\n正文';
  const note = { title: '三体: 黑暗/森林', category: '读书', content };
  await notes.createNote({ ...note, created_at: '2021-05-05T00:00:00Z' });
  // The second round exports what the first one brought back, which shows that nothing is added or
  // lost with each pass.
  for (const folder of ['one', 'two']) {
    await service.exportToObsidian({ exportPath: at(folder) });
    expect(read(`${folder}/读书/三体- 黑暗-森林.md`)).toBe(
      '---\ntitle: "三体: 黑暗/森林"\nupdated: "2021-05-05T08:00:00"\n' +
        'type: book\ncategory: 小说\ncreated: 2024年3月5日\n---\n\n正文',
    );
    // The originals go first, so the next export sees only the copy and needs no number in the
    // file name.
    await notes.batchPermanentDeleteNotes(allNotes().map(({ id }) => id));
    await service.importObsidianVault({ folderPath: at(folder) });
    // The empty `updated` line is the one thing that does not return. The time of creation is
    // expected to equal the `updated` of the file, 08:00 in Shanghai, since `created` holds the
    // words of the user.
    const back = { ...note, content: content.replace('updated:\n', ''), created_at: '2021-05-05 00:00:00' };
    expect(allNotes()).toMatchObject([back]);
  }
});

it('writes notes whose titles differ in their case only into files that any disk keeps apart', async () => {
  const { service, notes, at } = createTestTransfer(manager);
  // The last two titles look alike but are made of different characters: one composed letter, and
  // a letter followed by a combining accent.
  for (const title of ['lease', 'Lease', 'é', 'é'.normalize('NFD')]) await notes.createNote({ title });
  await service.exportToObsidian({ exportPath: at('out') });
  // Names are compared as a disk would that ignores case and the form of accents. There `Lease.md`
  // would replace `lease.md`, so the second of each pair needs a number.
  const names = readdirSync(at('out')).map((name) => name.toLowerCase().normalize('NFC'));
  expect(names.sort()).toEqual(['.obsidian', 'attachments', 'lease-1.md', 'lease.md', 'é-1.md', 'é.md']);
});

it.each([true, false])('names attached files as their notes do (wiki links: %s)', async (useWikiLinks) => {
  const { service, notes, at, read, write, allNotes } = createTestTransfer(manager);
  // The stored names say nothing to a reader, so attachments are named after their labels in the
  // vault, while the picture keeps its own name.
  write({
    'data/images/p.png': 'picture',
    'data/attachments/1f.pdf': 'one',
    'data/attachments/2f.pdf': 'two',
    'data/attachments/3f.pdf': 'three',
  });
  // The second and third label are equal but lead to different files, so one file must become
  // `原文-1.pdf`. The fourth has `#` and `%`, which mean something in a link and become hyphens in
  // the name.
  const labels = [
    '![第一页](images/p.png)',
    '[原文.pdf](attachments/1f.pdf)',
    '![原文.pdf](attachments/2f.pdf)',
    '[1)合同#2%20](attachments/3f.pdf)',
    '![\\[图1\\] 流程](images/p.png)',
  ];
  // The first file is linked twice, the second time from a table. It must be copied once only, as
  // the list of four files below shows.
  const content = `${labels.join(' ')}\n\n| [原文.pdf](attachments/1f.pdf) |`;
  await notes.createNote({ title: '原文.pdf', category: '翻译', content });
  await service.exportToObsidian({ exportPath: at('out'), config: { useWikiLinks } });
  expect(readdirSync(at('out/attachments')).toSorted()).toEqual(
    ['p.png', '原文.pdf', '原文-1.pdf', '1)合同-2-20.pdf'].toSorted(),
  );
  // The note lies in the folder of its category, so Markdown links have to go up one level first,
  // while wiki links name the file from the root of the vault or by its name alone.
  expect(read('out/翻译/原文.pdf.md')).toContain(
    useWikiLinks
      ? '![[p.png|第一页]] [[attachments/原文.pdf|原文.pdf]] ![[attachments/原文-1.pdf|原文.pdf]] [['
      : '![第一页](../attachments/p.png) [原文.pdf](../attachments/原文.pdf) ![原文.pdf](../attachments/原文-1.pdf) [',
  );
  // A label with brackets stays a Markdown link in both forms.
  expect(read('out/翻译/原文.pdf.md')).toContain(' ![\\[图1\\] 流程](../attachments/p.png)');
  await service.importObsidianVault({ folderPath: at('out') });
  const back = allNotes().at(-1)?.content ?? '';
  // The import gives new names to the files, so names are cut from both sides and only folder,
  // ending and label are compared.
  expect(back.replace(/\/\w+\./g, '/.')).toBe(content.replace(/\/\w+\./g, '/.'));
  const files = back.match(/(?:images|attachments)\/\w+\.\w+/g) ?? [];
  // The names are new, so the contents prove that each link still leads to its own file, in the
  // order of the links.
  expect(files.map((file) => read(`data/${file}`))).toEqual([
    'picture',
    'one',
    'two',
    'three',
    'picture',
    'one',
  ]);
});

it('takes a note full of links that are never closed out and in again', async () => {
  const { service, notes, at } = createTestTransfer(manager);
  // Each part opens the same link 50,000 times and never closes it. A reader that searches to the
  // end of the text from every opening would need time that grows with the square of the length,
  // and the test would not finish in time.
  const content = ['![](', '![](<', '[a]('].map((unclosed) => unclosed.repeat(50_000)).join('\n\n');
  await notes.createNote({ title: 'a', content });
  await service.exportToObsidian({ exportPath: at('out') });
  const { results } = dataOf(await service.importObsidianVault({ folderPath: at('out') }));
  expect(results).toMatchObject([{ data: { content } }]);
});

it('never writes over a file, and stays inside its folder', async () => {
  const { service, notes, at, read, write } = createTestTransfer(manager);
  write({
    'out/a.md': 'mine',
    'out/attachments/p.png': 'other',
    'out/.obsidian/x': '',
    'data/images/p.png': 'picture',
  });
  // The category `..` must not lead out of the folder; both notes are expected at its root, beside
  // the file that is already there.
  for (const category of ['..', 'default'])
    await notes.createNote({ title: 'a', content: '![](images/p.png)', category });
  // The folder for attachments points upwards as well, and the default name `attachments` is
  // expected in its place.
  const options = { exportPath: at('out'), config: { useFrontMatter: false, attachmentFolder: '..' } };
  await service.exportToObsidian(options);
  await service.exportToObsidian(options);
  // On Windows the names come with backslashes, so they are brought to one form before the
  // comparison.
  const names = readdirSync(at('out'), { recursive: true }).map((name) => String(name).replaceAll('\\', '/'));
  // Two runs with two notes each give `a-1` to `a-4` beside the file of the user. The picture is
  // there as `p-1.png` only, so the second run must find the copy of the first and not add
  // another.
  expect(names.sort()).toEqual([
    '.obsidian',
    '.obsidian/x',
    'a-1.md',
    'a-2.md',
    'a-3.md',
    'a-4.md',
    'a.md',
    'attachments',
    'attachments/p-1.png',
    'attachments/p.png',
  ]);
  expect(['a.md', 'attachments/p.png', 'a-4.md'].map((name) => read(`out/${name}`))).toEqual([
    'mine',
    'other',
    '![[p-1.png]]',
  ]);
});

it('carries only stored files and pictures into a vault', async () => {
  const { service, notes, at, write } = createTestTransfer(manager);
  write({ 'data/secret.key': 'key', 'data/attachments/a b.pdf': 'pdf', 'photo.png': 'photo' });
  // The name looks like a stored picture, but the link leads to a file outside the folders for
  // pictures and attachments.
  symlinkSync(at('data/secret.key'), at('data/images/link.png'));
  // These reach for a file by its bare name, upwards, with encoded dots, by its full path, through
  // the link, and by a path with two slashes in front. Each must be left out and give one warning.
  const refused = [
    'secret.key',
    '../secret.key',
    'images/%2E%2E/secret.key',
    at('data/secret.key'),
    'link.png',
    `/${at('photo.png')}`,
  ];
  // The last two may be carried over: a stored attachment with an encoded space, and a picture
  // that the note names by its full path.
  const targets = [...refused, 'app://attachments/a%20b.pdf', at('photo.png')];
  await notes.createNote({ content: targets.map((target) => `![](${target})`).join('\n') });
  const { warnings } = dataOf(await service.exportToObsidian({ exportPath: at('out') }));
  expect(readdirSync(at('out/attachments'))).toEqual(['a b.pdf', 'photo.png']);
  expect(warnings).toHaveLength(refused.length);
});

// Without quotes YAML would read some of these as something else: `[` opens a list, `*` names an
// alias, `- ` begins an item and `: ` parts a key from its value. `a - b\c` has its signs in the
// middle, where they do no harm, and stays bare.
it.each([
  ['[草稿] 计划', '"[草稿] 计划"'],
  ['@张三 会议', '"@张三 会议"'],
  ['*星', '"*星"'],
  ['- a', '"- a"'],
  ['C:\\dir', '"C:\\\\dir"'],
  ['A: "B"', '"A: \\"B\\""'],
  ['a - b\\c', 'a - b\\c'],
  ['a\tb', '"a\\tb"'],
])('writes the title %j as %s, and takes it back', async (title, written) => {
  const { service, notes, at, allNotes } = createTestTransfer(manager);
  await notes.createNote({ title });
  const { results } = dataOf(await service.exportToObsidian({ exportPath: at('out') }));
  const [file] = results;
  // The first line of the file is the `---` of the front matter, so index 1 is the title.
  expect(file?.success && readFileSync(file.filePath, 'utf8').split('\n')[1]).toBe(`title: ${written}`);
  await service.importObsidianVault({ folderPath: at('out') });
  expect(allNotes()).toMatchObject([{ title }, { title }]);
});

it('cuts names that no disk could take, and keeps the whole title', async () => {
  const { service, notes, at, allNotes } = createTestTransfer(manager);
  // A sign of this kind takes three bytes in UTF-8, so 90 of them are 270, more than the 255 that
  // common file systems allow. The expected 66 are 198 bytes and leave room for a number and an
  // ending.
  const title = '长'.repeat(90);
  // The category has the same long name, because folders have to be cut as well as files.
  for (let count = 0; count < 2; count++) await notes.createNote({ title, category: title });
  expect(dataOf(await service.exportToObsidian({ exportPath: at('out') }))).toMatchObject({ errorCount: 0 });
  const name = '长'.repeat(66);
  expect(readdirSync(at(`out/${name}`)).sort()).toEqual([`${name}-1.md`, `${name}.md`]);
  await service.importObsidianVault({ folderPath: at('out') });
  // Two originals and two copies, all with the full title, which must therefore come from the
  // front matter.
  expect(allNotes().map((note) => note.title)).toEqual(Array(4).fill(title));
});

it.each([
  { title: '.NET', category: '.obsidian', tags: 'C#,a:b', content: 'x' },
  {
    title: '../../a',
    category: 'default',
    tags: '',
    content: '[0, 1)\n\n[a](b) [![c](https://a.example)](d)',
  },
])('gives back %j', async (note) => {
  const { service, notes, at, allNotes } = createTestTransfer(manager);
  await notes.createNote(note);
  await service.exportToObsidian({ exportPath: at('out') });
  // The category is expected back even with `createCategories` off. Turning wiki links into
  // Markdown links gives the second note its `[a](b)` again.
  await service.importObsidianVault({
    folderPath: at('out'),
    createCategories: false,
    config: { convertWikiLinks: true },
  });
  expect(allNotes()).toMatchObject([note, note]);
});

it('gives back notes without a title, and keeps the name that a file has from its user', async () => {
  const { service, notes, dialogs, at, write, allNotes } = createTestTransfer(manager);
  // The heading must not become the title when the note comes back: it had none, and an empty
  // title is what is expected.
  await notes.createNote({ content: '# 开头\n\n正文' });
  await notes.createNote({ content: '{"elements":[{"id":"e"}]}', note_type: 'whiteboard' });
  await service.exportToObsidian({ exportPath: at('out') });
  // This file has no front matter, so its own name is the only title it can get.
  write({ 'out/note-7.md': 'mine' });
  await service.importObsidianVault({ folderPath: at('out') });
  dialogs.openAnswers.push([at('out')]);
  // The same folder is now read as loose files. Each import gives three notes: the vault import
  // knows the whiteboard, while this one sees only the Markdown note beside it. Together that
  // makes three untitled Markdown notes, one whiteboard and `note-7` twice.
  await service.importFolder();
  const back = allNotes().slice(2);
  expect(back.map(({ title, note_type }) => `${title} ${note_type}`).sort()).toEqual([
    ' markdown',
    ' markdown',
    ' markdown',
    ' whiteboard',
    'note-7 markdown',
    'note-7 markdown',
  ]);
});

it('goes on after whiteboards that are empty or damaged', async () => {
  const { service, notes, at } = createTestTransfer(manager);
  for (const content of ['', '{', '{"elements":[{}]}'])
    await notes.createNote({ content, note_type: 'whiteboard' });
  // `errors` has two entries although `errorCount` is 1, because `addError` only records a problem
  // and counts nothing. One board is still written, so the others do not stop the run.
  expect(dataOf(await service.exportToObsidian({ exportPath: at('out') }))).toMatchObject({
    successCount: 1,
    skippedCount: 1,
    errorCount: 1,
    errors: [{ message: '无效的画布数据' }, { message: '无效的画布数据' }],
  });
});

it.each([true, false])(
  'gives a vault that comes back with titles, tags, pictures and links (wiki links: %s)',
  async (useWikiLinks) => {
    const { service, notes, at, read, write, allNotes } = createTestTransfer(manager);
    write({
      'data/images/p q.png': 'picture',
      'data/audio/r.webm': 'sound',
      'data/attachments/1f.pdf': 'pdf',
    });
    // The titles in these links contain what links themselves are made of: a colon, a slash,
    // brackets, a whole address and spaces round the bar. Links with `mailto:` or to a note that
    // does not exist must come back as they are.
    const links =
      '[[周报: 一]] [[目录/计划|it]] [[[草稿] @计划]] [[https://a.example 读后感 | 博客]] [[https://a.example/#b 读后感]] [Anna](mailto:a@b.example) [n](app://note/1) [f](attachments/f.pdf)';
    // The title of the picture has brackets and an escaped one inside, so a reader that stops at
    // the first `)` would cut it.
    const title = '"图 (1) [来源]\\(https://a.example)"';
    // The comment and the shell test look like a heading and a wiki link. As code they must give
    // neither a title nor a link.
    const code = '```sh\n# no title\n[[ -f x ]] && a[i](x)\n```';
    // The first note links to the third by its title, which has a slash, and to the second, which
    // has brackets and a sign that YAML reserves.
    const exported = [
      { title: '周报: 一', tags: '工作,plan/a,C#', category: '项目', content: `${code}\n\n${links}` },
      { title: '[草稿] @计划', tags: '', category: 'default', content: `![p](<images/p q.png> ${title})` },
      {
        title: '目录/计划',
        tags: '',
        category: 'default',
        content: '![录音](audio/r.webm) [报告.pdf](attachments/1f.pdf "终稿")',
      },
    ];
    for (const note of exported) await notes.createNote(note);

    await service.exportToObsidian({ exportPath: at('out'), config: { useWikiLinks } });
    // The recording is named after its label, as other attached files are.
    expect(read('out/attachments/录音.webm')).toBe('sound');
    // From here on a note that is found by its title can only be an imported one.
    await notes.batchPermanentDeleteNotes(allNotes().map(({ id }) => id));
    await service.importObsidianVault({ folderPath: at('out') });

    const [report, draft, plan] = exported.map(({ title }) =>
      allNotes().find((note) => note.title === title),
    );
    expect(report).toMatchObject({ ...exported[0] });
    expect(draft).toMatchObject({
      tags: '',
      content: expect.stringMatching(
        /^!\[p]\(images\/\d\w+\.png "图 \(1\) \[来源]\\\(https:\/\/a\.example\)"\)$/,
      ),
    });
    // The match has one element, so in the template it turns into the bare path.
    expect(read(`data/${draft?.content.match(/images\/\d\w+\.png/)}`)).toBe('picture');
    // The recording was stored under `audio/` and comes back under `attachments/`, with its label
    // and ending kept.
    expect(plan).toMatchObject({
      category: 'default',
      content: expect.stringMatching(
        /^!\[录音]\(attachments\/\w+\.webm\) \[报告\.pdf]\(attachments\/\w+\.pdf "终稿"\)$/,
      ),
    });
  },
);

it('writes a whiteboard as a drawing with its pictures, beside a note that leads there, and takes it back', async () => {
  const { service, notes, at, read, write, allNotes } = createTestTransfer(manager);
  write({ 'data/images/whiteboard/w.png': 'drawn' });
  // The board names its picture only by file name; the file itself lies in the folder for
  // whiteboards.
  const scene = { elements: [{ id: 'e' }], fileMap: { f: { fileName: 'w.png' } } };
  await notes.createNote({ title: '画布', note_type: 'whiteboard', content: JSON.stringify(scene) });
  await service.exportToObsidian({ exportPath: at('out') });
  expect(read('out/画布.md')).toContain('[[画布.excalidraw]]');
  // A drawing has to stand alone in the vault, so the bytes of the picture go into it as a data
  // URL.
  expect(JSON.parse(read('out/attachments/画布.excalidraw')).files.f.dataURL).toBe(
    `data:image/png;base64,${btoa('drawn')}`,
  );

  await service.importObsidianVault({ folderPath: at('out') });
  const back = allNotes().at(-1);
  expect(back).toMatchObject({ title: '画布', note_type: 'whiteboard' });
  const { elements, fileMap } = JSON.parse(back?.content ?? '');
  // The elements must return unchanged, while the picture may have a new name and is therefore
  // looked up through `fileMap`.
  expect(elements).toEqual(scene.elements);
  expect(read(`data/images/whiteboard/${fileMap.f.fileName}`)).toBe('drawn');
});

it.each(['wiki links', 'Markdown links', 'an older export', 'JSON'])(
  'leads notes to their whiteboards and cards to their notes when they come back (%s)',
  async (form) => {
    const { service, notes, at, read, write, allNotes } = createTestTransfer(manager);
    const makeNote = async (title: string, content: string, note_type?: 'whiteboard') =>
      dataOf(await notes.createNote({ title, content, note_type, category: '组' }));
    // The slash makes the file name differ from the title, and the length lets the label of the
    // card break in the middle of it.
    const title = '三月/四月的预算与采购安排';
    const meeting = await makeNote(title, '讨论');
    const reference = meeting.sync_id;
    const link = `app://note/${reference}`;
    // Imitates a label wrapped after 11 characters: the title is spread over two lines, so it does
    // not stand in the text of the card in one piece.
    const text = `${title.slice(0, 11)}\n${title.slice(11)}\n\n讨论`;
    // The card names its note twice, in `link` and in `customData`, and both have to be led to the
    // new note. The last element points to a note that does not exist and must not change.
    const elements = [
      { id: 'card', type: 'rectangle', link, customData: { kind: 'note-reference', reference } },
      { id: 'label', type: 'text', containerId: 'card', text, originalText: text },
      { id: 'other', type: 'ellipse', link: 'app://note/gone' },
    ];
    const board = await makeNote('图', JSON.stringify({ elements }), 'whiteboard');
    // The link to a whiteboard stands in a paragraph of its own, which is what becomes an embedded
    // `![[图]]` in the vault.
    const shown = `前\n\n[关联画布](app://whiteboard/${board.sync_id})\n\n`;
    await makeNote('设计', `${shown}[${title}](${link}) [那次](${link}) [x](app://note/gone)`);

    const useWikiLinks = form !== 'Markdown links';
    if (form === 'JSON') await service.exportNotes({ filePath: at('out.json') });
    else await service.exportToObsidian({ exportPath: at('out'), config: { useWikiLinks } });
    if (form === 'wiki links') {
      const name = '三月-四月的预算与采购安排';
      const links = `[[${name}|${title}]] [[${name}|那次]] [x](app://note/gone)`;
      expect(read('out/组/设计.md').split('---\n\n')[1]).toBe(`前\n\n![[图]]\n\n${links}`);
    }
    if (form === 'an older export') {
      // Takes the `file` entries out of the drawing, so the card must find its note without them.
      const drawing = read('out/attachments/图.excalidraw').replace(/,\s*"file": "[^"]*"/, '');
      write({ 'out/attachments/图.excalidraw': drawing });
    }
    // Beside the notes themselves, and in their place.
    for (const before of [3, 0]) {
      // `before` is the number of older notes to skip. In the first round the three originals are
      // still there with the same titles, so links must go to the copies and not to them; in the
      // second everything is deleted first.
      if (before === 0) await notes.batchPermanentDeleteNotes(allNotes().map(({ id }) => id));
      if (form === 'JSON') await service.importNotes({ filePath: at('out.json') });
      else await service.importObsidianVault({ folderPath: at('out') });
      // Keyed by title, so the order in which the notes were imported does not matter.
      const back = new Map(
        allNotes()
          .slice(before)
          .map((note) => [note.title, note]),
      );
      const [newBoard, newMeeting, design] = ['图', title, '设计'].map((name) => back.get(name));
      expect(design?.content).toContain(shown.replace(board.sync_id, String(newBoard?.sync_id)));
      const [card, , other] = JSON.parse(newBoard?.content ?? '').elements;
      // The expected card is the old one with the old `sync_id` exchanged everywhere, so any other
      // change to it fails.
      expect(card).toEqual(
        JSON.parse(JSON.stringify(elements[0]).replaceAll(reference, String(newMeeting?.sync_id))),
      );
      expect(other).toEqual(elements[2]);
      const links = `[[${title}]] [[${title}|那次]] [x](app://note/gone)`;
      // Links to notes come back from a vault as wiki links with titles, whichever form was
      // written. For JSON this check does not apply.
      if (form !== 'JSON') expect(design?.content.endsWith(links)).toBe(true);
    }
  },
);
