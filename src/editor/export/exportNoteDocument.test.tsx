/*
 * Runs the whole export against a fake core and looks at the document handed over for writing.
 * Most tests go through exportText, which answers the core's channels from the records below,
 * exports one note and parses the resulting html again. Checks are thus made on what a browser
 * would build from the file, not on the string. The last test replaces the bridge to see the
 * export refused.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import type { ExportFormat, NoteDocument } from '../../../common/types/notes/noteDocument';
import { startFakeCore } from '../../api/fakeCore';
import { exportNoteDocument } from './exportNoteDocument';

// 3000 is wider than any page here, so each stored picture gets an explicit width: 640 alone, 320
// in a table of two columns.
vi.mock('../../utils/media/measurePicture', () => ({ measurePicture: async () => ({ width: 3000 }) }));

const STORED = 'a'.repeat(40);
const PICTURE = 'data:image/png;base64,AQID';
/**
 * One done and one open, so ticks can be seen to change both ways and the full list counts "1 /
 * 2".
 */
const TODOS = [
  todoRecord({ id: 1, sync_id: 'done', is_completed: 1 }),
  todoRecord({ id: 2, sync_id: 'open', content: '买菜', is_completed: 0 }),
];
/**
 * The board is empty on purpose: it gives a remark and needs no canvas. The second note has two
 * sections, of which a link can embed one.
 */
const NOTES = [
  noteRecord({ id: 7, title: '草图', content: '{"elements":[]}', note_type: 'whiteboard' }),
  noteRecord({ id: 8, title: '纪要', content: '## 决定\n\n![a](images/a.png)\n\n## 其他\n\n茶水' }),
];

