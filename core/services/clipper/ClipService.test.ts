import { createServer } from 'node:http';
import { afterAll, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { useBuiltWorker } from '../../../tests/support/buildWorker';
import { listen } from '../../../tests/support/freePort';
import { useModelServer } from '../../../tests/support/peers/useModelServer';
import { SettingDAO } from '../../dao/SettingDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { getShell } from '../../shell';
import { AIChatService } from '../aichat';
import { AIService } from '../aiService/AIService';
import { NoteService } from '../notes/NoteService';
import { ClipService } from './ClipService';
import { normalizeUrl } from './normalizeUrl';
import { PageThreads } from './page/PageThreads';

/**
 * The sentence has 25 characters, so 14 of them make 350, enough to count as an article; the page
 * at /empty has a single one and is refused.
 */
const TEXT = '这是一段足够长的正文，讲的是怎样把网页保存成笔记。'.repeat(14);
/**
 * The brackets in the title would be link syntax in Markdown. Of the two pictures only /1.png can
 * be stored, because /login.png answers with HTML.
 */
const PAGE = `<title>[文章]</title><meta property="og:image" content="images/cover.png">
  <meta name="description" content="简介"><p>${TEXT}<img src="/1.png"><img src="/login.png"></p>`;
/**
 * Indentation, blank lines, angle brackets, an ampersand and a list sign: each would change if the
 * text were read as HTML or Markdown.
 */
const PLAIN =
  'NAME\n    tool, <angle> a<b\n\n\n    & more > less, in as many words as an article needs.\n\n- end';
const manager = useTestDatabase();
const script = useBuiltWorker('core/services/clipper/page/clipWorker.ts');
const model = useModelServer();
/**
 * Empty until beforeAll has run. The tables of it.each are built before that, so their rows hold
 * paths and not full addresses.
 */
let site = '';

/**
 * The order of the branches matters: /away.png, /endless.png and /login.png must be met before the
 * general rule for .png, which would answer each of them with an ordinary picture.
 */
const server = createServer(({ url = '' }, response) => {
  // Writes pieces of 1 MiB until the buffer is full and write answers false. The 'drain' event
  // calls it again once the reader has caught up, so the body goes on for as long as somebody
  // reads; the first 'drain' is emitted by hand to start it.
  const pour = () => {
    while (response.write(Buffer.alloc(1 << 20)));
  };
  if (url === '/moved') response.writeHead(302, { location: '/page' }).end();
  else if (url === '/away.png') response.writeHead(302, { location: `${site}/page` }).end();
  else if (url === '/page') response.end(PAGE);
  else if (url === '/text') response.writeHead(200, { 'content-type': 'text/plain' }).end(PLAIN);
  else if (url === '/empty') response.end('<p>短</p>');
  else if (url === '/pdf') response.writeHead(200, { 'content-type': 'application/pdf; a=b' }).end('%PDF');
  else if (url === '/stalled') response.write('<p>', () => server.emit('stalled'));
  else if (url.startsWith('/endless')) response.on('drain', pour).emit('drain');
  else if (url === '/login.png') response.writeHead(200, { 'content-type': 'text/html' }).end('<p>登录');
  else if (url.endsWith('.png')) response.end('picture');
  else response.writeHead(404).end();
});
beforeAll(async () => {
  site = await listen(server);
});
// Closing alone only refuses new connections; the stalled and endless answers may still hold
// theirs open, so these are cut as well.
afterAll(() => server.close().closeAllConnections());

/**
 * The DAOs are handed out so that tests can check what was stored. saveImage writes nothing and
 * answers a path made from the name, which is why a downloaded picture shows up as images/clip.png
 * in the notes.
 */
function setUp() {
  const noteService = new NoteService(manager);
  const notes = noteService.noteDAO;
  const todos = new TodoDAO(manager);
  const aiService = new AIService(new SettingDAO(manager));
  const broadcast = vi.fn();
  const clips = new ClipService(
    {
      noteService,
      aiService,
      broadcast,
      imageService: { saveImage: async (_bytes, name) => `images/${name}` },
      todoService: { createTodo: ({ content, description }) => todos.create({ content, description }) },
      getChatService: () => new AIChatService(aiService, notes, todos),
    },
    new PageThreads(script),
  );
  return { clips, notes, todos, aiService, broadcast };
}

// In the first row the case of scheme and host, the last slash, two tracking parameters and the
// fragment go. Taking out a parameter rewrites the rest of the query, so a%20b becomes a+b in the
// second row; in the third nothing is taken out, and it stays. A fragment that begins with #/ or
// #! and goes on names a page of its own and is kept.
it.each([
  [' HTTP://Example.COM/a/?UTM_source=x&from=y#top ', 'http://example.com/a'],
  ['https://example.com/?b=a%20b&spm=1&a=2', 'https://example.com/?b=a+b&a=2'],
  ['https://example.com/?b=a%20b&fromage=1', 'https://example.com/?b=a%20b&fromage=1'],
  ['https://example.com/docs/#/guide/start', 'https://example.com/docs/#/guide/start'],
  ['https://example.com/docs/#!guide', 'https://example.com/docs/#!guide'],
  ['https://example.com/docs/#/', 'https://example.com/docs'],
])('gives %s its key', (url, key) => expect(normalizeUrl(url)).toBe(key));

it('saves an article under its final address, with pictures, tags and a todo', async () => {
  const { clips, notes, todos } = setUp();
  const saved = await clips.clipUrl(`${site}/moved`, { target: { tags: '#甲,甲，乙' }, createTodo: true });
  expect(saved).toMatchObject({ tags: ['剪藏', '甲', '乙'], images: { localized: 1, total: 2 } });
  const note = notes.findById(saved.noteId);
  expect(note?.content.replace(/\d{4}-\d\d-\d\d/, '某日')).toBe(
    `> 来源：[127.0.0.1](${site}/page) · 剪藏于 某日\n\n${TEXT}![](images/clip.png)![](${site}/login.png)`,
  );
  expect(JSON.parse(note?.meta ?? '').source).toMatchObject({
    type: 'clip',
    urlKey: `${site}/page`,
    via: 'app',
  });
  expect(todos.findAll()).toMatchObject([{ content: '阅读：[文章]', description: `${site}/page` }]);
});

it('keeps the lines and signs of a text file', async () => {
  const { clips, notes } = setUp();
  const { noteId } = await clips.clipUrl(`${site}/text`);
  // The fence is what keeps the text as it is: nothing between its lines is read as Markdown.
  expect(notes.findById(noteId)?.content).toContain(`\n\n\`\`\`\n${PLAIN}\n\`\`\``);
});

it('saves a bookmark with its cover and description', async () => {
  const { clips, notes } = setUp();
  // The page gives its cover as a relative address. The note must show the path that saveImage
  // answered, which proves that the cover was downloaded.
  const { noteId } = await clips.clipUrl(`${site}/page`, { kind: 'bookmark' });
  expect(notes.findById(noteId)?.content).toMatch(/\d\n\n!\[\]\(images\/clip.png\)\n\n简介$/);
});

it('takes what a page says about itself for text', async () => {
  const { clips, notes } = setUp();
  const link = '[a](file:///b.sh)';
  // Each fact carries Markdown, HTML or a file address. The note must show the signs as text,
  // escaped where needed, and drop the cover, since a file address is no picture from the web.
  const facts = {
    title: link,
    siteName: `${link} \\`,
    byline: '<img src=x>',
    excerpt: link,
    cover: 'file:///c',
  };
  const { noteId } = await clips.saveClip({ url: `${site}/"b"`, kind: 'bookmark', ...facts });
  expect(notes.findById(noteId)?.content.replace(/\d{4}-\d\d-\d\d/, '某日')).toBe(
    `> 来源：[a(file:///b.sh) \\\\](${site}/"b") · 作者：\\<img src=x> · 剪藏于 某日\n\n\\[a\\](file:///b.sh)`,
  );
});

it('saves a page once, even when asked twice at a time, but every selection', async () => {
  const { clips, notes } = setUp();
  const clip = { url: `${site}/a`, markdown: `![](${site}/1.png)` };
  // One note has broken JSON as its meta; the search for duplicates has to get past it.
  notes.getDB().prepare("UPDATE notes SET meta = '{' WHERE id = ?").run(notes.create({}).id);
  // Both calls start before either has saved. The second waits for its turn and then finds the
  // first one's note, whose title is the address because the clip brought none.
  const [first, second] = await Promise.all([clips.saveClip(clip), clips.saveClip(clip)]);
  expect(second).toMatchObject({ duplicate: true, noteId: first.noteId, title: clip.url });
  // Slash and fragment fall away, so the key is the same. The server would answer this path with
  // 404, so the result also shows that nothing is fetched for a duplicate.
  expect(await clips.clipUrl(`${clip.url}/#x`)).toEqual(second);
  // A deleted note no longer stands in the way of a new clip.
  notes.softDelete(first.noteId);
  expect((await clips.saveClip(clip)).duplicate).toBeUndefined();
  expect((await clips.saveClip({ ...clip, kind: 'selection' })).duplicate).toBeUndefined();
});

it('tells pages apart that differ behind "#/"', async () => {
  const { clips } = setUp();
  const { noteId } = await clips.clipUrl(`${site}/page#/one`);
  // Saved anew, as the tags show: a duplicate's answer has none. The redirect keeps the fragment,
  // so this note gets the key of /page#/two, and the next line finds it there.
  expect(await clips.clipUrl(`${site}/moved#/two`)).toMatchObject({ tags: ['剪藏'] });
  expect(await clips.clipUrl(`${site}/page#/two`)).toMatchObject({ duplicate: true });
  expect(await clips.clipUrl(`${site}/page#/one`)).toMatchObject({ duplicate: true, noteId });
});

it.each(['selection', 'bookmark'])('still saves a page of which only a %s was saved', async (kind) => {
  const { clips } = setUp();
  const clip = { url: site, markdown: TEXT };
  await clips.saveClip({ ...clip, kind });
  const { noteId, duplicate } = await clips.saveClip(clip);
  expect(duplicate).toBeUndefined();
  expect(await clips.saveClip(clip)).toMatchObject({ duplicate: true, noteId });
  // The other way round an article does count: whoever has the whole page needs no bookmark of it.
  expect(await clips.saveClip({ ...clip, kind: 'bookmark' })).toMatchObject({ duplicate: true });
});

it('asks nothing of this computer for a page from elsewhere', async () => {
  const { clips, notes } = setUp();
  const { network } = getShell();
  // Bound before the spy takes its place; otherwise the replacement would end up calling itself.
  const request = network.fetch.bind(network);
  const asked = vi
    .spyOn(network, 'fetch')
    .mockImplementation((url, options) => request(`${url}`.replace('http://far.test', site), options));
  onTestFinished(() => asked.mockRestore());
  const url = 'http://far.test/a';
  // The first picture lies on this machine, the second redirects to it, and the third stays on the
  // far host. The first two must shrink to their alternative text, and only the third is copied.
  const html = `<img src="${site}/1.png" alt="一"><img src="/away.png" alt="二"><img src="/3.png" alt="三">`;
  const saved = await clips.saveClip({ url, html });
  expect(notes.findById(saved.noteId)?.content).toMatch(/\d\n\n一二!\[三\]\(images\/clip.png\)$/);
  await expect(clips.clipUrl('http://far.test/away.png')).rejects.toThrow(
    '网页指向本机或局域网地址，已拒绝访问',
  );
  // The picture on this machine and the target of the redirect are missing from the list, so
  // neither was requested. /away.png is there twice, once as a picture and once as the page of
  // clipUrl.
  expect(asked.mock.calls.map(([address]) => `${address}`).sort()).toEqual([
    'http://far.test/3.png',
    'http://far.test/away.png',
    'http://far.test/away.png',
  ]);
});

it('stores the pictures that a page has in its own text, however large, and marks those that it cannot', async () => {
  const { clips, notes } = setUp();
  const picture = (type: string, data: string) => `<img alt="图" src="data:image/${type},${data}">`;
  // 3 MiB of characters, beyond the 2 MiB that a text may have, yet accepted because picture data
  // is not counted.
  const large = picture('png;base64', 'iVBORw0KGgo'.padEnd(3 << 20, 'A'));
  const avif = picture('avif;base64', Buffer.from('\0\0\0\x1cftypavif').toString('base64'));
  const drawn = picture(
    'svg+xml;utf8',
    "<svg xmlns='http://www.w3.org/2000/svg'><g fill='rgb(1,2,3)'/></svg>",
  );
  const html = `${large}${avif}${drawn}${picture('x-odd', 'a')}<p>${TEXT}</p>`;
  // Downloads are off, but pictures within the text are stored all the same. The total of 1 is the
  // odd type, which is replaced by a mark.
  const saved = await clips.saveClip({ url: site, html }, { localizeImages: false });
  expect(saved).toMatchObject({ images: { localized: 0, total: 1 } });
  const stored = ['png', 'avif', 'svg'].map((type) => `![图](images/picture.${type})`).join('');
  expect(notes.findById(saved.noteId)?.content).toContain(`\n\n${stored}［图片］\n\n${TEXT}`);
});

it('leaves alone what only looks like a picture', async () => {
  const { clips, notes } = setUp();
  const picture = `![a](${site}/1.png)`;
  // The same picture three times as plain text: escaped, in inline code, and in a fenced block
  // inside a list. Only the fourth, added below, is real.
  const markdown = `\\${picture} \`${picture}\`\n\n1. \`\`\`\n   ${picture}\n   \`\`\``;
  const saved = await clips.saveClip({ url: site, markdown: `${markdown}\n\n${picture}` });
  expect(notes.findById(saved.noteId)?.content).toContain(`\n\n${markdown}\n\n![a](images/clip.png)`);
});

it('copies a hundred pictures at most, none that never ends, and counts all', async () => {
  // 105 names in all. The first 100 are tried, the endless one among them fails, and so 99 are
  // stored while the total still says 105.
  const names = ['endless', ...Array(104).keys()];
  const markdown = names.map((name) => `![a](${site}/${name}.png "t")`).join('\n');
  const saved = await setUp().clips.saveClip({ url: site, markdown });
  expect(saved).toMatchObject({ images: { localized: 99, total: 105 } });
});

it.each([
  ['/gone', 'FETCH_FAILED', '网页请求失败（404）'],
  ['/pdf', 'UNSUPPORTED', '暂不支持剪藏这种内容（application/pdf）'],
  ['/endless', 'TOO_LARGE', '剪藏内容过大'],
  ['/empty', 'NO_CONTENT', '没有识别到正文，可以改用浏览器扩展剪藏，或保存为书签'],
  ['file:///etc/passwd', 'INVALID_URL', '只支持 http / https 链接'],
])('leaves no note of %s', async (address, code, message) => {
  const { clips, notes } = setUp();
  // A path is joined to the server's address here, while the row with a full file address ignores
  // that base.
  await expect(clips.clipUrl(new URL(address, site).href)).rejects.toMatchObject({ code, message });
  expect(notes.findAll().notes).toEqual([]);
});

it('takes neither a text beyond the limit nor a table that few signs make huge', async () => {
  const { clips, notes } = setUp();
  // 2,097,153 characters, one more than the limit.
  const html = `<p>${'字'.repeat(2 ** 21 + 1)}</p>`;
  await expect(clips.saveClip({ url: site, html })).rejects.toMatchObject({ code: 'TOO_LARGE' });
  const rows = '<tr><td>a<td>b'.repeat(1500);
  // 2000 cells of 50 columns each make 100,000 columns. Filling up 1500 rows to that width would
  // take about 150 million cells, so the cells are expected as plain paragraphs.
  const wide = `<table><tr>${'<td colspan="50">c'.repeat(2000)}${rows}</table>`;
  const { noteId } = await clips.saveClip({ url: site, html: wide });
  expect(notes.findById(noteId)?.content).toMatch(/a\n\nb$/);
});

it('gives up a page whose body stalls', async () => {
  const { clips } = setUp();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  // Once the first bytes are out, the faked clock jumps ahead by 20 seconds, which spares the test
  // the real wait.
  server.once('stalled', () => setTimeout(() => vi.advanceTimersByTime(20_000), 100));
  await expect(clips.clipUrl(`${site}/stalled`)).rejects.toThrow('网页加载超时');
});

it("puts the model's summary and tags into the note as it is by then", async () => {
  const { clips, notes, aiService, broadcast } = setUp();
  await aiService.saveConfig(model.config());
  // Two answers, the summary first and the tags second. The summary's opening line must go, and
  // both kinds of bullet must become the same.
  model.reply({ content: '好的：\n- 一\n• 二' }, { content: '{"title":"","tags":["阅读"]}' });
  const { noteId } = await clips.saveClip({ url: site, markdown: TEXT }, { aiSummary: true, aiTags: true });
  // The user changes the note while the model is still at work. The summary has to land behind the
  // source line, and the new tag behind the user's own, without losing either change.
  notes.update(noteId, { content: '来源\n\n我写的', tags: '我的' });
  const enriched = { content: '来源\n\n> [!abstract] AI 摘要\n> - 一\n> - 二\n\n我写的', tags: '我的,阅读' };
  await vi.waitFor(
    () => expect(broadcast).toHaveBeenCalledWith('ai:notes-changed', [expect.objectContaining(enriched)]),
    30_000,
  );
});
