import { createStore } from 'zustand';
import { errorMessage } from '../../../common/errorMessage';
import { followWaitingWords, keepWaitingWords, questionIn, readWaitingWords } from '../../store/waitingWords';
import { putCaretAtEnd } from '../../utils/dom/putCaretAtEnd';
import {
  buildAttachmentContent,
  type ChatAttachment,
  MAX_CHAT_ATTACHMENTS,
  readChatAttachment,
} from '../attachments/chatAttachments';
import type { SessionOptions } from '../session/sessionOptions';
import type { AiChatSession } from '../session/useAiChatSession';
import { canReadPictures } from './useVisionFlag';

interface Draft {
  readonly text: string;
  readonly attachments: readonly ChatAttachment[];
}

type Place = Pick<SessionOptions, 'conversationId' | 'noteId'>;

interface ComposerState extends Draft {
  readonly isReading: boolean;
  readonly error: string;
}

type Send = AiChatSession['send'];

export const CONFIRM_PLACEHOLDER = '回复「好的」即可确认，或说说要改哪里…';

const EMPTY = { text: '', attachments: [], error: '' } as const;

/** Time for the field to take its text. */
const FOCUS_DELAY_MS = 30;

/** The message that is being written. It stands apart from the conversation, so that a key draws nothing but the field. */
export class Composer {
  readonly store = createStore<ComposerState>(() => ({ ...EMPTY, isReading: false }));
  readonly field: { current: HTMLTextAreaElement | null } = { current: null };
  /** Counts the conversations: files that were read for an earlier one are dropped. */
  private generation = 0;
  private offered = { own: '', whole: '' };
  /** The files of unsent questions, by place. They are too big to wait for the next start, as the words do. */
  private readonly waitingFiles = new Map<string, readonly ChatAttachment[]>();

  constructor(private place: Place) {
    this.store.setState({ text: readWaitingWords(questionIn(place)) });
  }

  /** Each opening draws the field anew, and the caret would stand before the unsent words. */
  readonly takeField = (field: HTMLTextAreaElement | null): void => {
    this.field.current = field;
    putCaretAtEnd(field);
  };

  readonly setText = (text: string): void => {
    this.store.setState({ text });
    keepWaitingWords(questionIn(this.place), text);
  };

  /** For the user to complete and send. It takes the place of an earlier offer, and stands behind their own words. */
  readonly offer = (text: string): void => {
    const { text: typed } = this.store.getState();
    const own = typed === this.offered.whole ? this.offered.own : typed.trim() && typed;
    const whole = text.startsWith(own) ? text : joinTexts(own, text);
    this.offered = { own, whole };
    this.setText(whole);
    this.focusAtEnd();
  };

  /** For the user's own words and files from another field. What stands here stays. */
  readonly takeOver = async (text: string, files: readonly File[]): Promise<void> => {
    this.setText(joinTexts(this.store.getState().text.trim(), text));
    this.focusAtEnd();
    await this.addFiles(files, { visionEnabled: await canReadPictures() });
  };

  readonly revise = (): void => {
    const { text } = this.store.getState();
    this.offer(text.trim() ? text : '改一下：');
  };

  /** After a reply, or when its page is shown again. Who has meanwhile gone on elsewhere is left there, to write or to draw. */
  readonly takeFocusBack = (): void => {
    const before = document.activeElement;
    setTimeout(() => {
      const now = document.activeElement;
      if (now?.matches('body, main') || (now === before && now?.matches('button')))
        this.field.current?.focus();
    }, FOCUS_DELAY_MS);
  };

  readonly clear = (): void => {
    this.store.setState(EMPTY);
    this.setText('');
    this.setFiles([]);
  };

  /** The assistant's other face, or another window, may show the same conversation. Answers how to end it. */
  readonly follow = (place: Place): (() => void) => {
    this.turnTo(place);
    return followWaitingWords(this.readText);
  };

