/*
 * Answers the note calls of widgets: loosely typed params are converted to text, tags and a
 * bounded limit, go to the note service or its DAO, and come back as views with camel-case names.
 * List, get and create also hand the records to readNotes.remember under the caller's scope, while
 * update passes that scope on as the name of the writing program. A failed save surfaces as a
 * WidgetError, but a note that get cannot find is simply null.
 */
import { isRecord } from '../../../../common/isRecord';
import { parseTags } from '../../../../common/parseTags';
import type { NoteRecord } from '../../../../common/types/notes/note';
import type { ResultEnvelope } from '../../../../common/types/result';
import { findByGivenId, textOf, wholeNumber } from '../../../utils/givenValues';
import { jsonOrNothing } from '../../../utils/jsonOrNothing';
import type { NoteService } from '../../notes/NoteService';
import { orNotFound, WidgetError } from '../WidgetError';
import type { Params, WidgetCalls } from './types';

export const noteCalls: WidgetCalls = {
  'notes.list': {
    asks: 'data',
    permission: 'notes:read',
    run: async (params, { scopeId }, { noteService }) => {
      const notes = await listNotes(params, noteService);
      // What is remembered has to match what the widget receives: without withContent the content
      // is taken out of the records here, and out of the views again below.
      const given = params.withContent ? notes : notes.map(({ content: _content, ...note }) => note);
      noteService.readNotes.remember(scopeId, given);
      const views = notes.map(toNoteView);
      return params.withContent ? views : views.map(({ content: _content, ...view }) => view);
    },
  },
  'notes.get': {
    asks: 'data',
    permission: 'notes:read',
    run: ({ id }, { scopeId }, { noteService }) => {
      const note = findNote(id, noteService);
      if (!note) return null;
      noteService.readNotes.remember(scopeId, [note]);
      return toNoteView(note);
    },
  },
  'notes.create': {
    permission: 'notes:write',
    run: async ({ title, content, tags, category }, { scopeId }, { noteService }) => {
      // An empty category becomes 'default', so the note is not saved with a blank one.
      const answer = await noteService.createNote({
        title: textOf(title),
        content: textOf(content),
        tags: parseTags(tags),
        category: textOf(category) || 'default',
      });
      if (answer.success && answer.data) noteService.readNotes.remember(scopeId, [answer.data]);
      return toSavedView(answer, '创建笔记失败');
    },
  },
  'notes.update': {
    permission: 'notes:write',
    run: async ({ id, title, content }, { manifest, scopeId }, { noteService }) => {
      const note = orNotFound(findNote(id, noteService), '笔记不存在');
      // Only fields given as text are part of the change: { title: 5 } leaves the title alone,
      // while { title: '' } is text and is passed on as an empty title.
      const answer = await noteService.updateNote(note.id, {
        ...(typeof title === 'string' && { title }),
        ...(typeof content === 'string' && { content }),
        program: { name: scopeId, renamesTodos: manifest.permissions.includes('todos:write') },
      });
      // This throws on a failed save, so the choice below is made only for a note that was saved.
      const view = toSavedView(answer, '更新笔记失败');
      // A change of nothing would otherwise read every note.
      return manifest.permissions.includes('notes:read') ? view : { id: view.id, syncId: view.syncId };
    },
  },
};

/** How many notes a widget gets at once. */
export const LISTED_NOTES = { fallback: 50, max: 200 } as const;

async function listNotes(params: Params, notes: NoteService): Promise<readonly NoteRecord[]> {
  const limit = wholeNumber(params.limit, LISTED_NOTES);
  // Returns before the search below, so with source 'clip' only the limit counts; search, tag,
  // category and orderBy have no effect.
  if (params.source === 'clip') return notes.noteDAO.findClipped(limit);
  const answer = await notes.getNotes({
    limit,
    search: textOf(params.search),
    tags: params.tag ? [textOf(params.tag)] : null,
    category: textOf(params.category),
    sortBy: params.orderBy === 'created_at' ? 'created_at' : 'updated_at',
    pinnedFirst: false,
  });
  // A success without data is no failure and gives an empty list.
  if (!answer.success) throw new Error(answer.error);
  return answer.data?.notes ?? [];
}

function findNote(id: unknown, { noteDAO }: NoteService): NoteRecord | null {
  // The sync id is tried first, so it wins if the same value would also match another note's own
  // id.
  return noteDAO.findBySyncId(textOf(id)) ?? findByGivenId(noteDAO, id);
}

function toSavedView(answer: ResultEnvelope<NoteRecord>, fallback: string) {
  if (answer.success && answer.data) return toNoteView(answer.data);
  // Also reached by a success without data. The fallback stands in there, and for a failure whose
  // error text is empty.
  throw new WidgetError('SAVE_FAILED', (!answer.success && answer.error) || fallback);
}

function toNoteView(note: NoteRecord) {
  return {
    id: note.id,
    syncId: note.sync_id,
    title: note.title,
    content: note.content,
    tags: parseTags(note.tags),
    category: note.category,
    type: note.note_type || 'markdown',
    source: readSource(note.meta),
    createdAt: note.created_at,
    updatedAt: note.updated_at,
  };
}

/**
 * Gives null unless meta is an object with an object under source. Copying five named fields keeps
 * anything else stored there from reaching the widget.
 */
function readSource(metaText: string | null) {
  const meta = jsonOrNothing(metaText ?? '');
  if (!isRecord(meta) || !isRecord(meta.source)) return null;
  const { type, url, site, kind, clippedAt } = meta.source;
  return { type, url, site, kind, clippedAt };
}
