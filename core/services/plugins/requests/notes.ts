/*
 * Answers plugins' requests about notes, through the note service or, for findById and create,
 * with the DAO. Payload fields are narrowed before use, and each note leaves through sanitizeNote,
 * which holds back its content from plugins without notes:read:full. Notes that a plugin asked for
 * or made are also remembered under its program name. An update carries the same name, so that the
 * service can tell whose change it is.
 */
import { fieldsOf, isRecord } from '../../../../common/isRecord';
import {
  NOTE_TYPES,
  type NoteChanges,
  type NoteListOptions,
  type NoteRecord,
} from '../../../../common/types/notes/note';
import { findByGivenId } from '../../../utils/givenValues';
import type { Caller, Fields, Scope } from './types';
import {
  givenBoolean,
  givenText,
  numberOf,
  oneOf,
  programOf,
  required,
  sortOrderOf,
  textOf,
  textsOf,
  unwrapServiceResponse,
} from './values';

export const noteServiceOf = ({ services }: Caller) =>
  required(services.noteService, 'NoteService 服务不可用');
const noteDAOOf = ({ services }: Caller) => required(services.noteDAO, 'NoteDAO 服务不可用');

export const notes: Scope = {
  unknownAction: '未知的笔记 RPC 动作',
  actions: {
    list: {
      permission: 'notes:read',
      run: async (options, caller) => {
        const list = unwrapServiceResponse(
          await noteServiceOf(caller).getNotes(readListOptions(options)),
          '获取笔记列表失败',
        );
        // When the service gives no data, the plugin still gets an empty list, with null for the
        // pagination.
        return {
          notes: list?.notes.map((note) => giveNote(note, caller)) ?? [],
          pagination: list?.pagination ?? null,
        };
      },
    },
    getRandom: {
      permission: 'notes:read',
      run: async (_payload, caller) =>
        giveNote(
          unwrapServiceResponse(await noteServiceOf(caller).getRandomNote(), '获取随机笔记失败'),
          caller,
        ),
    },
    findById: {
      permission: 'notes:read',
      run: ({ id }, caller) => giveNote(findByGivenId(noteDAOOf(caller), id), caller),
    },
    create: {
      permission: 'notes:write',
      run: (payload, caller) => {
        console.log('[PluginManager] 收到创建笔记请求', payload);
        // The service would give a note without a category another one.
        const note = noteDAOOf(caller).create({
          title: textOf(payload.title).trim(),
          content: textOf(payload.content),
          category: textOf(payload.category),
          tags: textOf(payload.tags),
          note_type: oneOf(payload.note_type, NOTE_TYPES),
        });
        // The note was stored by the DAO and not by the service, so the event is raised here.
        // Without it, listeners of the service would not hear of the note.
        noteServiceOf(caller).emit('note-created', note);
        return { success: true, data: giveNote(note, caller) };
      },
    },
    update: {
      permission: 'notes:write',
      run: async ({ id, data }, caller) => {
        console.log('[PluginManager] 收到更新笔记请求', { id, data });
        const answer = await noteServiceOf(caller).updateNote(numberOf(id) ?? 0, {
          ...readChanges(fieldsOf(data)),
          program: {
            name: programOf(caller),
            renamesTodos: Boolean(caller.plugin.state.permissions['todos:write']),
          },
        });
        return { success: true, data: sanitizeNote(unwrapServiceResponse(answer, '更新笔记失败'), caller) };
      },
    },
    delete: {
      permission: 'notes:write',
      run: async ({ id }, caller) => {
        console.log('[PluginManager] 收到删除笔记请求', { id });
        unwrapServiceResponse(await noteServiceOf(caller).deleteNote(numberOf(id) ?? 0), '删除笔记失败');
        return { success: true };
      },
    },
  },
};

/**
 * Also used by the filter action of the search scope, so a field added here can be used in both
 * places.
 */
export function readListOptions(options: Fields): NoteListOptions {
  return {
    page: numberOf(options.page),
    limit: numberOf(options.limit),
    category: givenText(options.category),
    tags: textsOf(options.tags),
    search: givenText(options.search),
    sortBy: oneOf(options.sortBy, ['updated_at', 'created_at', 'title']),
    sortOrder: sortOrderOf(options.sortOrder),
    includeDeleted: givenBoolean(options.includeDeleted),
    pinnedFirst: givenBoolean(options.pinnedFirst),
  };
}

/**
 * created_at and meta are taken apart because they come in more than one form. A numeric
 * created_at stays a number, and a meta of null is passed on as null, whereas a null content
 * counts as not sent and leaves the text alone.
 */
function readChanges({ created_at, meta, ...data }: Fields): NoteChanges {
  return {
    title: givenText(data.title),
    content: givenText(data.content),
    tags: givenText(data.tags),
    category: givenText(data.category),
    note_type: oneOf(data.note_type, NOTE_TYPES),
    created_at: typeof created_at === 'number' ? created_at : givenText(created_at),
    is_pinned: givenBoolean(data.is_pinned),
    is_favorite: givenBoolean(data.is_favorite),
    is_deleted: givenBoolean(data.is_deleted),
    meta: meta === null || isRecord(meta) ? meta : givenText(meta),
  };
}

/** For one that the plugin has asked for, or made. The answer to a change tells it nothing that it goes on from. */
function giveNote(note: NoteRecord | null | undefined, caller: Caller) {
  const given = sanitizeNote(note, caller);
  if (note && given) {
    // Only what the plugin was shown may be remembered. With the content in the answer that is the
    // whole note, otherwise the outline, so that content it never saw doesn't count as read.
    const known = 'content' in given ? note : given;
    caller.services.noteService?.readNotes.remember(programOf(caller), [known]);
  }
  return given;
}

/**
 * Fields are copied by name, so a new column of the record stays hidden until it is added here. A
 * missing note gives null.
 */
function sanitizeNote(note: NoteRecord | null | undefined, caller: Caller) {
  if (!note) return null;
  const { id, title, tags, updated_at, created_at, category } = note;
  const outline = { id, title, tags, updated_at, created_at, category };
  if (!caller.plugin.state.permissions['notes:read:full']) return outline;
  return { ...outline, content: note.content, favorited: note.is_favorite, deleted: note.is_deleted };
}
