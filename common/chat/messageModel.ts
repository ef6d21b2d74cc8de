/*
 * Builds the messages of a conversation without empty fields, and reads their words, titles and
 * sources back out. Hints and failure notices are part of the reply's own text:
 * `formatAssistantCompletion` appends the hints, and `spokenText` later removes them by their
 * exact wording. A changed hint is therefore no longer recognised in replies that carry the old
 * one.
 */
import { cutText } from '../cutText';
import type { ContextPackage } from '../types/ai/contextPackage';
import type {
  AssistantMessage,
  ContextSource,
  DisplayMessage,
  MessageMetadata,
  StepNode,
  UserContent,
  UserMessage,
} from '../types/ai/conversation';

/** The whole of a reply that was stopped before its first word. */
export const STOPPED_TEXT = '已停止生成。';
/**
 * Two code points, the sign and the selector for its emoji form. Searches need both.
 */
export const WARNING_SIGN = '\u26a0\ufe0f';

/** What the program says under a reply. */
const HINTS = {
  omitsOldest: '对话已经超出模型一次能读的长度，这次回答没有带上最早的内容。换个话题时可以新建对话。',
  paused: '本轮已暂停，任务尚未完成。可以缩小范围后继续。',
  ownLimit: `${WARNING_SIGN} 回复达到当前最大 token 限制，可能未完整输出。可以在高级设置里调高最大输出长度，或发送“继续”。`,
  providerLimit: `${WARNING_SIGN} 回复达到模型或服务商的输出上限，可能未完整输出。可以发送“继续”让 AI 接着写。`,
} as const;

const TITLE_CHARS = 24;
const MEMORY_LABEL_CHARS = 18;
/** The full text of a step lives where the tool has put it. */
const SECTION_PERSIST_LIMIT = 400;

/**
 * Lets callers pass null for what they lack; the builders below leave it out.
 */
type Optional<Fields> = { readonly [Name in keyof Fields]?: Fields[Name] | null };

export function buildMessageMetadata(fields: Optional<MessageMetadata>): MessageMetadata {
  const { conversationId, noteId, source, requestId } = fields;
  return {
    ...(isGiven(conversationId) && { conversationId }),
    ...(isGiven(noteId) && { noteId }),
    ...(isGiven(source) && { source }),
    ...(isGiven(requestId) && { requestId }),
  };
}

export function createUserMessage({ content, metadata }: Omit<UserMessage, 'role'>): UserMessage {
  return { role: 'user', content, ...(hasFields(metadata) && { metadata }) };
}

type ReplyFields = Optional<
  Pick<
    AssistantMessage,
    'content' | 'actions' | 'toolCalls' | 'steps' | 'contextSources' | 'ending' | 'metadata'
  >
> & { readonly stopped?: boolean };

export function createAssistantMessage(fields: ReplyFields): AssistantMessage {
  const { content, actions, toolCalls, steps, contextSources, stopped, ending, metadata } = fields;
  // Cards on markers are dropped here, so a card survives only if it is also given in `actions`.
  return {
    role: 'assistant',
    content: content ?? '',
    ...(hasEntries(actions) && { actions }),
    ...(hasEntries(toolCalls) && { toolCalls: toolCalls.map(({ action: _card, ...marker }) => marker) }),
    ...(hasEntries(steps) && { steps }),
    ...(hasEntries(contextSources) && { contextSources }),
    ...(stopped === true && { stopped }),
    ...(isGiven(ending) && { ending }),
    ...(hasFields(metadata) && { metadata }),
  };
}

export function messageText(content: UserContent | null | undefined): string {
  // A part that is no text adds nothing, not even an empty line. A message of pictures alone gives
  // an empty string.
  if (!Array.isArray(content)) return String(content ?? '');
  return content.flatMap((part) => (part?.type === 'text' ? (part.text ?? '') : [])).join('\n');
}

/** What a reply says, without the notice of its failure or its stop, or the hints under it. */
export function spokenText({ content, ending, stopped }: AssistantMessage): string {
  // A failed reply is cut at its last notice: `一\n\n⚠️ 断了` gives `一`. If no notice is found, the
  // index of -1 is raised to 0 and the reply counts as wordless.
  if (ending !== 'failed') return stopped && content === STOPPED_TEXT ? '' : withoutHints(content);
  // The notice stands behind what had come until then, or in its place.
  return content.slice(0, Math.max(0, content.lastIndexOf(`\n\n${WARNING_SIGN} `)));
}

