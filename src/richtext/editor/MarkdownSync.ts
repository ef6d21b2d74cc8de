import type { Editor, EditorEvents } from '@tiptap/core';
import { isHistoryTransaction, redoDepth } from '@tiptap/pm/history';
import { createStore } from 'zustand/vanilla';
import { createLinkRenamer, type LinkRename } from '../../../common/markdown/renameLinks';
import { type TaskChange, writeTask } from '../../../common/markdown/taskLines';
import type { PastRename } from '../../markdown/history/TextHistory';
import {
  addStep,
  findRichText,
  leaveRichText,
  offerRichTextSteps,
  shareSteps,
} from '../../markdown/history/textHistories';
import { normalizeEditorMarkdown } from '../../markdown/normalise/normalizeEditorMarkdown';
import { type FlushOptions, finishBeforeSaving, registerEditorFlush } from '../../store/saving/saveBarrier';
import { notifyError } from '../../ui/notify/notify';
import { containsFunctionSource } from '../bridge/containsFunctionSource';
import { LoadedMarkdown } from '../bridge/LoadedMarkdown';
import { followTodosAgain, writeTaskInDocument } from '../todos/writeTaskInDocument';
import { uploadsOf } from '../uploads/Uploads';
import { renameLinksInDocument } from '../wikiLinks/renameLinksInDocument';
import { applyOutsideContent } from './applyOutsideContent';
import { followSelection } from './followSelection';
import { showState, writeState } from './leftState';
import { isNews, placeRename, settleRename } from './pastRenames';
import { Spellings } from './Spellings';
import { saveBeforeReplacing } from './saveBeforeReplacing';

const QUIET_MS = 120;
/** For typing that never pauses. With the time that a draft takes, a crash costs less than a second. */
const LONGEST_MS = 240;
/** Ahead of the hosts, which can save only what they were told. */
const BEFORE_HOSTS = -1;

type Timer = ReturnType<typeof setTimeout>;
type OnChange = (markdown: string) => void;

/** Keeps the document of an editor and the Markdown of its host in step, in both directions. */
export class MarkdownSync {
  /** `pendingRemote` is a text from outside that would replace what the user is writing. */
  readonly store = createStore<{ readonly pendingRemote: string | null }>(() => ({ pendingRemote: null }));
  onChange?: OnChange;
  onLateFiles?: (from: string, to: string) => void;
  onContentShown?: OnChange;
  onContentIgnored?: () => void;

  /** What the host is known to have. */
  private lastMarkdown: string;
  /** Edited since it was loaded, whether saved or not. */
  private isDirty = false;
  /** Edited since the user last came from another window, where they may have written the newer text themselves. */
  private isBeingWritten = false;
  /** The text that came last from outside. */
  private received: string;
  private spellings: Spellings;
  /** Undo can bring links and todos back from before them. */
  private renames: readonly PastRename[] = [];
  /** Edits that the host hasn't heard of. */
  private waiting?: { readonly onChange?: OnChange; readonly quiet: Timer; readonly longest: Timer };
  private incoming?: Timer;

  constructor(
    private readonly editor: Editor,
    loaded: LoadedMarkdown,
    readonly noteId: number | string | null,
  ) {
    this.lastMarkdown = loaded.text;
    this.received = loaded.text;
    this.spellings = this.begin(loaded);
    this.takeSteps();
  }

  /** Answers what to do before the editor goes away. */
  mount(): () => void {
    const flushAll = async ({ reason }: FlushOptions) => {
      await uploadsOf(this.editor).settle();
      this.flush();
      if (reason === 'close') this.leaveSteps();
    };
    const endSteps = offerRichTextSteps(this);
    const unregister = registerEditorFlush(flushAll, BEFORE_HOSTS, () => this.waiting !== undefined);
    this.editor.on('transaction', this.noteUndo);
    this.editor.on('update', this.noteEdit);
    window.addEventListener('blur', this.leaveSteps);
    return () => {
      this.leaveSteps();
      endSteps();
      window.removeEventListener('blur', this.leaveSteps);
      unregister();
      if (uploadsOf(this.editor).areRunning) void finishBeforeSaving(this.awaitLateFiles());
      else this.stopFollowing();
    };
  }

  private async awaitLateFiles(): Promise<void> {
    const { lastMarkdown: from } = this;
    this.onChange = undefined; // The text may be open in another editor by now.
    await uploadsOf(this.editor).settle();
    const to = this.getMarkdown();
    this.stopFollowing();
    if (to !== from) this.onLateFiles?.(from, to);
  }

