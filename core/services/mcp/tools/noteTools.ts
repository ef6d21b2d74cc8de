/*
 * Defines the MCP tools for notes and tags. Arguments are checked and tidied here, then handed to
 * the note or tag service, whose envelope goes back to the client. Tools that return notes are
 * wrapped by giving, which records in the service's readNotes what each client has been shown.
 * Updating takes a longer way: it reads the changes, compares new content with the stored note and
 * then writes under the client's name.
 */
import { keepTaskLinks } from '../../../../common/chat/keepTaskLinks';
import { parseTags, partTags, toTagSearch } from '../../../../common/parseTags';
import {
  type NewNote,
  NOTE_TYPES,
  type NoteChanges,
  type NoteList,
  type NoteRecord,
  type NoteSearchOptions,
} from '../../../../common/types/notes/note';
import type { ResultEnvelope } from '../../../../common/types/result';
import { newNoteRow } from '../../../dao/notes/noteColumns';
import { textOf, wholeNumber } from '../../../utils/givenValues';
import { sceneElements } from '../../../utils/sceneElements';
import { number, text } from '../../aichat/tools/definitions/parameters';
import { HOW_TO_CLEAR } from '../../aichat/tools/withoutBlanks';
import { withoutWrapping } from '../../aichat/tools/withoutWrapping';
import { refuseWords } from '../../notes/refuseType';
import type { McpServices, McpTool } from '../types';
import { expectText } from './expectText';
import { readChanges } from './readChanges';
import { readSwitches } from './readSwitches';

const ID = number('笔记 ID');
const TEXTS = ['title', 'content', 'category'] as const;
/**
 * None of these is among the properties of update_note. They come in when a client hands back a
 * whole record, possibly as texts, and so go through readSwitches.
 */
const SWITCHES = ['is_pinned', 'is_favorite', 'is_deleted'] as const;
const CATEGORY_FILTER = text('按分类筛选');

export const NOTE_TOOLS: readonly McpTool[] = [
  {
    name: 'create_note',
    description: '创建新笔记',
    properties: {
      title: text('笔记标题'),
      content: text('笔记内容（支持 Markdown）'),
      category: text('笔记分类'),
      tags: text('标签（逗号分隔）'),
    },
    required: ['title', 'content'],
    run: giving(({ title, content, category, tags }: NewNote, { noteService }) => {
      // Only the fields named here reach the service. The texts are checked as they came, before
      // the content is rewritten, and the rewritten content then replaces the raw one because it
      // is spread last.
      const note = { title, content, category };
      expectText(note, TEXTS);
      const written = { content: textOf(withoutWrapping(content)), tags: textOf(partTags(tags)) };
      return noteService.createNote({ ...note, ...written });
    }),
  },
  {
    name: 'search_notes',
    asks: true,
    description: '搜索笔记',
    properties: {
      keyword: text('搜索关键词'),
      category: CATEGORY_FILTER,
      limit: number('返回结果数量限制（默认10）'),
    },
    required: ['keyword'],
    run: giving(({ keyword, category, limit }: NoteSearchOptions & { keyword: string }, { noteService }) => {
      expectText({ category }, ['category']);
      // The limit may come as text or not at all, and then falls back to 10.
      return noteService.searchNotes(keyword, { category, limit: wholeNumber(limit, { fallback: 10 }) });
    }),
  },
  {
    name: 'get_note',
    asks: true,
    description: '根据 ID 获取笔记详情',
    properties: { id: ID },
    required: ['id'],
    run: giving(({ id }: { id: number }, { noteService }) => noteService.getNoteById(id)),
  },
  {
    name: 'update_note',
    description: `更新笔记。${HOW_TO_CLEAR}`,
    properties: {
      id: ID,
      title: text('笔记标题'),
      content: text('笔记内容'),
      category: text('笔记分类'),
      tags: text('标签'),
    },
    required: ['id'],
    alsoReads: [...Object.keys(newNoteRow({}, '')), 'is_deleted', 'deleted_at', 'relevance'],
    run: updateNote,
  },
  {
    name: 'list_notes',
    asks: true,
    description: '列出所有笔记（分页）',
    properties: { page: number('页码（从1开始）'), pageSize: number('每页数量'), category: CATEGORY_FILTER },
    run: giving((args: { page?: number; pageSize?: number; category?: string }, { noteService }) => {
      expectText(args, ['category']);
      // Without arguments this gives the first page of 20 notes.
      return noteService.getNotes({
        page: wholeNumber(args.page, { fallback: 1 }),
        limit: wholeNumber(args.pageSize, { fallback: 20 }),
        category: args.category,
      });
    }),
  },
];

