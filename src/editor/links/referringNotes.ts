/*
 * Collects the notes that refer to one title, each with a line of its text as proof. Both lists
 * take the same search: backlinks are the notes whose id is among the linking ones, unlinked
 * mentions are those that contain the title without being among them. The note itself is left out
 * of both, and both come back sorted by title.
 */
import { listWikiLinks, parseWikiLinkTarget } from '../../../common/markdown/wikiLinks';
import type { PageNote } from '../../../common/types/notes/note';
import { isSameTitle } from '../../markdown/links/findWikiTarget';
import { unlinkedMentionSnippet } from './mentions';
import { toPlainLine } from './previewLines';

/** A note that links to a title or names it. */
export interface ReferringNote {
  readonly id: PageNote['id'];
  readonly title: string;
  /** The line in which it does. */
  readonly snippet: string;
}

/** A note, and all the notes among which it stands. */
export interface ReferenceSearch {
  readonly noteTitle: string;
  readonly currentNoteId: PageNote['id'];
  readonly notes: readonly PageNote[];
  /** The notes that link to the title. */
  readonly linkingIds: ReadonlySet<PageNote['id']>;
}

const SHORTEST_TITLE = 2;
const MOST_MENTIONS = 50;

export function listBacklinks({ noteTitle, currentNoteId, notes, linkingIds }: ReferenceSearch) {
  const linking = notes.filter(({ id }) => id !== currentNoteId && linkingIds.has(id));
  return sortByTitle(linking.map((note) => describe(note, backlinkSnippet(note.content, noteTitle))));
}

export function listUnlinkedMentions({ noteTitle, currentNoteId, notes, linkingIds }: ReferenceSearch) {
  const wanted = noteTitle.trim().toLowerCase();
  // A title of one character would be found in nearly every note, so it has no mentions.
  if (wanted.length < SHORTEST_TITLE) return [];
  const found: ReferringNote[] = [];
  for (const note of notes) {
    const { id, content, note_type } = note;
    // The cheap test comes first, so that a snippet is looked for only in notes that contain the
    // title at all.
    if (note_type === 'whiteboard' || !content?.toLowerCase().includes(wanted)) continue;
    if (id === currentNoteId || linkingIds.has(id)) continue;
    const snippet = unlinkedMentionSnippet(content, noteTitle);
    // A note without a snippet doesn't count. `push` returns the new length, so the loop ends with
    // the fiftieth find: these are the first fifty in the order of `notes`, sorted only
    // afterwards.
    if (snippet && found.push(describe(note, snippet)) === MOST_MENTIONS) break;
  }
  return sortByTitle(found);
}

/** The first line that links to the title, as plain text. */
export function backlinkSnippet(content: string, title: string): string {
  const isTitle = (text: string) => isSameTitle(text, title);
  const linksToTitle = (line: string) =>
    listWikiLinks(line).some((link) => isTitle(parseWikiLinkTarget(link, isTitle).target));
  return toPlainLine(content.split('\n').find(linksToTitle) ?? '');
}

function describe({ id, title }: PageNote, snippet: string): ReferringNote {
  return { id, title: title || '(无标题)', snippet };
}

function sortByTitle(notes: readonly ReferringNote[]): readonly ReferringNote[] {
  // By number, "Note 2" stands before "Note 10".
  const { compare } = new Intl.Collator('zh-CN', { numeric: true });
  return notes.toSorted((one, other) => compare(one.title, other.title));
}