  private stopFollowing(): void {
    this.cancelIncoming();
    this.editor.off('transaction', this.noteUndo);
    this.editor.off('update', this.noteEdit);
  }

  /** The host's text: an echo of what it was told, or a change from outside. */
  receive(content: string): void {
    if (content === this.lastMarkdown) return;
    // What was typed and taken out again is nothing to keep, unless it can come back into the note.
    const canRedo = this.noteId !== null && redoDepth(this.editor.state) > 0;
    const isEdited = this.isBeingWritten && (canRedo || this.lastMarkdown !== this.received);
    if (this.waiting || (isEdited && this.editor.isFocused)) {
      this.holdBack(content);
      return;
    }
    this.accept(content);
    // The views of nodes can't be drawn while the page itself is being drawn.
    this.incoming = setTimeout(() => this.load(content));
  }

  readonly applyRemote = async (): Promise<void> => {
    if (!(await saveBeforeReplacing())) return;
    const { pendingRemote } = this.store.getState();
    if (pendingRemote === null) return;
    this.accept(pendingRemote);
    this.load(pendingRemote);
    this.onChange?.(pendingRemote);
  };

  /** What stays in sight is what the note is to say, also when the user types no more. */
  readonly ignoreRemote = (): void => {
    this.store.setState({ pendingRemote: null });
    this.onContentIgnored?.();
    this.onChange?.(this.getMarkdown());
  };

  /** As a change from outside it would wait behind the banner, and the next key would bring the old links back. */
  renameLinks(rename: LinkRename): void {
    this.renames = [...this.renames, placeRename(this.editor.state, rename)];
    const change = createLinkRenamer(rename);
    this.received = change(this.received);
    // A block in which only a link changes keeps the rest of its spelling.
    this.spellings.rename(change);
    if ('reference' in rename) this.followTodo(rename);
    else if (this.isDirty) renameLinksInDocument(this.editor, change);
  }

  /** Also in a text without an edit: the tick may be followed by the step that lets the user take it back. */
  private followTodo(change: TaskChange): void {
    const isEdited = this.isDirty;
    writeTaskInDocument(this.editor, change, !isEdited);
    if (!isEdited) this.lastMarkdown = writeTask(this.lastMarkdown, change);
  }

  /** For the next editor of the text, and those of other windows. */
  readonly leaveSteps = (): void => {
    this.isBeingWritten = false;
    this.flush();
    if (this.isDirty) this.leaveState(normalizeEditorMarkdown(this.lastMarkdown));
    shareSteps(this.noteId);
  };

  /** Before another step comes from outside: the last one would become one with it where nothing was edited since. */
  readonly endStep = (): void => {
    this.leaveSteps();
    if (this.spellings.texts.length > 1 && !this.isDirty && this.incoming === undefined)
      this.leaveState(this.lastMarkdown);
  };

  private leaveState(text: string): void {
    const { noteId, renames: formerRenames } = this;
    const { texts: spellings, present: spelling } = this.spellings;
    const state = writeState(this.editor);
    if (state) leaveRichText(noteId, { text, spellings, spelling, state, formerRenames, renames: [] });
    else addStep(noteId, text);
  }

  /** Who comes from the window where they were made writes on where they click here. */
  readonly regainSteps = (): void => {
    const { view } = this.editor;
    const { state } = view;
    this.takeSteps();
    if (view.state !== state)
      view.dispatch(view.state.tr.setSelection(followSelection(state, view.state.doc)));
  };

  /** With the caret of who has left them. */
  private takeSteps(): void {
    const { noteId, editor, lastMarkdown } = this;
    const isFree = !this.isDirty && this.incoming === undefined;
    const steps = isFree ? findRichText(noteId, lastMarkdown) : undefined;
    if (!steps) return;
    if (steps.state === undefined) applyOutsideContent(editor, this.read(steps.text).doc);
    else showState(editor, steps.state);
    this.spellings = new Spellings(editor.schema, steps.spellings, steps.spelling);
    const renames = steps.renames.map((rename) => placeRename(editor.state, rename));
    this.renames = [...steps.formerRenames, ...renames];
    for (const rename of steps.renames) {
      if ('reference' in rename) writeTaskInDocument(editor, rename, true);
      else renameLinksInDocument(editor, createLinkRenamer(rename));
    }
    if (steps.text === lastMarkdown) return;
    const present = this.read(lastMarkdown);
    applyOutsideContent(editor, present.doc, this.spellings.add(present));
  }

