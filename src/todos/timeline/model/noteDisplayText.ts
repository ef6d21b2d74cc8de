/*
 * Decides which title and body the bubble of a note shows. Whiteboards get a summary of their
 * scene; other notes get a preview without markup, from which placeholders for media and
 * repetitions of the title are taken out.
 */
import { startOfText } from '../../../../common/cutText';
import type { PageNote } from '../../../../common/types/notes/note';
import { hasMeaningfulTitle } from '../../../utils/notes/noteTitles';
import { timelinePreviewText } from './noteMedia';
import { summarizeWhiteboardContent } from './summarizeWhiteboardContent';
import { type DisplayText, hasMedia, type Media } from './timelineItem';

const MAX_BODY = 220;

/** What a bubble says of a note: nothing twice, and nothing that its media show anyway. */
export function noteDisplayText(note: PageNote, media: Media): DisplayText {
  const ownTitle = ownNoteTitle(note);
  if (note.note_type === 'whiteboard') {
    return { title: ownTitle || '画布笔记', ...summarizeWhiteboardContent(note.content) };
  }
  const preview = timelinePreviewText(note.content);
  const text = isMediaOnlyText(preview, media) ? '' : preview;
  // Tests the title before placeholders are removed, so a note with media can end up with neither
  // title nor body.
  if (!ownTitle && !text && !hasMedia(media)) return { title: '无标题笔记', body: '', fullBody: '' };

  const title = isMediaPlaceholderTitle(ownTitle, media) ? '' : ownTitle;
  const fullBody = title && repeatsTitle(text, title) ? '' : text;
  return {
    title,
    fullBody,
    body: fullBody.length > MAX_BODY ? `${startOfText(fullBody, MAX_BODY)}...` : fullBody,
  };
}

/** "" for a note that has none. */
export function ownNoteTitle(note: PageNote): string {
  const title = note.title.trim();
  return hasMeaningfulTitle({ title }) ? title : '';
}

function isMediaPlaceholderTitle(title: string, { audios, images, files }: Media): boolean {
  return (
    (audios.length > 0 && ['语音记录', '语音笔记', '[语音]'].includes(title)) ||
    (images.length > 0 && ['图片记录', '[图片]'].includes(title)) ||
    (files.length > 0 && /^(?:\[附件\] |附件\s*\d*$)/.test(title))
  );
}

function isMediaOnlyText(text: string, { audios, images, files }: Media): boolean {
  if (text === '[语音]') return audios.length > 0;
  if (text === '[图片]') return images.length > 0;
  // With several files the start of the text is enough; with one, the whole text must be its
  // label.
  return files.length > 1
    ? text.startsWith('[附件] ')
    : files.some(({ label }) => text === `[附件] ${label}`.trim());
}

function repeatsTitle(text: string, title: string): boolean {
  // For a title of 3 characters the first 19 of the text are compared first. The 16 more leave
  // room for a media label and blanks, which normalizing removes.
  const wanted = normalizeForCompare(title);
  // Its beginning tells that a long text is more than the title, and the rest needn't be read.
  const beginning = normalizeForCompare(text.slice(0, title.length + 16));
  return beginning.length <= wanted.length && normalizeForCompare(text) === wanted;
}

/**
 * Drops a label only at the very start, so "[图片] 湖" equals "湖".
 */
function normalizeForCompare(text: string): string {
  return text
    .replace(/^\[(?:附件|语音|图片)\]/, '')
    .replace(/\s+/g, ' ')
    .trim()
    .toLowerCase();
}
