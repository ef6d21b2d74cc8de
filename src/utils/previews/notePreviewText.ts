/*
 * Turns the content of a note into the few words that stand for it. Markdown goes through the
 * stripper whole, while a whiteboard is parsed, freed of deleted elements and summed up by its
 * texts, or by a count when it has none. Unreadable content ends as an empty list, so the caller
 * gets the bare label and no exception.
 */
import { startOfText } from '../../../common/cutText';
import type { NoteType } from '../../../common/types/notes/note';
import { writtenText } from '../../../common/writtenText';
import { parseWhiteboardContent } from '../whiteboards/whiteboardContent';
import { stripMarkdownToPreviewText } from './previewText';

const MAX_SUMMARY = 100;

/** The whole text of a Markdown note, or what a whiteboard has to say. */
export type NotePreview = { readonly text: string } | { readonly whiteboard: string };

export function notePreviewText(
  content: string | null | undefined,
  noteType: NoteType | null | undefined,
): NotePreview {
  if (noteType !== 'whiteboard') return { text: stripMarkdownToPreviewText(content) };
  return { whiteboard: summariseWhiteboard(content) };
}

function summariseWhiteboard(content: string | null | undefined): string {
  // A list may hold null, which would break the reading of `isDeleted`.
  const elements = readElements(content).filter((element) => element && !element.isDeleted);
  const texts = elements
    .map((element) => (element.type === 'text' ? stripMarkdownToPreviewText(writtenText(element)) : ''))
    .filter((text) => text !== '');
  // Cut after joining, so the blanks between the texts count towards the limit.
  if (texts.length > 0) return startOfText(texts.join(' '), MAX_SUMMARY);
  return elements.length > 0 ? `画布笔记 · ${elements.length} 个元素` : '画布笔记';
}

function readElements(content: string | null | undefined) {
  try {
    return parseWhiteboardContent(content).elements;
  } catch {
    return []; // A list still shows the note; its editor tells what is wrong.
  }
}