  /** Tells the host of the edits that wait. */
  readonly flush = (): void => {
    const { waiting, lastMarkdown } = this;
    if (!waiting) return;
    const markdown = this.getMarkdown();
    if (markdown !== lastMarkdown) waiting.onChange?.(markdown);
  };

  getMarkdown(): string {
    this.stopWaiting();
    if (this.incoming === undefined) this.lastMarkdown = this.write() ?? this.lastMarkdown;
    return this.lastMarkdown;
  }

  /** There is no update where only the spelling is another one. */
  private readonly noteUndo = (event: EditorEvents['transaction']): void => {
    const { transaction } = event;
    const isRespelled = isHistoryTransaction(transaction) && this.spellings.follow(transaction);
    if (isRespelled && transaction.before.eq(this.editor.state.doc)) this.noteEdit(event);
  };

  private readonly noteEdit = ({ transaction }: EditorEvents['update']): void => {
    // What the editor adds to a mere click is no edit, but in an edited text it may belong to one.
    if (transaction.getMeta('wikiLinkRescan') || !(transaction.docChanged || this.isDirty)) return;
    this.isDirty = true;
    this.isBeingWritten ||= transaction.docChanged;
    const { state } = this.editor;
    const news = this.renames.filter((rename) => isNews(state, rename));
    this.renames = this.renames.map((rename) => settleRename(state, rename));
    if (isHistoryTransaction(transaction)) {
      this.renameRegained(transaction.before.textContent);
      followTodosAgain(this.editor, transaction, news);
    }
    if (this.incoming !== undefined) {
      this.cancelIncoming();
      this.store.setState({ pendingRemote: this.lastMarkdown });
    }
    clearTimeout(this.waiting?.quiet);
    this.waiting = {
      onChange: this.onChange,
      quiet: setTimeout(this.flush, QUIET_MS),
      longest: this.waiting?.longest ?? setTimeout(this.flush, LONGEST_MS),
    };
  };

  /** Those that stood there before are the user's: another note may have got the old title. */
  private renameRegained(before: string): void {
    const links = this.renames.filter((rename) => !('reference' in rename));
    const renames = links.map(createLinkRenamer).filter((rename) => rename(before) === before);
    for (const rename of renames) renameLinksInDocument(this.editor, rename);
  }

  private holdBack(content: string): void {
    this.store.setState({ pendingRemote: content });
    this.flush();
  }

  private accept(content: string): void {
    this.stopWaiting();
    this.cancelIncoming();
    this.lastMarkdown = content;
    this.isDirty = false;
    this.isBeingWritten = false;
    this.store.setState({ pendingRemote: null });
  }

  private begin(loaded: LoadedMarkdown): Spellings {
    return new Spellings(this.editor.schema, [loaded.text], 0, loaded);
  }

  private read(markdown: string): LoadedMarkdown {
    return new LoadedMarkdown(this.editor.schema, markdown);
  }

  private load(content: string): void {
    this.incoming = undefined;
    this.received = content;
    const loaded = this.read(content);
    applyOutsideContent(this.editor, loaded.doc);
    this.spellings = this.begin(loaded);
    this.regainSteps();
    this.onContentShown?.(content);
  }

  /** Nothing when the text has come out broken. */
  private write(): string | undefined {
    if (!this.isDirty) return this.lastMarkdown;
    const { doc } = this.editor.state;
    const markdown = this.spellings.write(doc);
    // The first test spares nearly every note the gathering of its whole text.
    if (!markdown.includes('native code') || !containsFunctionSource(doc.textContent, markdown))
      return markdown;
    console.error('[WYSIWYGEditor] 序列化结果含函数源码，已拒绝保存', markdown.slice(0, 500));
    notifyError('编辑器保存出错，已阻止写入，原内容未改动。请把这篇笔记的内容反馈给我们');
    return undefined;
  }

  private stopWaiting(): void {
    clearTimeout(this.waiting?.quiet);
    clearTimeout(this.waiting?.longest);
    this.waiting = undefined;
  }

  private cancelIncoming(): void {
    clearTimeout(this.incoming);
    this.incoming = undefined;
  }
}
