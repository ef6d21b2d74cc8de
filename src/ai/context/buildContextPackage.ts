import type { ContextMemory, ContextNote, ContextPackage } from '../../../common/types/ai/contextPackage';
import type { PageNote } from '../../../common/types/notes/note';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { findNoteById } from '../../utils/notes/noteLookup';
import { joinTags } from '../../utils/notes/tags';
import { ageLabels } from './ages';
import { noteContextText } from './contextText';
import { findUrgentTodos } from './contextTodos';
import type { ContextScope } from './detectContextScope';
import { memoryContextItems } from './memoryContextItems';
import { findRelatedNotes, type RelatedNotesQuery } from './relatedNotes';

interface ContextMaterial extends Omit<RelatedNotesQuery, 'limit'> {
  readonly todos?: readonly TodoRecord[];
  readonly memories?: readonly ContextMemory[];
  readonly contextEnabled?: Partial<ContextScope['contextEnabled']>;
}

export function buildContextPackage(material: ContextMaterial): ContextPackage {
  const { notes, todos, selectedNoteId, query, contextEnabled: enabled = {} } = material;
  const note = enabled.currentNote ? findNoteById(notes, selectedNoteId) : null;
  const relatedNotes = enabled.relatedNotes ? findRelatedNotes({ notes, selectedNoteId, query }) : [];
  const todayTodos = enabled.todos === false ? [] : findUrgentTodos({ todos });
  const memories = enabled.memories ? memoryContextItems(material.memories) : [];
  // Spreading null or false adds nothing, so an empty part leaves no key behind, not even one that
  // holds undefined.
  return {
    ...(note && { currentNote: toContextNote(note) }),
    ...(relatedNotes.length > 0 && { relatedNotes }),
    ...(todayTodos.length > 0 && { todayTodos }),
    ...(memories.length > 0 && { memories }),
  };
}

function toContextNote(note: PageNote): ContextNote {
  return {
    id: note.id,
    title: note.title,
    note_type: note.note_type ?? 'markdown',
    tags: joinTags(note.tags),
    content: noteContextText(note),
    updated_at: note.updated_at,
    created_at: note.created_at,
    ...ageLabels(note),
  };
}
