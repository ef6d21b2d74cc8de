/*
 * Asks the model for a title and tags for a note, and reduces its reply to what can be used. The
 * note and its tags go into one request; the reply is then searched for a JSON object, whose title
 * is shortened and whose tags are filtered against those that the note already has. Failures on
 * the way come back as an unsuccessful result.
 */
import { cutText } from '../../../../common/cutText';
import { errorMessage } from '../../../../common/errorMessage';
import { isRecord } from '../../../../common/isRecord';
import type { AnnotationRequest, ChatMessage, NoteAnnotation } from '../../../../common/types/ai/ai';
import type { ResultWith } from '../../../../common/types/result';
import { textOf } from '../../../utils/givenValues';
import type { Engine } from '../engine';
import { safeJsonParse } from '../utils/safeJsonParse';
import { generatePlainText } from './plainText';

/**
 * Bounds the request: below 30 characters nothing is asked, and the content and both tag lists are
 * cut to these lengths.
 */
const SENT = { leastChars: 30, chars: 4000, existingTags: 10, libraryTags: 60 } as const;
/**
 * Bounds the answer, whatever the model was asked to keep to. A longer title is cut, while a
 * longer tag is dropped.
 */
const KEPT = { titleChars: 30, tags: 5, tagChars: 12 } as const;

const INSTRUCTION =
  '你是笔记元数据助手。仅根据用户给出的笔记内容，输出一个简洁标题和最多 5 个高相关中文标签。严格只返回 JSON，不要任何解释、前后缀或代码块包裹。';

/**
 * Shared by the prompt and by readAnnotation, which recognises an echoed instruction by this very
 * text. Both have to change together.
 */
const TITLE_LIMIT = '不超过 18 字';
const RULES = [
  `请输出 JSON：{"title": "${TITLE_LIMIT}、概括主题、不要句号", "tags": ["最多 5 个，单词或短语，1~6 字，不带 #"]}`,
  '标签选择规则：优先复用「标签库」中语义贴切的现有标签；只有当库中没有合适标签时，才生成新的标签。tags 中不要重复「已有标签」。',
  '若已有标题非空且贴切，title 请保留为空字符串。',
];

/** Suggests a title and tags for a note. It writes nothing, and never throws. */
export async function autoAnnotate(
  note: AnnotationRequest,
  { aiService, logger }: Engine,
): Promise<ResultWith<{ readonly data: NoteAnnotation }>> {
  try {
    const content = textOf(note.content).trim();
    // The length counts after trimming. A short note is a success with nothing to suggest, and is
    // answered before any configuration is read.
    if (content.length < SENT.leastChars) return { success: true, data: { title: '', tags: [] } };

    const reply = await generatePlainText(aiService, writeRequest(note, content), { temperature: 0.2 });
    return { success: true, data: readAnnotation(reply.content, cleanTags(note.existingTags)) };
  } catch (error) {
    logger.warn('AI', 'autoAnnotate failed', errorMessage(error));
    return { success: false, error: errorMessage(error) || 'autoAnnotate failed' };
  }
}

function writeRequest(
  { title, existingTags, libraryTags }: AnnotationRequest,
  content: string,
): ChatMessage[] {
  // Blank entries are removed before the cut, so they do not use up places in the list.
  const existing = cleanTags(existingTags).slice(0, SENT.existingTags).join('、');
  const library = cleanTags(libraryTags).slice(0, SENT.libraryTags).join('、');
  const lines = [
    `当前标题：${title || '（空）'}`,
    `已有标签：${existing || '（无）'}`,
    `标签库（请优先从中复用贴切的标签，仅当库中确实没有合适项时才创造新标签）：${library || '（空）'}`,
    `笔记内容：\n${cutText(content, SENT.chars)}`,
    '',
    ...RULES,
  ];
  return [
    { role: 'system', content: INSTRUCTION },
    { role: 'user', content: lines.join('\n') },
  ];
}

/** Whatever stands around the object, a fence or a friendly word, is passed over. */
function readAnnotation(reply: string, existingTags: readonly string[]): NoteAnnotation {
  // Takes the text from the first "{" to the last "}". Without any brace the bounds are -1 and 0,
  // which gives an empty string and, in the end, an empty title and no tags.
  const parsed = safeJsonParse(reply.slice(reply.indexOf('{'), reply.lastIndexOf('}') + 1));
  const { title, tags } = isRecord(parsed) ? parsed : {};
  const text = typeof title === 'string' ? title.trim() : '';
  return {
    // Tiny models hand the instruction back. A single word of it may well be a title.
    title: text.startsWith(TITLE_LIMIT) ? '' : text.slice(0, KEPT.titleChars),
    tags: pickTags(cleanTags(tags), existingTags),
  };
}

/**
 * Compares without regard to case, and keeps the first spelling. With "Work" on the note, "##读书",
 * "work", "A", "a" gives "读书" and "A". The limit of five applies after filtering, so rejected tags
 * do not take a place.
 */
function pickTags(suggested: readonly string[], existingTags: readonly string[]): string[] {
  const taken = new Set(existingTags.map((tag) => tag.toLowerCase()));
  const picked: string[] = [];
  for (const entry of suggested) {
    const tag = entry.replace(/^#+/, '').trim();
    if (!tag || tag.length > KEPT.tagChars || taken.has(tag.toLowerCase())) continue;
    taken.add(tag.toLowerCase());
    picked.push(tag);
  }
  return picked.slice(0, KEPT.tags);
}

/**
 * Accepts anything, since the tags may come from a model: what is not an array counts as no tags.
 */
function cleanTags(tags: unknown): string[] {
  return Array.isArray(tags) ? tags.map((tag) => textOf(tag).trim()).filter(Boolean) : [];
}