/** Whether there is more than a notice: words, cards, or the work of tools, from which the assistant can go on. */
export function isWorthKeeping(message: DisplayMessage): boolean {
  if (message.role !== 'assistant') return false;
  // Tool calls count even without words, while a reply of mere blanks does not.
  return spokenText(message).trim() !== '' || hasEntries(message.actions) || hasEntries(message.toolCalls);
}

export function titleFromMessages(messages: readonly DisplayMessage[], fallback = '新对话'): string {
  const content = messages.find((message) => message?.role === 'user')?.content;
  // Empty text ends here with the fallback. An empty list of parts passes, and is titled like a
  // picture.
  if (!content) return fallback;
  const text = messageText(content) || '[图片]';
  // Line breaks become spaces before the trim, so those at either end vanish. A `\r\n` pair gives
  // one space.
  return cutText(text.replace(/\r\n?|\n/g, ' ').trim(), TITLE_CHARS);
}

export function slimStepsForPersist(steps: readonly StepNode[]): readonly StepNode[] {
  const isLong = ({ content }: StepNode) => (content?.length ?? 0) > SECTION_PERSIST_LIMIT;
  // Returns the same list when nothing is too long, so callers can compare by identity.
  if (!steps.some(isLong)) return steps;
  return steps.map((step) =>
    isLong(step)
      ? { ...step, content: cutText(step.content ?? '', SECTION_PERSIST_LIMIT), contentTruncated: true }
      : step,
  );
}

export function getContextSources(contextPackage: ContextPackage | null | undefined): ContextSource[] {
  // Without a package all three are undefined, and the list stays empty.
  const { currentNote, relatedNotes, memories } = contextPackage ?? {};
  const sources: ContextSource[] = [];
  if (currentNote) {
    sources.push({
      type: 'currentNote',
      id: currentNote.id,
      label: `当前：${currentNote.title || '未命名'}`,
    });
  }
  for (const { id, title } of relatedNotes ?? []) {
    sources.push({ type: 'relatedNote', id, label: `相关：${title || '未命名'}` });
  }
  for (const { id, content } of memories ?? []) {
    sources.push({ type: 'memory', id, label: `记忆：${cutText(content ?? '', MEMORY_LABEL_CHARS)}` });
  }
  return sources;
}

interface TurnEnding {
  readonly success?: boolean;
  readonly taskStatus?: string;
  readonly truncated?: boolean;
  /** The model could not take in the whole conversation. */
  readonly omitsOldest?: boolean;
  /** The limit that cut the reply was the user's own. */
  readonly outputLimitApplied?: boolean;
}

/** Says under a reply what it lacks. */
export function formatAssistantCompletion(content: string, ending: TurnEnding | null | undefined): string {
  // The filter tests the type and not for emptiness. An empty reply thus stays in the list, and
  // its hint still follows a blank line, which `withoutHints` needs to find it.
  return [content, ending?.omitsOldest && HINTS.omitsOldest, hintAtEnd(ending)]
    .filter((part) => typeof part === 'string')
    .join('\n\n');
}

function hintAtEnd(ending: TurnEnding | null | undefined): string | undefined {
  // Comes first, so a paused task that was also cut gets this one hint.
  if (ending?.taskStatus === 'incomplete') return HINTS.paused;
  if (!ending?.truncated) return undefined;
  return ending.outputLimitApplied ? HINTS.ownLimit : HINTS.providerLimit;
}

function withoutHints(reply: string): string {
  // Removes the first occurrence of each hint together with the blank line before it, wherever it
  // stands, since two hints can follow one reply.
  return Object.values(HINTS).reduce((text, hint) => text.replace(`\n\n${hint}`, ''), reply);
}

function isGiven<Value>(value: Value | null | undefined): value is Value {
  // Unlike a test for truth, this keeps `0`, `false` and empty text.
  return value !== null && value !== undefined;
}

function hasEntries<Entry>(list: readonly Entry[] | null | undefined): list is readonly Entry[] {
  return isGiven(list) && list.length > 0;
}

function hasFields(metadata: MessageMetadata | null | undefined): metadata is MessageMetadata {
  return isGiven(metadata) && Object.keys(metadata).length > 0;
}
