import { createStore } from 'zustand';
import { errorMessage } from '../../../common/errorMessage';
import type { UserContent } from '../../../common/types/ai/conversation';
import { followWaitingWords, keepWaitingWords, questionIn, readWaitingWords } from '../../store/waitingWords';
import { putCaretAtEnd } from '../../utils/dom/putCaretAtEnd';
import {
  type ChatAttachment,
  MAX_CHAT_ATTACHMENTS,
  MAX_CHAT_IMAGE_BYTES,
  readChatAttachment,
  readPicture,
} from '../attachments/chatAttachments';
import type { SessionOptions } from '../session/sessionOptions';
import type { AiChatSession } from '../session/useAiChatSession';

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

export const MAX_CHAT_IMAGES = 4;
export const CONFIRM_PLACEHOLDER = '回复「好的」即可确认，或说说要改哪里…';

const EMPTY = { text: '', attachments: [], error: '' } as const;

/** Time for the field to take its text, or to be enabled again. */
const FOCUS_DELAY_MS = 30;

/** The message that is being written. It stands apart from the conversation, so that a key draws nothing but the field. */
export class Composer {
  readonly store = createStore<ComposerState>(() => ({ ...EMPTY, isReading: false }));
  readonly field: { current: HTMLTextAreaElement | null } = { current: null };
  /** Counts the conversations: files that were read for an earlier one are dropped. */
  private generation = 0;

  constructor(private place: Place) {
    this.store.setState({ text: readWaitingWords(questionIn(place)) });
    this.store.subscribe(({ text }, before) => {
      if (text !== before.text) keepWaitingWords(questionIn(this.place), text);
    });
  }

  /** Each opening draws the field anew, and the caret would stand before the unsent words. */
  readonly takeField = (field: HTMLTextAreaElement | null): void => {
    this.field.current = field;
    putCaretAtEnd(field);
  };

  readonly setText = (text: string): void => this.store.setState({ text });

  /** For the user to complete and send. */
  readonly offer = (text: string): void => {
    this.setText(text);
    this.focusAtEnd();
  };

  readonly revise = (): void => {
    const { text } = this.store.getState();
    this.offer(text.trim() ? text : '改一下：');
  };

  /** After a reply. Who has meanwhile gone on writing elsewhere is left there. */
  readonly takeFocusBack = (): void => {
    setTimeout(() => {
      if (!document.activeElement?.matches(':read-write')) this.field.current?.focus();
    }, FOCUS_DELAY_MS);
  };

  readonly clear = (): void => this.store.setState(EMPTY);

  /** The assistant's other face, or another window, may show the same conversation. Answers how to end it. */
  readonly follow = (place: Place): (() => void) => {
    const read = () => this.turnTo(place);
    read();
    return followWaitingWords(read);
  };

  /** What was not sent waits in its conversation, or goes along into the one that begins where it stands. */
  readonly turnTo = (place: Place): void => {
    const { conversationId, noteId } = this.place;
    const waiting = readWaitingWords(questionIn(place));
    if (place.conversationId === conversationId && place.noteId === noteId) {
      this.setText(waiting);
      return;
    }
    const begins = conversationId === null && place.noteId === noteId;
    const texts = begins ? [waiting, readWaitingWords(questionIn(this.place))] : [waiting];
    const text = texts.filter(Boolean).join('\n');
    if (begins) keepWaitingWords(questionIn(this.place), '');
    keepWaitingWords(questionIn(place), text);
    this.place = place;
    this.generation += 1;
    this.store.setState({ ...EMPTY, isReading: false, text });
  };

  readonly remove = (id: string): void =>
    this.store.setState(({ attachments }) => ({
      attachments: attachments.filter((other) => other.id !== id),
    }));

  sendDraft(
    send: Send,
    toContent: (text: string, attachments: readonly ChatAttachment[]) => UserContent,
  ): void {
    const draft = this.store.getState();
    if (draft.isReading || isEmpty(draft)) return;
    const text = draft.text.trim();
    const content = draft.attachments.length > 0 ? toContent(text, draft.attachments) : text;
    void send({ text, content, onReturned: () => this.putBack(draft) });
  }

  /** Sends a given text and leaves the draft. While files are being read it only takes the draft's place. */
  sendPrompt(send: Send, prompt: string, ownText = prompt): void {
    const draft = this.store.getState();
    if (draft.isReading) {
      this.setText(prompt);
      return;
    }
    const onReturned = () => this.putBack({ text: prompt, attachments: [] });
    void send({ text: ownText.trim(), content: prompt.trim(), onReturned });
    // Whatever is sent clears the field, where the prompt itself may have waited.
    if (draft.text !== prompt) this.putBack(draft);
  }

  /** Takes pictures and text files as far as there is room, and tells what it could not take. */
  async addFiles(files: readonly File[], options: { readonly visionEnabled: boolean }): Promise<void> {
    if (files.length === 0) return;
    const { isReading, attachments } = this.store.getState();
    if (isReading) return this.store.setState({ error: '正在读取附件，请稍后再添加' });

    const { generation } = this;
    const room = Math.max(0, MAX_CHAT_ATTACHMENTS - attachments.length);
    const errors = files.length > room ? [`最多添加 ${MAX_CHAT_ATTACHMENTS} 个附件`] : [];
    const read: ChatAttachment[] = [];
    this.store.setState({ isReading: true, error: '' });
    for (const file of files.slice(0, room)) {
      try {
        read.push(await readChatAttachment(file, options));
      } catch (error) {
        errors.push(errorMessage(error));
      }
    }
    if (generation !== this.generation) return;
    this.append(read, MAX_CHAT_ATTACHMENTS);
    this.store.setState({ isReading: false, error: errors.join('；') });
  }

  /** Takes pictures only, and passes over the rest in silence. */
  async addPictures(files: readonly File[]): Promise<void> {
    const { generation } = this;
    const pictures = files.filter(
      ({ type, size }) => type.startsWith('image/') && size <= MAX_CHAT_IMAGE_BYTES,
    );
    const read = await Promise.all(pictures.map(readPicture)).catch(() => []);
    if (generation === this.generation) this.append(read, MAX_CHAT_IMAGES);
  }

  private append(added: readonly ChatAttachment[], most: number): void {
    this.store.setState(({ attachments }) => ({ attachments: [...attachments, ...added].slice(0, most) }));
  }

  private putBack({ text, attachments }: Draft): void {
    if (isEmpty(this.store.getState())) this.store.setState({ text, attachments });
  }

  private focusAtEnd(): void {
    setTimeout(() => {
      this.field.current?.focus();
      putCaretAtEnd(this.field.current);
    }, FOCUS_DELAY_MS);
  }
}

export function isEmpty({ text, attachments }: Draft): boolean {
  return text.trim() === '' && attachments.length === 0;
}
