import { isRecord } from '../../../../common/isRecord';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { textOf } from '../../../utils/givenValues';
import { isEnabledSetting } from '../../../utils/isEnabledSetting';
import { textsOf, toolCallsOf } from '../../llm/messages';
import type { AgentMessage } from '../../llm/types';
import { withoutWrapping } from '../tools/withoutWrapping';
import { safeJsonParse } from '../utils/safeJsonParse';
import { timedId } from '../utils/timedId';

const DRAFT_TTL_MS = 6 * 60 * 60 * 1000;
const SHOWN_HEADINGS = 30;

interface DocumentDraft {
  readonly title: string;
  readonly parts: readonly string[];
  readonly updatedAt: number;
}

interface DocumentState {
  readonly id: string;
  readonly title: string;
  readonly content: string;
  /** What has just been added. */
  readonly part: string;
  readonly parts: number;
  /** Without white space. */
  readonly chars: number;
  readonly headings: readonly string[];
  readonly isFinished: boolean;
}

/** Documents too long for one reply, which the model writes part by part. */
export class DocumentDrafts {
  private readonly drafts = new Map<string, DocumentDraft>();

  /** A call that fails leaves its draft as it was. One from before a restart is put together again from the transcript. */
  append(
    args: ToolArguments,
    transcript: readonly AgentMessage[] = [],
  ): DocumentState | { readonly error: string } {
    const now = Date.now();
    for (const [id, { updatedAt }] of this.drafts) if (now - updatedAt > DRAFT_TTL_MS) this.drafts.delete(id);

    const part = textOf(withoutWrapping(args.content)).trim();
    if (!part) return { error: 'content 不能为空' };
    const id = textOf(args.doc_id || `doc_${timedId(now)}`);
    const draft = args.doc_id
      ? (this.drafts.get(id) ?? readDraft(id, transcript))
      : { title: textOf(args.title).trim(), parts: [] };
    if (!draft) return { error: `找不到文档 ${id}（可能已保存或超过 6 小时未续写）；请不带 doc_id 重新开始` };
    const { title } = draft;
    if (!title) return { error: '开新文档时需要 title' };

    const parts = [...draft.parts, part];
    const isFinished = isEnabledSetting(args.finished);
    if (isFinished) this.drafts.delete(id);
    else this.drafts.set(id, { title, parts, updatedAt: now });

    const content = parts.join('\n\n');
    return { id, title, content, part, parts: parts.length, ...measure(content), isFinished };
  }
}

/** Null when it is whole already. */
function readDraft(id: string, transcript: readonly AgentMessage[]): Omit<DocumentDraft, 'updatedAt'> | null {
  // Some servers count their calls anew in each reply, so a result belongs to the latest of that id.
  const calls = new Map<string, ToolArguments>();
  const written: ToolArguments[] = [];
  for (const message of transcript) {
    for (const call of toolCallsOf(message)) calls.set(call.id, call.arguments);
    if (message.role !== 'toolResult') continue;
    const answer = safeJsonParse(textsOf(message).join('\n'));
    const args = calls.get(message.toolCallId);
    if (args && isRecord(answer) && answer.doc_id === id) written.push(args);
  }
  if (written.length === 0 || written.some(({ finished }) => isEnabledSetting(finished))) return null;
  return {
    title: textOf(written[0]?.title).trim(),
    parts: written.map(({ content }) => textOf(withoutWrapping(content)).trim()),
  };
}

function measure(text: string): Pick<DocumentState, 'chars' | 'headings'> {
  const headings = text.match(/^#{1,3} .+$/gm) ?? [];
  return { chars: text.replace(/\s/g, '').length, headings: headings.slice(-SHOWN_HEADINGS) };
}