  /** What was not sent waits in its conversation, or goes along into the one that begins where it stands. */
  readonly turnTo = (place: Place): void => {
    const { conversationId, noteId } = this.place;
    if (place.conversationId === conversationId && place.noteId === noteId) {
      this.readText();
      return;
    }
    const waiting = this.readDraft(questionIn(place));
    const begins = conversationId === null && place.noteId === noteId;
    const left = begins ? this.readDraft(questionIn(this.place)) : EMPTY;
    if (left.text) this.setText('');
    if (left.attachments.length > 0) this.setFiles([]);
    this.place = place;
    this.generation += 1;
    this.store.setState({ ...EMPTY, isReading: false, ...waiting });
    // Another window may have taken them along already.
    if (left.text && left.text !== waiting.text) this.setText(joinTexts(waiting.text, left.text));
    if (left.attachments.length > 0) this.setFiles([...waiting.attachments, ...left.attachments]);
  };

  readonly remove = (id: string): void =>
    this.setFiles(this.store.getState().attachments.filter((other) => other.id !== id));

  sendDraft(send: Send): void {
    const draft = this.store.getState();
    if (draft.isReading || isEmpty(draft)) return;
    const text = draft.text.trim();
    const content = draft.attachments.length > 0 ? buildAttachmentContent(text, draft.attachments) : text;
    void send({ text, content, onReturned: (conversationId) => this.takeBack(draft, conversationId) });
  }

  /** Sends a given text and leaves the draft. While files are being read it is only offered. */
  sendPrompt(send: Send, prompt: string, ownText = prompt): void {
    const draft = this.store.getState();
    if (draft.isReading) {
      this.offer(prompt);
      return;
    }
    const onReturned = (conversationId: string) =>
      this.takeBack({ text: prompt, attachments: [] }, conversationId);
    void send({ text: ownText.trim(), content: prompt.trim(), onReturned });
    // Whatever is sent clears the field, where the prompt itself may have waited.
    if (draft.text === prompt || !isEmpty(this.store.getState())) return;
    this.setFiles(draft.attachments);
    this.setText(draft.text);
  }

  /** Takes pictures and text files as far as there is room, and tells what it could not take. */
  async addFiles(files: readonly File[], options: { readonly visionEnabled: boolean }): Promise<void> {
    if (files.length === 0) return;
    const { isReading, attachments } = this.store.getState();
    if (isReading) return this.store.setState({ error: '正在读取附件，请稍后再添加' });

    const { generation } = this;
    const room = MAX_CHAT_ATTACHMENTS - attachments.length;
    const errors: string[] = [];
    const read: ChatAttachment[] = [];
    this.store.setState({ isReading: true, error: '' });
    for (const file of files) {
      if (read.length >= room) {
        errors.unshift(`最多添加 ${MAX_CHAT_ATTACHMENTS} 个附件`);
        break;
      }
      try {
        read.push(await readChatAttachment(file, options));
      } catch (error) {
        errors.push(errorMessage(error));
      }
    }
    if (generation !== this.generation) return;
    this.setFiles([...this.store.getState().attachments, ...read]);
    this.store.setState({ isReading: false, error: [...new Set(errors)].join('；') });
  }

  /** Never written back: by the time it is heard, more may have been typed where it comes from. */
  private readonly readText = (): void => {
    const text = readWaitingWords(questionIn(this.place));
    if (text !== this.store.getState().text) this.store.setState({ text });
  };

  private readDraft(question: string): Draft {
    return { text: readWaitingWords(question), attachments: this.waitingFiles.get(question) ?? [] };
  }

  private setFiles(attachments: readonly ChatAttachment[]): void {
    this.store.setState({ attachments });
    this.waitingFiles.set(questionIn(this.place), attachments);
  }

  /** What was not recorded stands in its conversation again, before what has been typed there since. */
  private takeBack({ text, attachments }: Draft, conversationId: string): void {
    const place = questionIn({ conversationId });
    const now = this.readDraft(place);
    const all = { text: joinTexts(text, now.text), attachments: [...attachments, ...now.attachments] };
    keepWaitingWords(place, all.text);
    this.waitingFiles.set(place, all.attachments);
    if (place === questionIn(this.place)) this.store.setState(all);
  }

  private focusAtEnd(): void {
    setTimeout(() => {
      this.field.current?.focus();
      putCaretAtEnd(this.field.current);
    }, FOCUS_DELAY_MS);
  }
}

function joinTexts(...texts: readonly string[]): string {
  return texts.filter(Boolean).join('\n');
}

export function isEmpty({ text, attachments }: Draft): boolean {
  return text.trim() === '' && attachments.length === 0;
}
