/*
 * Asks a chat model for key points and tags for a stored note and writes both back in a single
 * update. The note is read twice: first for the text that the model gets, then again after the
 * answers, so that the summary goes into whatever the note holds by then. Digests of the second
 * reading accompany the update as its base. A missing note or an empty result ends the work
 * silently, while a refused update is thrown.
 */
import { parseTags } from '../../../common/parseTags';
import { textDigest } from '../../../common/textDigest';
import type { NoteRecord } from '../../../common/types/notes/note';
import { TagDAO } from '../../dao/TagDAO';
import { removeImages } from './ClipImages';
import { mergeTags } from './readClip';
import type { ClipChat, ClipDependencies } from './types';

const SENT = { chars: 12_000, libraryTags: 60 } as const;
const SUMMARY = { textsLongerThan: 300, mostPoints: 6 } as const;
const INSTRUCTION =
  '你是阅读助手。请用简体中文列出这篇文章的 3 到 5 条要点，每条一行，以“- ”开头，不超过 40 字。除要点外不要输出任何内容。';

/** Adds a summary and tags to a clipped note. Without a model to ask, it does nothing. */
export async function enrichWithAI(
  noteId: number,
  wanted: { readonly summary: boolean; readonly tags: boolean },
  { noteService, aiService, getChatService, broadcast }: ClipDependencies,
): Promise<void> {
  const chat = getChatService?.();
  const config = await aiService?.getConfig();
  if (!chat || !config?.success || !config.data.enabled || !config.data.apiKey) return;
  const note = noteService.noteDAO.findById(noteId);
  if (!note) return;

  const text = removeImages(note.content).slice(0, SENT.chars);
  const points = wanted.summary ? await summarize(chat, note, text) : [];
  const tags = wanted.tags ? await suggestTags(chat, note, text, new TagDAO(noteService.dbManager)) : [];

  await noteService.dbManager.whenWritable(() => undefined);
  // The user may have written meanwhile, so nothing may wait between this reading and the update.
  const current = noteService.noteDAO.findById(noteId);
  // The note may have been deleted while the model was at work.
  if (!current || points.length + tags.length === 0) return;
  // Each field is named only if there is something to add, so an empty answer for tags leaves the
  // tags out of the update instead of emptying them.
  const answer = await noteService.updateNote(noteId, {
    ...(points.length > 0 && { content: insertSummary(current.content, points) }),
    ...(tags.length > 0 && { tags: addTags(parseTags(current.tags), tags).join(',') }),
    base: [current.content, current.tags].map(textDigest),
  });
  if (!answer.success) throw new Error(answer.error);
  if (answer.data) broadcast?.('ai:notes-changed', [answer.data]);
}

async function summarize(chat: ClipChat, { title }: NoteRecord, text: string): Promise<string[]> {
  // A text of exactly 300 characters still gets no summary.
  if (text.length <= SUMMARY.textsLongerThan) return [];
  const { content } = await chat._generatePlainText(
    [
      { role: 'system', content: INSTRUCTION },
      { role: 'user', content: `标题：${title}\n\n${text}` },
    ],
    { temperature: 0.2, bypassTokenLimit: true },
  );
  // Lines without a bullet, such as an introduction, are dropped: "- 甲" gives "甲", while "要点如下："
  // gives nothing.
  const points = content.split('\n').flatMap((line) => /^[-*•]\s*(.+)/.exec(line.trim())?.[1] ?? []);
  return points.slice(0, SUMMARY.mostPoints);
}

async function suggestTags(chat: ClipChat, note: NoteRecord, content: string, library: TagDAO) {
  const answer = await chat.autoAnnotate({
    title: note.title,
    content,
    existingTags: parseTags(note.tags),
    libraryTags: library.findAll({ limit: SENT.libraryTags }).map(({ name }) => name),
  });
  return answer.success ? answer.data.tags : [];
}

/** The limit holds for what is added: it takes no tag away that the user has given. */
function addTags(own: readonly string[], suggested: readonly string[]): readonly string[] {
  // The user's tags come first and whole. Of the merged list only suggestions that are not yet
  // among them are appended, so nothing is doubled.
  return [
    ...own,
    ...mergeTags(own, suggested).filter((tag) => suggested.includes(tag) && !own.includes(tag)),
  ];
}

/** Below the line that names the source. */
function insertSummary(content: string, points: readonly string[]): string {
  const callout = ['> [!abstract] AI 摘要', ...points.map((point) => `> - ${point}`)].join('\n');
  // In "> 来源\n\n正文" the first blank line is at 4: the callout goes behind those four characters,
  // and the rest brings its own blank line along. Without a blank line, or with one at the very
  // start, the callout opens the note.
  const end = content.indexOf('\n\n');
  return end > 0 ? `${content.slice(0, end)}\n\n${callout}${content.slice(end)}` : `${callout}\n\n${content}`;
}
