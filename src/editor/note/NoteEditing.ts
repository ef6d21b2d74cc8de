import { createStore } from 'zustand/vanilla';
import { errorMessage } from '../../../common/errorMessage';
import { createLinkRenamer, isKeptIn, type LinkRename } from '../../../common/markdown/renameLinks';
import { pickFollowed } from '../../../common/markdown/taskLines';
import { formatTags, parseTags } from '../../../common/parseTags';
import type { NoteChanges, NoteType, PageNote } from '../../../common/types/notes/note';
import type { Way } from '../../markdown/history/TextHistory';
import {
  addStep,
  beginSteps,
  endRichTextStep,
  goStep,
  shareSteps,
  writeWithWayBack,
} from '../../markdown/history/textHistories';
import { normalizeEditorMarkdown } from '../../markdown/normalise/normalizeEditorMarkdown';
import { onLinkRename } from '../../store/main/notes/renameNotices';
import { AutoSave } from '../../store/saving/AutoSave';
import type { NoteWindow } from '../../store/saving/NoteWindow';
import { backgroundSaves, saveQueue } from '../../store/saving/pageSaves';
import { flushEditorSaves, registerEditorFlush } from '../../store/saving/saveBarrier';
import { isRefused } from '../../store/saving/saveOutcome';
import { TextBase } from '../../store/saving/TextBase';
import { wordUnderWay } from '../../store/saving/wordUnderWay';
import { notifyFailure } from '../../ui/notify/notify';
import { debugLogger } from '../../utils/debugLogger';
import { pause } from '../../utils/time/pause';
import { type EditorEdit, type EditorState, NO_NOTE, readNote, readUnsaved } from './editorState';
import { LinkRenames } from './LinkRenames';

type NoteId = PageNote['id'];

const PACE = { quietMs: 1500, longestMs: 5000 };
const BEFORE_AUTOSAVE = -0.5;
const TRIES = 3;
const PAUSE_MS = 1000;
const SAVE_FAILED = '保存失败，请重试';

/** An editor that tells of its edits only after a while. */
interface LateTyping {
  readonly noteId: NoteId;
  /** Makes it tell of them now. */
  readonly handOver: () => void;
  readonly renameLinks: (rename: LinkRename) => void;
  /** Told of a text from outside before it comes, for an editor that decides by itself what it shows. */
  readonly holdBack?: (content: string) => void;
  /** Told that the user has agreed to the text that comes next. */
  readonly makeWay?: () => void;
  /** Told of where a step of the user's leads, which it shows also if that is the text held back. */
  readonly letThrough?: (content: string) => void;
  /** What it shows. Nothing while it is loading. */
  readonly readText: () => string | undefined;
}

/** The fields that differ from the note, with the number of the last edit of each. Only these are the user's to write. */
type TypedFields = Map<keyof EditorEdit, number>;

const ALL_FIELDS: ReadonlySet<keyof EditorEdit> = new Set(['title', 'content', 'tags']);

interface Save {
  readonly changes: NoteChanges;
  /** How many edits there had been. */
  readonly edits: number;
  readonly typed: TypedFields;
  readonly base: TextBase;
}

/** Holds the text of the note that an editor shows, and sees to it that all of it is saved. */
export class NoteEditing {
  readonly store = createStore<EditorState>(() => NO_NOTE);
  private readonly autoSave = new AutoSave(
    { save: () => this.save(), readChange: () => this.readChange() },
    PACE,
  );
  private readonly linkRenames: LinkRenames;
  private edits = 0;
  private typed: TypedFields = new Map();
  private base = new TextBase('');
  private typing?: LateTyping;

  constructor(
    readonly notes: NoteWindow,
    /** Told when a save has failed for good. */
    private readonly reportFailure: (error: unknown) => void,
  ) {
    this.linkRenames = new LinkRenames(notes);
  }

  /** Answers what to do when the editor closes. */
  mount(): () => void {
    const endAutoSave = this.autoSave.mount();
    const endRenames = this.linkRenames.mount();
    const endNotices = onLinkRename((rename) => this.renameLinks(rename));
    const endClosing = registerEditorFlush(
      ({ reason }) => reason === 'close' && this.keepShownText(),
      BEFORE_AUTOSAVE,
    );
    return () => {
      endClosing();
      this.leaveNote('关闭编辑器时');
      this.store.setState(NO_NOTE);
      endAutoSave();
      endRenames();
      endNotices();
    };
  }