export const TAG_TOOLS: readonly McpTool[] = [
  {
    name: 'list_tags',
    asks: true,
    description: '列出所有标签',
    // Not wrapped by giving, as tags are no notes that a client could have read.
    run: (_args, { tagService }) => tagService.getAllTags(),
  },
  {
    name: 'get_notes_by_tag',
    asks: true,
    description: '根据标签获取笔记',
    properties: { tag: text('标签名称') },
    required: ['tag'],
    run: giving(async ({ tag }: { tag: string }, { noteService }) => {
      // The search looks for the word, and a hit need not carry it as a tag. So the hits are
      // filtered by their tags first and cut to 50 afterwards; the other way round, tagged notes
      // could be lost behind untagged ones.
      const answer = await noteService.searchNotes(tag, { limit: -1 });
      return answer.success ? { ...answer, data: answer.data?.filter(hasTag(tag)).slice(0, 50) } : answer;
    }),
  },
];

/** A tag stands for those below it as well, as in the list of notes. */
function hasTag(tag: string): (note: NoteRecord) => boolean {
  // The slash at the end of both sides keeps the match to whole levels. If the wanted tag is
  // "work", then "work/" and "work/plans/" begin with "work/", but "workshop/" does not. Both
  // sides are in lower case, so case makes no difference.
  const wanted = toTagSearch(tag).toLowerCase();
  return ({ tags }) =>
    parseTags(tags).some((name) => `${toTagSearch(name).toLowerCase()}/`.startsWith(`${wanted}/`));
}

/** Remembers what the client gets to read. */
function giving<Args extends object>(
  run: (args: Args, services: McpServices) => Promise<ResultEnvelope<Given>>,
): McpTool['run'] {
  return async (args: Args, services: McpServices, client: string) => {
    const answer = await run(args, services);
    // A failed answer or one without data leaves nothing to remember. The answer itself is passed
    // on unchanged.
    if (answer.success && answer.data) services.noteService.readNotes.remember(client, notesOf(answer.data));
    return answer;
  };
}

type Given = NoteRecord | readonly NoteRecord[] | NoteList;

function notesOf(data: Given): readonly NoteRecord[] {
  // Tells the three shapes apart by their keys: a page has notes, a single record has an id, and a
  // plain array has neither, so it is what remains.
  if ('notes' in data) return data.notes;
  return 'id' in data ? [data] : data;
}

async function updateNote(
  { id, ...given }: NoteChanges & { id: number },
  { noteService }: McpServices,
  client: string,
) {
  // The id was taken out in the parameters, so it does not count as a change. Otherwise a call
  // whose other fields are all blank would never be refused by readChanges.
  const changes: NoteChanges = readChanges(given);
  expectText(changes, TEXTS);
  if (changes.note_type !== undefined && !NOTE_TYPES.includes(changes.note_type)) {
    throw new Error(`note_type 只能是 ${NOTE_TYPES.join(' 或 ')}`);
  }
  let { content } = changes;
  // Content that holds drawing elements is written as given. Any other content needs the stored
  // note first, since the refusal, the unwrapping and the task links are all judged against the
  // old text.
  if (content !== undefined && !sceneElements(content)) {
    const found = await noteService.getNoteById(id);
    if (!found.success) return found;
    // Without a stored note there is nothing to refuse, and the old text counts as empty. The
    // update below then answers for the missing note.
    const refusal = found.data && refuseWords(found.data, { content });
    if (refusal) return { success: false, error: refusal };
    const stored = found.data?.content ?? '';
    content = keepTaskLinks(stored, textOf(withoutWrapping(content, stored))).content;
  }
  const program = { name: client, renamesTodos: true };
  // The order of the spreads matters: the reworked content replaces the raw one, and real booleans
  // replace switches that came as text.
  return noteService.updateNote(id, { ...changes, content, ...readSwitches(changes, SWITCHES), program });
}
