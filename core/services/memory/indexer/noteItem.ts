/*
 * Describes a note to the indexer. Hash, words and metadata are ready at once, while the text is
 * made only when toText is called, since a long note needs a summary.
 */
import { parseTags } from '../../../../common/parseTags';
import type { NoteRecord } from '../../../../common/types/notes/note';
import { hashOf, type IndexItem, parseDbTime } from './IndexItem';
import { toPlainText } from './plainText';
import { extractWhiteboardKnowledge } from './whiteboardKnowledge';

const SETTLE_MS = 10 * 60_000;
const SUMMARIZE_MIN_LENGTH = 200;

type Summarize = (text: string) => Promise<string>;

export function noteItem(note: NoteRecord, summarize: Summarize): IndexItem {
  // Tags count in the hash but not in the words: new tags make the note a changed one, yet it is
  // still recognised by its words.
  return {
    kind: 'note',
    id: note.id,
    createdAt: note.created_at,
    updatedAt: note.updated_at,
    hash: hashOf([note.title, note.content, note.tags]),
    words: [note.title, note.content],
    metadata: {
      note_type: note.note_type || 'markdown',
      title: note.title ?? '',
      tags: parseTags(note.tags),
    },
    isSettling: parseDbTime(note.updated_at) > Date.now() - SETTLE_MS,
    toText: () => noteToMemoryText(note, summarize),
  };
}

async function noteToMemoryText(note: NoteRecord, summarize: Summarize): Promise<string> {
  if (note.note_type === 'whiteboard') {
    const knowledge = extractWhiteboardKnowledge(note.content);
    // An empty result stays empty. With the title added, a whiteboard without texts would look
    // worth remembering.
    return knowledge && withTitle(note, knowledge);
  }
  const text = toPlainText(note.content);
  // The length is taken without markup: 199 characters are kept as they are, 200 are summarised.
  return withTitle(note, text.length >= SUMMARIZE_MIN_LENGTH ? await summarize(text) : text);
}

function withTitle(note: NoteRecord, body: string): string {
  const title = (note.title ?? '').trim();
  // Every text starts with an empty title, so an untitled note gets no blank first line.
  return body.startsWith(title) ? body : `${title}\n${body}`;
}
