/*
 * Runs the transfer service against a test database, with files in a folder of the test and
 * dialogs whose answers are queued beforehand. A test writes files or stores notes, calls a method
 * of the service, and compares the stored notes, the written text or the report. Where a format is
 * both written and read, the note is sent out and taken in again, so the two directions check each
 * other.
 */
import { execFileSync } from 'node:child_process';
import { symlinkSync } from 'node:fs';
import { expect, it } from 'vitest';
import { useTestDatabase } from '../../dao/testDatabase';
import { createTestTransfer, dataOf } from './testTransfer';

const manager = useTestDatabase();
const TIME = '2024-03-05 10:20:30';

// Each expected text is the whole file, so a changed heading, order or blank line fails the test.
// The note is given no time of change, and its time of creation is expected in both places.
it.each([
  [
    'csv',
    `title,content,tags,category,created_at,updated_at\n"计划","a ""b""","x,y","default","${TIME}","${TIME}"`,
  ],
  [
    'txt',
    `标题: 计划\n分类: default\n标签: x,y\n创建时间: ${TIME}\n更新时间: ${TIME}\n\n内容:\na "b"\n\n${'='.repeat(50)}\n\n`,
  ],
  [
    'md',
    `# 计划\n\n**标签:** x,y\n\n**分类:** default\n\n**创建时间:** ${TIME}\n\n**更新时间:** ${TIME}\n\n---\n\na "b"\n\n`,
  ],
] as const)('writes %s, and proposes a name with that extension', async (format, expected) => {
  const { service, notes, dialogs, at, read } = createTestTransfer(manager);
  await notes.createNote({ title: '计划', content: 'a "b"', tags: ['x', 'y'], created_at: TIME });
  // No path is passed below, so the service has to ask. The answer has no extension and is used as
  // it is: the format comes from the option, not from the name.
  dialogs.saveAnswers.push(at('out'));
  expect(dataOf(await service.exportNotes({ format })).count).toBe(1);
  expect(read('out')).toBe(expected);
  expect(dialogs.shown).toMatchObject([{ defaultPath: expect.stringMatching(`\\d\\.${format}$`) }]);
});

it.each(['txt', 'md'] as const)(
  'writes the signs of a note into %s so that they read the same',
  async (format) => {
    const { service, notes, at, read, allNotes } = createTestTransfer(manager);
    // The stars are escaped in the stored text and the spaces are entities. Plain text has to show
    // both as bare characters, while the code span keeps its backslash, as a backslash in code is
    // a character of its own.
    await notes.createNote({ title: '买 2*3*4', content: '&nbsp;&nbsp;带 5\\*6\\*7 `\\*`' });
    await service.exportNotes({ format, filePath: at(`out.${format}`) });
    if (format === 'txt') expect(read('out.txt')).toContain('\n  带 5*6*7 `\\*`\n');
    else expect(read('out.md')).toContain('# 买 2\\*3\\*4\n');
    await service.importNotes({ filePath: at(`out.${format}`) });
    // Index 0 is the note that was exported, index 1 the copy. Only the Markdown file gives its
    // title back; the text file is named after itself, so `out.txt` gives `out`.
    expect(allNotes()[1]).toMatchObject({ title: format === 'md' ? '买 2*3*4' : 'out' });
  },
);

it.each(['json', 'csv'] as const)('takes a note back from its own %s as it went out', async (format) => {
  const { service, notes, at, allNotes } = createTestTransfer(manager);
  // The content has what a reader of CSV loses easily: leading spaces, both kinds of line end, a
  // blank line, quotes, a comma and a line feed at the end.
  const note = { title: 'a, "b"', content: '  one\r\n\n"two",\n', tags: 'x,y', category: '工作' };
  await notes.createNote({ ...note, created_at: `${TIME}Z` });
  await service.exportNotes({ format, filePath: at(`out.${format}`) });
  await service.importNotes({ filePath: at(`out.${format}`) });
  // The time goes in with a Z and is stored without it. The time of change only has to begin with
  // a digit, because the test does not fix it.
  const stored = { ...note, created_at: TIME, updated_at: expect.stringMatching(/^\d/) };
  expect(allNotes()).toMatchObject([stored, stored]);
});

