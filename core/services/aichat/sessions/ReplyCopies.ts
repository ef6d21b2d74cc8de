import { errorMessage } from '../../../../common/errorMessage';
import type { ActiveStream } from '../../../../common/types/ai/aiSession';
import { textBlock, textsOf } from '../../llm/messages';
import type { AgentMessage } from '../../llm/types';
import type { UnsentWordsFile } from '../../unsentWords/UnsentWordsFile';

/** A copy is written whole each time, and a long document can grow for minutes. */
const PAUSE_MS = 2000;

/** A reply as far as it had come. */
export interface ReplyCopy extends ActiveStream {
  readonly question: string;
  /** What the model would need to go on: the turn up to its last call of a tool, without the question. */
  readonly newMessages: readonly AgentMessage[];
  /** What it has said since. */
  readonly lastWords: string;
}

/** Keeps running replies on the disk. Those that a crash leaves behind are recorded at the next start. */
export class ReplyCopies {
  constructor(private readonly file: UnsentWordsFile) {}

  begin(stream: ActiveStream, question: string): GrowingCopy {
    return new GrowingCopy(stream, question, this.file);
  }

  /** Hands over what earlier runs have left. A copy stays for a later start unless `settle` answers that it may go. */
  recover(settle: (copy: ReplyCopy) => boolean): void {
    for (const { key, text } of this.file.getFormer()) {
      if (text === '') continue;
      try {
        if (settle(JSON.parse(text))) void remove(this.file, key);
      } catch (error) {
        console.error('未完成的回复无法恢复，保留到下次启动:', errorMessage(error));
      }
    }
  }
}

class GrowingCopy {
  private newMessages: readonly AgentMessage[] = [];
  /** How much of the text these messages hold. */
  private knownLength = 0;
  private revision = 0;
  private timer?: NodeJS.Timeout;

  constructor(
    private readonly stream: ActiveStream,
    private readonly question: string,
    private readonly file: UnsentWordsFile,
  ) {
    this.write();
  }

  writeSoon(): void {
    this.timer ??= setTimeout(() => this.write(), PAUSE_MS).unref();
  }

  addMessages([_question, ...newMessages]: readonly AgentMessage[]): void {
    this.newMessages = newMessages.map(withoutPictures);
    this.knownLength = this.stream.draft.streamContent.length;
    this.write();
  }

  /** Never fails: what has been recorded is not recorded again. */
  remove(): Promise<void> {
    clearTimeout(this.timer);
    return remove(this.file, this.stream.requestId);
  }

  private write(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const { question, newMessages } = this;
    const { conversationId, requestId, draft } = this.stream;
    const lastWords = draft.streamContent.slice(this.knownLength);
    const copy: ReplyCopy = { conversationId, requestId, draft, question, newMessages, lastWords };
    this.file
      .keep({ key: requestId, text: JSON.stringify(copy), at: this.revision++ })
      .catch((error) => console.warn('回复副本写入失败:', errorMessage(error)));
  }
}

async function remove(file: UnsentWordsFile, key: string): Promise<void> {
  try {
    await file.keep({ key, text: '', at: Number.MAX_SAFE_INTEGER });
  } catch (error) {
    console.warn('回复副本清理失败:', errorMessage(error));
  }
}

/** Transcripts are stored without them, too. */
function withoutPictures(message: AgentMessage): AgentMessage {
  return message.role === 'toolResult' ? { ...message, content: textsOf(message).map(textBlock) } : message;
}