  /** Its edits are fetched before the note is left, saved or replaced, until the answered function is called. */
  followTyping(typing: LateTyping): () => void {
    this.typing = typing;
    return () => {
      if (this.typing !== typing) return;
      this.keepShownText();
      this.typing = undefined;
      // What comes in its place may show also a text that it has held back.
      this.base.noteShown(this.store.getState().content);
    };
  }

  /** Shows the note, or takes in what others have changed in it. */
  show(note: PageNote | undefined): void {
    const { noteId } = this.store.getState();
    if (note?.id !== (noteId ?? undefined)) this.open(note);
    else if (note) this.takeIn(note);
  }

  /** What the assistant has made of the note can be undone like the user's own steps: they have agreed to it. */
  showAssistants(note: PageNote): void {
    this.typing?.handOver();
    const { noteId, noteType } = this.store.getState();
    const isText = noteType !== 'whiteboard' && note.note_type !== 'whiteboard';
    if (note.id === noteId && isText && !this.typed.has('content')) {
      this.endStep();
      endRichTextStep(note.id);
      this.typing?.makeWay?.();
      addStep(note.id, note.content ?? '');
    }
    this.show(note);
  }

  /** Gives up what is typed for what is stored. The text given up waits in its draft for the next start. */
  reset(note: PageNote): void {
    this.typing?.handOver();
    this.autoSave.releaseText();
    this.typed = new Map();
    this.offerBase(note.content ?? '');
    this.noteFiling(note);
    this.store.setState(readNote(note));
    this.beginSteps();
  }

  /** The editor has taken in another text than it was writing. Undo stops before what others have written. */
  noteShown(content: string): void {
    this.base.noteShown(content);
    const { noteId } = this.store.getState();
    if (noteId !== null) beginSteps(noteId, content);
  }

  /** The user has said no to the text from outside that was held back. Their next edit replaces it. */
  readonly ignoreOffered = (): void => this.base.decline();

  /** No step is what an input method has written so far, nor what the rich-text editor tells, which has its own. */
  edit(edit: EditorEdit, isStep = true): void {
    const { noteId, title } = this.store.getState();
    if (noteId === null) return;
    this.edits += 1;
    this.noteTyped(edit);
    if (edit.content !== undefined && isStep) addStep(noteId, edit.content);
    this.store.setState({ ...edit, isDirty: true });
    this.autoSave.debouncedSave();
    if (edit.title !== undefined) this.linkRenames.follow(noteId, title);
  }

  /** For an edit that is told late: it must never get into another note. */
  editNote(noteId: NoteId, edit: EditorEdit, isStep?: boolean): void {
    if (noteId === this.store.getState().noteId) this.edit(edit, isStep);
  }

  /** For what comes into a text only after its editor has gone. The user may have gone on there in another one. */
  writeLeftNote(noteId: NoteId, from: string, to: string): void {
    const { notes } = this;
    const isAsStored = () => notes.findNote(noteId)?.content === from;
    const write = () => {
      const change = {
        from: isAsStored() ? from : normalizeEditorMarkdown(from),
        to: normalizeEditorMarkdown(to),
      };
      return writeWithWayBack(notes, noteId, change);
    };
    saveQueue
      .add(noteId, write)
      .catch((error) => notifyFailure(error, '图片没保存上', () => this.writeLeftNote(noteId, from, to)));
  }

  /** Saves when the user asks for it. A note without an edit isn't written. */
  async saveByHand(): Promise<void> {
    try {
      await this.saveEdits();
      await flushEditorSaves();
      this.store.setState({ saveError: null });
    } catch (error) {
      this.store.setState({ saveError: errorMessage(error) || '保存失败' });
      throw error;
    }
  }

  readonly forgetFailure = (): void => this.store.setState({ saveError: null });

  /** The note as a save of everything would write it now. */
  readChanges() {
    this.typing?.handOver();
    return this.toChanges(this.store.getState());
  }

  /** The note is stored in another type. No save of the old one may follow; text typed meanwhile waits in its draft. */
  takeConverted(noteType: NoteType, content: string): void {
    this.typing?.handOver();
    this.autoSave.releaseText();
    this.typed = new Map();
    this.base.moveTo(content);
    this.store.setState({ noteType, content, isDirty: false });
    this.beginSteps();
  }

  async saveEdits(): Promise<void> {
    this.typing?.handOver();
    if (this.store.getState().isDirty) await this.autoSave.saveNow();
  }