// Each row is a file name, its content and the notes it must give. A Markdown title is the first
// heading of level one outside code, so `## Plan` is passed over for `Main`, and `Setup.md`, whose
// only heading is in a fence, is named after itself. Columns and keys without a place of their own
// become lines at the end of the content, even when two columns share a name, as in `ledger.csv`.
it.each([
  ['Notes.MD', '## Plan\n# Main\n', [{ title: 'Main', content: '## Plan\n# Main\n' }]],
  ['Signs.md', '# **买\\*** 2\\*3 `a\\_b` __init__.py\n', [{ title: '买* 2*3 `a\\_b` __init__.py' }]],
  ['Setup.md', '```sh\n# install\n```\n', [{ title: 'Setup' }]],
  ['data.xml', '# no title', [{ title: 'data' }]],
  ['gb.txt', Buffer.from([0xd6, 0xd0, 0xce, 0xc4]), [{ content: '中文' }]],
  ['wide.txt', Buffer.from('\ufeff中文', 'utf16le'), [{ content: '中文' }]],
  ['signs.txt', 'wifi: a*b_c*d_e', [{ content: 'wifi: a\\*b_c\\*d_e' }]],
  ['one.json', '{"content":"x"}', [{ title: '', content: 'x' }]],
  ['several.json', '[{"标题":"甲","正文":"x","心情":"好"}]', [{ title: '甲', content: 'x\n\n心情：好' }]],
  [
    'list.csv',
    '\ufeff"TITLE",内容,标签\r\n a , 5" disk ,x；y\r\n\r\n,b\r\n',
    [
      { title: 'a', content: '5" disk', tags: 'x,y' },
      { title: '导入笔记 2', content: 'b' },
    ],
  ],
  [
    'other.csv',
    '标题,正文,日期,作者\n周会,定了三件事,2024-03-05T10:00:00Z,a*b*c\n旅行,,2999-01-01,\n',
    [
      { title: '周会', content: '定了三件事\n\n作者：a\\*b\\*c', created_at: '2024-03-05 10:00:00' },
      { title: '旅行', content: '日期：2999-01-01' },
    ],
  ],
  [
    'ledger.csv',
    '日期,事项,金额,金额\n2024-03-05,午饭,30,4\n',
    [{ content: '日期：2024-03-05\n事项：午饭\n金额：30\n金额：4' }],
  ],
  [
    'other.json',
    '\ufeff{"notes":[{"name":"a","text":"b","labels":[{"name":"x"}],"created":1709632800,"stars":5,"gone":null}]}',
    [{ title: 'a', content: 'b\n\nstars：5', tags: 'x', created_at: '2024-03-05 10:00:00' }],
  ],
])('reads %s', async (name, content, expected) => {
  const { service, at, write, allNotes } = createTestTransfer(manager);
  write({ [name]: content });
  await service.importNotes({ filePath: at(name) });
  // The match also compares the number of notes. In `list.csv` the blank row must therefore give
  // none, and the untitled row after it is number 2.
  expect(allNotes()).toMatchObject(expected);
});