beforeEach(() => {
  // Pictures that can't be read are reported with a warning, which is expected here.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

/** Answers what the core is asked to write, and its page. */
async function exportText(
  content: string,
  {
    format = 'html',
    title = '会议',
    tags = '',
  }: { format?: ExportFormat; title?: string; tags?: string } = {},
) {
  // Only images/a.png can be read; other paths fail, as a lost file would.
  const core = startFakeCore({
    'image:get-path': () => ({ success: true, data: '/data/images/a.png' }),
    'image:get-base64': (path) =>
      path === 'images/a.png' ? { success: true, data: PICTURE } : { success: false, error: 'missing' },
    'todo:getAll': () => ({ success: true, data: TODOS }),
    'note:get-all': () => ({
      success: true,
      data: { notes: NOTES, pagination: { page: 1, limit: 1, total: 1, totalPages: 1 } },
    }),
    'note:export-document': () => ({ success: true, filePath: '/tmp/x' }),
  });
  await exportNoteDocument(format, { title, content, tags, theme: 'dark' });
  // The first argument of the first call is the document.
  const [document] = core.asked('note:export-document')[0] as [NoteDocument];
  // Markdown documents carry no html; their page is then parsed from an empty string.
  const html = 'html' in document ? (document.html ?? '') : '';
  return { document, html, page: new DOMParser().parseFromString(html, 'text/html') };
}

it('hands on Markdown as it is', async () => {
  const content = '![a](images/a.png) <b>$&\n\n\n';
  // The picture keeps its path, and "$&" and the closing line breaks survive. Only the empty title
  // is filled in.
  const { document } = await exportText(content, { format: 'md', title: '' });
  expect(document).toEqual({ format: 'md', title: '未命名笔记', markdown: content });
});

it('ticks linked tasks as their todos are now', async () => {
  const { page } = await exportText(
    '- [ ] [a](app://todo/done)\n- [x] [b](app://todo/open)\n- [x] [c](app://todo/gone)',
  );
  expect([...page.querySelectorAll('input')].map(({ checked }) => checked)).toEqual([true, false, true]);
});

it.each([
  ['[清单](app://todo-list/all)', '清单 1 / 2买菜'],
  ['[清单](app://todo-list/tag%2F%E5%AE%B6)', '清单 0 / 0'],
  ['[关联画布](app://whiteboard/7)', '草图（空白画布）'],
  ['见[画布](app://whiteboard/%E4)。', '见画布（未找到）。'],
])('shows what %s stands for, without a link', async (content, text) => {
  const { page } = await exportText(content);
  const body = page.querySelector('.export-body');
  expect(body?.textContent?.replace(/\s+/g, ' ').trim()).toBe(text);
  expect(body?.querySelector('a')).toBeNull();
});

it('shows embedded notes with their pictures', async () => {
  // The part after "#" picks one section, so the text under the other heading must be missing.
  // Pictures of the embedded note are read in like the note's own.
  const { page } = await exportText('前 ![[纪要#决定]]');
  const body = page.querySelector('.markdown-wiki-link-embed-body');
  expect(body?.querySelector('h2')?.textContent).toBe('决定');
  expect(body?.textContent).not.toContain('茶水');
  expect(body?.querySelector('img')).toMatchObject({ src: PICTURE, width: 640 });
});

it('writes titles and tags as they were typed', async () => {
  // "$&" and "$`" have a meaning in the replacement text of String.replace, and "</title>" would
  // end the title early. Both must arrive as plain characters. The blank tag between the commas is
  // dropped.
  const { page } = await exportText('$& text', { title: '</title><i>$&', tags: 'a<b, ,$`' });
  expect(page.title).toBe('</title><i>$&');
  expect(page.querySelector('h1')?.textContent).toBe('</title><i>$&');
  expect(page.querySelector('.export-tags')?.textContent).toBe('#a<b #$`');
  expect(page.querySelector('.export-body')?.textContent?.trim()).toBe('$& text');
  expect(page.documentElement.dataset.theme).toBe('dark');
});

// Stored pictures are read in, with any query cut off the path first. An unreadable one loses its
// source, hence null. Web and data addresses stay as they are.
it.each([
  ['![x](images/a.png)', PICTURE],
  ['![x](images/a.png?v=2)', PICTURE],
  ['![x](images/gone.png)', null],
  ['![x](https://example.com/a.png)', 'https://example.com/a.png'],
  [`![x](${PICTURE})`, PICTURE],
])('shows the picture %s wherever the file is opened', async (content, source) => {
  const { page } = await exportText(content);
  expect(page.querySelector('img')?.getAttribute('src')).toBe(source);
});

it('breaks only those words of a table that have no room', async () => {
  // Three columns leave 74 - 3 × 3 = 65 letters, and this address alone has 100.
  const address = `https://example.com/${'a'.repeat(80)}`;
  const { page } = await exportText(
    `| 2026-05-12 | Accommodation | 12500 |\n|--|--|--|\n| ${address} | b | c |`,
  );
  const marked = (name: string) => [...page.querySelectorAll(`.${name}`)].map((word) => word.textContent);
  expect(marked('export-long-word')).toEqual([address]);
  // The date has room, but a browser would break it at its hyphens, so it is marked to stay whole.
  // "Accommodation" offers no such place and gets no mark.
  expect(marked('export-whole-word')).toEqual(['2026-05-12']);
});

it('leaves the formulas of a table whole', async () => {
  const { page } = await exportText('| $\\frac{-b}{2a}$ |\n|--|');
  // A mark inside the annotation would show up here as a span in the formula's source.
  expect(page.querySelector('th annotation')?.innerHTML).toBe('\\frac{-b}{2a}');
});

it('breaks no number of a table, however many columns it has', async () => {
  const amounts = ['¥1,234,561.00', '1200 kg', '12.5元/斤', '138-1234-5671', '110101199003071234'];
  // Sixteen columns leave 74 - 3 × 16 = 26 letters, less than two for each, so the limit is as
  // tight as it gets.
  const cells = [...amounts, ...amounts, ...amounts, 'a@example-company.com'].join(' | ');
  const { page } = await exportText(`| ${cells} |\n|${'--|'.repeat(16)}`);
  const marked = (name: string) => [...page.querySelectorAll(`.${name}`)].map((word) => word.textContent);
  expect(marked('export-long-word')).toEqual(['a@example-company.com']);
  // The first and the last amount hold no hyphen, slash, space or Chinese character to break at,
  // so they go unmarked. The set folds the three repetitions.
  expect(new Set(marked('export-whole-word'))).toEqual(new Set(amounts.slice(1, 4)));
});

it('forbids every script before the note begins', async () => {
  const { page } = await exportText('text');
  const policy = page.head.querySelector('[http-equiv="Content-Security-Policy"]')?.getAttribute('content');
  // Without a script-src of its own, scripts fall under default-src, which allows nothing.
  expect(policy).toContain("default-src 'none'");
  expect(policy).not.toContain('script-src');
});

it('takes an attached picture along, in a table with room for the other columns', async () => {
  const blob = new Blob([new Uint8Array([1, 2, 3])], { type: 'image/png' });
  // Attached pictures are fetched from the page's own address instead of being asked of the core.
  // The three bytes encode to the same data address as PICTURE.
  const load = vi.fn(async () => ({ ok: true, blob: async () => blob }));
  vi.stubGlobal('fetch', load);
  const { page } = await exportText(`| a | b |\n| - | - |\n| ![x](attachments/${STORED}.png) | c |`);
  expect(load).toHaveBeenCalledWith(`/app/attachments/${STORED}.png`);
  // The page's 640 are shared by the two cells of the row.
  expect(page.querySelector('img')).toMatchObject({ src: PICTURE, width: 320 });
  expect(page.querySelector('.export-attachment-card')).toBeNull();
});

// The badge is the extension in capitals, cut to five letters, or a general word without one. The
// name is the link's text; without text it is the file's name, or a general one for a stored file.
// A query stays out of the reference.
it.each([
  [`[report](attachments/${STORED}.pdf)`, 'PDF', 'report', `attachments/${STORED}.pdf`],
  [`![](attachments/${STORED}.pdf?v=2)`, 'PDF', '附件.pdf', `attachments/${STORED}.pdf`],
  ['![memo](audio/rec_1.webm)', 'AUDIO', 'memo', 'audio/rec_1.webm'],
  ['![](app://attachments/notes.markdown)', 'MARKD', 'notes.markdown', 'attachments/notes.markdown'],
  [`[\\<b>](attachments/${STORED})`, '文件', '<b>', `attachments/${STORED}`],
])('makes a card of %s', async (content, badge, name, ref) => {
  const { document, page } = await exportText(`first [x](attachments/x.txt)\n\n${content}`, {
    format: 'bundle',
  });
  // The link to x.txt comes first and takes id 0, so the card under test is the second, with id 1.
  const card = page.querySelectorAll('a.export-attachment-card')[1];
  expect(card?.getAttribute('href')).toBe('zezar-attachment://1');
  // The second span encloses the last two, which is why its text is theirs joined.
  expect([...(card?.querySelectorAll('span') ?? [])].map((part) => part.textContent)).toEqual([
    badge,
    `${name} 资料包附件`,
    name,
    '资料包附件',
  ]);
  expect(document).toHaveProperty('attachments.1', { id: 1, ref, name });
});

it('links to attachments only in a bundle', async () => {
  const { document, page } = await exportText(`[![x](images/a.png) report](attachments/${STORED}.pdf)`);
  // A lone html file has no attachments beside it: the card becomes a span with a hint, and the
  // picture in its label is still shown.
  expect(document).not.toHaveProperty('attachments');
  expect(page.querySelector('.export-body a')).toBeNull();
  expect(page.querySelector('span.export-attachment-hint')?.textContent).toBe('本地附件 · 未嵌入此文档');
  expect(page.querySelector('img')?.getAttribute('src')).toBe(PICTURE);
});

it('lets nothing in a note run where the file is opened', async () => {
  // The svg part counts on style being read differently inside and outside svg, which could set
  // the script in the title free on a second parse. That is why the parsed page is examined.
  const { html, page } = await exportText(
    '<script>run()</script><img src="x" onerror="run()"><a href="javascript:run()">a</a>' +
      '<details ontoggle="run()" open>b</details><iframe srcdoc="<script>run()</script>"></iframe>' +
      '<svg><style><img title="</style><script>run()</script>"></svg>\n\n$\\href{javascript:run()}{x}$',
    { title: '<script>run()</script>', tags: '<img onerror=run()>' },
  );
  expect(page.querySelector('script, iframe, svg, .export-tags img')).toBeNull();
  const attributes = [...page.querySelectorAll('*')].flatMap((element) => [...element.attributes]);
  expect(attributes.filter(({ name, value }) => /^on/.test(name) || /^javascript:/i.test(value))).toEqual([]);
  // The formula must still be there: an empty page would pass the checks above as well.
  expect(html).toContain('<math');
});

it('says so when the program can not export', async () => {
  // A bridge without notes has no export to call.
  vi.stubGlobal('appBridge', {});
  const note = { title: '', content: '', tags: '', theme: 'light' } as const;
  await expect(exportNoteDocument('md', note)).rejects.toThrow('导出功能不可用');
});