  /** A note without an edit takes the new links in like any other change. */
  private renameLinks(change: LinkRename): void {
    if (isKeptIn(this.store.getState().noteId, change)) return;
    const rename = createLinkRenamer(change);
    this.typing?.renameLinks(change);
    this.typing?.handOver();
    const { content, noteType, isDirty } = this.store.getState();
    const renamed = noteType === 'whiteboard' ? content : rename(content);
    const followed = 'reference' in change ? createLinkRenamer(pickFollowed(renamed, change)) : rename;
    this.base.renameLinks(followed);
    if (renamed === content) return;
    if (isDirty) this.edit({ content: renamed });
    // It is about to be stored. Whoever types on before must not bring the old links back.
    else this.store.setState({ content: renamed });
  }

  private noteTyped(edit: EditorEdit): void {
    if (edit.title !== undefined) this.typed.set('title', this.edits);
    if (edit.content !== undefined) this.typed.set('content', this.edits);
    if (edit.tags !== undefined) this.typed.set('tags', this.edits);
  }

  /** What the user types wins: the next save writes it over the other change. */
  private takeIn(note: PageNote): void {
    const word = wordUnderWay();
    if (word) {
      // Its letters would be parted from those that are still to come.
      void word.then(() => this.takeInLater(note.id));
      return;
    }
    this.typing?.handOver();
    this.noteFiling(note);
    const changes = this.findChanges(note);
    if (Object.keys(changes).length === 0) return;
    // All is saved. What the editor shows behind its banner would be saved again and again.
    if (this.typed.size === 0) this.autoSave.releaseText();
    if (changes.content !== undefined) this.offerBase(note.content ?? '');
    this.store.setState({ ...changes, lastSaved: readNote(note).lastSaved });
    // What the source goes on showing keeps its steps.
    const isHeld = this.typing?.holdBack && this.typing.readText() !== undefined;
    if (changes.content !== undefined && !isHeld) this.beginSteps();
  }

  private takeInLater(id: NoteId): void {
    const note = this.notes.findNote(id);
    if (note && this.store.getState().noteId === id) this.takeIn(note);
  }

  private open(note: PageNote | undefined): void {
    this.leaveNote('切换笔记时');
    this.typed = new Map();
    if (!note) {
      this.store.setState(NO_NOTE);
      return;
    }
    const unsaved = backgroundSaves.takeBack(note.id);
    const edit = unsaved && readUnsaved(unsaved.latest.getUpdates());
    if (edit) this.noteTyped(edit);
    this.store.setState({ ...readNote(note), ...(edit && { ...edit, isDirty: true }) });
    this.beginSteps();
    this.base = unsaved?.base ?? new TextBase(note.content ?? '');
    this.noteFiling(note);
    if (unsaved) this.autoSave.adoptText(unsaved);
  }

  /** Typed fields go on from what was there before. */
  private noteFiling({ title, tags }: PageNote): void {
    this.base.noteFiling({
      ...(!this.typed.has('title') && { title: title ?? '' }),
      ...(!this.typed.has('tags') && { tags: formatTags(tags) }),
    });
  }

  /** Behind its banner, the rich-text editor goes on showing another text than the stored one. */
  private offerBase(stored: string): void {
    this.typing?.holdBack?.(stored);
    const shown = this.typing?.readText();
    if (shown === undefined || shown === stored) this.base.moveTo(stored);
    else this.base.offer(stored);
  }

  private beginSteps(): void {
    const { noteId, noteType, content } = this.store.getState();
    if (noteId !== null && noteType !== 'whiteboard') beginSteps(noteId, content);
  }

  /** What an input method has written in the source is a step once its word is whole. */
  readonly endWord = (): void => {
    const { noteId, content } = this.store.getState();
    if (noteId !== null) addStep(noteId, content);
  };

  /** Takes a step back in the source, or forth again. Answers whether there was one. */
  takeStep(way: Way): boolean {
    const { noteId } = this.store.getState();
    if (noteId === null) return false;
    this.takeShownText();
    this.endWord(); // Its end may not have been told.
    const content = goStep(noteId, way);
    if (content === undefined) return false;
    this.typing?.letThrough?.(content);
    this.edit({ content });
    return true;
  }

  /** With the text as it is stored, by which it is known again. */
  private endStep(): void {
    const state = this.store.getState();
    const { content } = this.toChanges(state, new Set(['content']));
    if (state.noteId !== null && content !== undefined) addStep(state.noteId, content);
  }

  private leaveNote(occasion: string): void {
    this.typing?.handOver();
    this.keepShownText();
    this.endStep();
    const text = this.autoSave.releaseText();
    if (!text) return;
    shareSteps(text.noteId);
    const names = { logAs: `[NoteEditor] ${occasion}保存失败:`, untitled: '上一篇笔记' };
    backgroundSaves.saveUnwatched(text, this.notes, names);
  }