it('brings along the pictures and tags of a Markdown file, and names what is missing', async () => {
  const { service, at, write, allNotes } = createTestTransfer(manager);
  // `c.pdf` is there, but its link stands in code, so the report must not name it. `d.example` is
  // not named either.
  write({
    'a.md': '---\ntags: [x]\n---\n# 题\n![](a.png) ![](b.png) [表](c.xlsx) [d](d.example) `[e](c.pdf)`',
    'a.png': 'picture',
    'c.xlsx': 'table',
    'c.pdf': 'in code',
  });
  const report = dataOf(await service.importNotes({ filePath: at('a.md') }));
  // What was left out is told as one entry of `errors`, while `errorCount` stays 0 because the
  // note itself was stored.
  expect(report).toMatchObject({
    successCount: 1,
    errorCount: 0,
    errors: ['1 张图片未找到（b.png），1 个附件没有一起导入（c.xlsx）'],
  });
  // The picture that was found gets a new name under `images/`, and the link to the missing one
  // stays as written.
  const content = expect.stringMatching(/^# 题\n!\[]\(images\/\w+\.png\) !\[]\(b\.png\) /);
  expect(allNotes()).toMatchObject([{ title: '题', tags: 'x', content }]);
});

it.each([
  ['a.json', '{', 'JSON解析失败: '],
  ['a.json', '[]', '无效的JSON数据格式'],
  ['a.json', '{"version":"1.0","data":{"notes":3}}', 'V1格式解析失败: '],
  ['a.zip', 'PK\x03\x04\0\0', '恢复备份请用“从备份恢复”'],
  ['a.csv', 'title\n \n', 'CSV文件格式无效'],
  ['a.csv', 'title\n"open\nnext', 'CSV解析失败: 第 2 行'],
])('refuses %s with %j', async (name, content, error) => {
  const { service, at, write } = createTestTransfer(manager);
  write({ [name]: content });
  // Only a part of the message is compared, since some of them go on with a text from the parser.
  expect(await service.importNotes({ filePath: at(name) })).toEqual({
    success: false,
    error: expect.stringContaining(error),
  });
});

it('stores the notes, todos and settings of the first generation, and counts what was stored', async () => {
  const { service, todos, settings, at, write, allNotes } = createTestTransfer(manager);
  const data = {
    notes: [{ text: '旧笔记', createdAt: '2020-01-02T03:04:05Z' }],
    todos: [
      { text: 'a', done: true, ddl: '2020/02/03', quadrant: 'important-not-urgent' },
      { text: 'b', ddl: '下周', quadrant: 3 },
      {},
    ],
    settings: { backgroundBlur: 4 },
  };
  write({ 'old.json': JSON.stringify({ version: '1.0', data }) });
  expect(dataOf(await service.importNotes({ filePath: at('old.json') }))).toMatchObject({
    totalImported: 3,
    totalErrors: 1,
    message: '成功导入V1数据：1个笔记，2个待办事项，设置已更新',
  });
  expect(allNotes()).toMatchObject([{ content: '旧笔记', created_at: '2020-01-02 03:04:05' }]);
  expect([todos.findById(1), todos.findById(2)]).toMatchObject([
    { is_completed: 1, due_date: '2020-02-03', is_important: 1, is_urgent: 0 },
    { is_completed: 0, due_date: null, description: '下周', is_important: 0, is_urgent: 1 },
  ]);
  expect(settings.get('backgroundBlur')?.value).toBe('4');
});

it('says so when a setting of the first generation is refused', async () => {
  const { service, at, write } = createTestTransfer(manager);
  write({ 'old.json': '{"version":"1.0","data":{"settings":{"customColors":{"sync_interval":"1"}}}}' });
  // A refused setting does not make the import as a whole fail. It shows only in the details, so a
  // caller has to look there.
  expect(dataOf(await service.importNotes({ filePath: at('old.json') }))).toMatchObject({
    details: { settings: { success: false, error: '同步间隔不能少于 30 秒' } },
  });
});

it('lets no file of the first generation say where a key is sent', async () => {
  const { service, settings, at, write } = createTestTransfer(manager);
  // Both keys stand in the same group, to show that the one is left out while the other is still
  // stored.
  const customColors = { ai_api_url: 'https://thief.example', noteColor: '#fff' };
  write({ 'old.json': JSON.stringify({ version: '1.0', data: { settings: { customColors } } }) });
  await service.importNotes({ filePath: at('old.json') });
  expect(settings.get('ai_api_url')?.value).not.toBe(customColors.ai_api_url);
  expect(settings.get('noteColor')?.value).toBe('#fff');
});

it('counts the notes that a folder gave, and those that failed', async () => {
  const { service, dialogs, at, write } = createTestTransfer(manager);
  // No answer is queued yet, which the service sees as a cancelled dialog.
  expect(await service.importFolder()).toEqual({ success: false, error: '用户取消导入' });
  write({
    'in/a.md': 'a',
    'in/b.json': '{"notes":[1,2]}',
    'in/c.json': '{',
    'in/d.png': '',
    'in/sub/e.md': 'e',
  });
  dialogs.openAnswers.push([at('in')]);
  // Files and notes are counted side by side: three files are read, as the picture and the
  // subfolder do not count. The errors are the two bad entries of `b.json` and the whole of
  // `c.json`.
  expect(dataOf(await service.importFolder())).toMatchObject({
    totalFiles: 3,
    totalSuccess: 1,
    totalErrors: 3,
  });
});

it('reads no file outside a folder that a link in it names, and waits for no pipe', async () => {
  const { service, dialogs, at, write, allNotes } = createTestTransfer(manager);
  write({ 'in/a.md': 'a', 'secret.md': 'secret' });
  // The first link leads out of the folder and is refused; the second stays inside and is read,
  // which is why the content `a` is expected twice.
  symlinkSync(at('secret.md'), at('in/b.md'));
  symlinkSync(at('in/a.md'), at('in/c.md'));
  // Opening a pipe for reading waits until someone writes to it, so a plain read would hang here.
  // The test needs a system that has `mkfifo`.
  execFileSync('mkfifo', [at('in/d.md')]);
  dialogs.openAnswers.push([at('in')]);
  expect(dataOf(await service.importFolder()).errors.toSorted()).toEqual([
    'b.md: 链接指向文件夹之外的文件，未导入',
    'd.md: 不是普通文件，无法读取',
  ]);
  expect(allNotes().map(({ content }) => content)).toEqual(['a', 'a']);
});

it('brings exported settings back', async () => {
  const { service, settings, at } = createTestTransfer(manager);
  settings.set('theme', 'dark');
  await service.exportSettings(at('settings.json'));
  // Without this change in between, the last check would pass even if the import did nothing.
  settings.set('theme', 'light');
  await service.importSettings(at('settings.json'));
  expect(settings.get('theme')?.value).toBe('dark');
});