  /** What others have changed in fields in which nothing typed waits. */
  private findChanges(note: PageNote): Partial<EditorState> {
    const { typed } = this;
    const { title, content, tags, noteType } = this.store.getState();
    const stored = readNote(note);
    const isOtherText = () =>
      stored.noteType !== noteType ||
      (noteType === 'markdown' &&
        note.content !== content &&
        note.content !== normalizeEditorMarkdown(content));
    return {
      ...(!typed.has('title') && stored.title !== title.trim() && { title: stored.title }),
      ...(!typed.has('tags') &&
        formatTags(note.tags) !== formatTags(parseTags(tags)) && { tags: stored.tags }),
      ...(!typed.has('content') && isOtherText() && { content: stored.content, noteType: stored.noteType }),
    };
  }

  private readChange() {
    const state = this.store.getState();
    const { typed, base } = this;
    const fields = new Set(typed.keys());
    return state.noteId === null
      ? undefined
      : { noteId: state.noteId, base, buildUpdates: () => this.toChanges(state, fields) };
  }

  private toChanges({ noteId, title, content, tags, noteType }: EditorState, fields = ALL_FIELDS) {
    const isAsStored = noteId !== null && this.notes.findNote(noteId)?.content === content;
    const toText = () => (isAsStored ? content : normalizeEditorMarkdown(content));
    return {
      ...(fields.has('title') && { title: title.trim() }),
      ...(fields.has('tags') && { tags: formatTags(parseTags(tags)) }),
      // The scene of a whiteboard belongs to the drawing.
      ...(fields.has('content') && noteType !== 'whiteboard' && { content: toText() }),
      ...(fields.has('content') && { note_type: noteType }),
    };
  }

  /** Who goes elsewhere without an answer to the banner keeps what was in sight. The other text becomes a version. */
  private keepShownText(): void {
    if (this.base.isHeldBack(this.store.getState().content)) this.takeShownText();
  }

  /** What is saved is what the user sees, also when a change from outside was turned down. */
  private takeShownText(): void {
    const { typing } = this;
    const content = typing?.readText();
    if (typing && content !== undefined && content !== this.store.getState().content) {
      this.editNote(typing.noteId, { content }, false);
    }
  }

  private save(): Promise<void> | undefined {
    this.takeShownText();
    const state = this.store.getState();
    const { noteId } = state;
    if (noteId === null) return undefined;
    const { edits, typed, base } = this;
    if (typed.size === 0) return undefined;
    const changes = this.toChanges(state, new Set(typed.keys()));
    return saveQueue.add(noteId, () => this.write(noteId, { changes, edits, typed, base }));
  }

  /** The note may have left the editor meanwhile; its text is written all the same. */
  private async write(noteId: NoteId, { changes, edits, typed, base }: Save): Promise<void> {
    const show = (state: Partial<EditorState>) => {
      if (this.store.getState().noteId === noteId) this.store.setState(state);
    };
    show({ isSaving: true });
    if (changes.content !== undefined) shareSteps(noteId);
    try {
      const saved = await this.tryToWrite(noteId, changes, base);
      const lastSaved = saved?.updated_at ?? saved?.created_at;
      for (const [field, edit] of typed) if (edit <= edits) typed.delete(field);
      show({
        saveError: null,
        ...(lastSaved && { lastSaved }),
        ...(edits === this.edits && { isDirty: false }),
      });
      if (saved && base.isJoined && this.store.getState().noteId === noteId) this.takeIn(saved);
    } catch (error) {
      show({ saveError: errorMessage(error) || SAVE_FAILED });
      // It is tried again and again, and told once. Whoever saves a note that was left tells of it, too.
      const isShown = this.store.getState().noteId === noteId;
      if (isShown && !saveQueue.hasFailed(noteId)) this.reportFailure(error);
      throw error;
    } finally {
      show({ isSaving: false });
    }
  }

  private async tryToWrite(
    noteId: NoteId,
    changes: NoteChanges,
    base: TextBase,
  ): Promise<PageNote | undefined> {
    for (let attempt = 1; ; attempt += 1) {
      try {
        await base.save(this.notes, noteId, changes, SAVE_FAILED);
        debugLogger.log('[NoteEditor] 自动保存成功');
        return this.notes.findNote(noteId);
      } catch (error) {
        console.error(`[NoteEditor] 自动保存失败 (尝试 ${attempt}/${TRIES}):`, error);
        if (attempt === TRIES) console.error('[NoteEditor] 保存失败，已达最大重试次数');
        if (attempt === TRIES || isRefused(error)) throw error;
        await pause(PAUSE_MS);
      }
    }
  }
}
