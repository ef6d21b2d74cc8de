import { createStore } from 'zustand/vanilla';
import { errorMessage } from '../../../common/errorMessage';
import { formatTags, parseTags } from '../../../common/parseTags';
import type { NoteChanges, NoteType, PageNote } from '../../../common/types/notes/note';
import { normalizeEditorMarkdown } from '../../markdown/normalise/normalizeEditorMarkdown';
import { createLinkRenamer, type LinkRenamer } from '../../store/main/notes/renameLinks';
import { type LinkRename, onLinkRename } from '../../store/main/notes/renameNotices';
import { AutoSave } from '../../store/saving/AutoSave';
import type { NoteWindow } from '../../store/saving/NoteWindow';
import { backgroundSaves, saveQueue } from '../../store/saving/pageSaves';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { isRefused } from '../../store/saving/saveOutcome';
import { TextBase } from '../../store/saving/TextBase';
import type { UnsavedText } from '../../store/saving/UnsavedText';
import { notifyWithAction } from '../../ui/notify/notify';
import { debugLogger } from '../../utils/debugLogger';
import { pause } from '../../utils/time/pause';
import { type EditorEdit, type EditorState, NO_NOTE, readNote, readUnsaved } from './editorState';
import { LinkRenames } from './LinkRenames';

type NoteId = PageNote['id'];

const PACE = { quietMs: 1500, longestMs: 5000 };
const TRIES = 3;
const PAUSE_MS = 1000;
const SAVE_FAILED = '保存失败，请重试';

/** An editor that tells of its edits only after a while. */
interface LateTyping {
  readonly noteId: NoteId;
  /** Makes it tell of them now. */
  readonly handOver: () => void;
  readonly renameLinks: (rename: LinkRenamer) => void;
  /** What it shows. Nothing while it is loading. */
  readonly readText: () => string | undefined;
}

interface Save {
  readonly changes: NoteChanges;
  /** How many edits there had been. */
  readonly edits: number;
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
    return () => {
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
      this.typing = undefined;
      // What comes in its place shows also a text that it has held back.
      this.base.noteShown(this.store.getState().content);
    };
  }

  /** Shows the note, or takes in what others have changed in it. */
  show(note: PageNote | undefined): void {
    this.typing?.handOver();
    const { noteId, isDirty } = this.store.getState();
    if (note?.id !== (noteId ?? undefined)) this.open(note);
    // What the user types wins: the next save writes it over the other change.
    else if (note && !isDirty && this.isChanged(note)) this.reset(note);
  }

  /** Gives up what is typed for what is stored. The text given up waits in its draft for the next start. */
  reset(note: PageNote): void {
    this.typing?.handOver();
    this.autoSave.releaseText();
    this.offerBase(note.content ?? '');
    this.store.setState(readNote(note));
  }

  /** The rich-text editor has taken in another text than it was writing. */
  noteShown(content: string): void {
    this.base.noteShown(content);
  }

  edit(edit: EditorEdit): void {
    const { noteId, title } = this.store.getState();
    if (noteId === null) return;
    this.edits += 1;
    this.store.setState({ ...edit, isDirty: true });
    this.autoSave.debouncedSave();
    if (edit.title !== undefined) this.linkRenames.follow(noteId, title);
  }

  /** For an edit that is told late: it must never get into another note. */
  editNote(noteId: NoteId, edit: EditorEdit): void {
    if (noteId === this.store.getState().noteId) this.edit(edit);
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

  /** What a save would write now. */
  readChanges() {
    this.typing?.handOver();
    return this.toChanges(this.store.getState());
  }

  /** The note is stored in another type. No save of the old one may follow; text typed meanwhile waits in its draft. */
  takeConverted(noteType: NoteType, content: string): void {
    this.typing?.handOver();
    this.autoSave.releaseText();
    this.base.moveTo(content);
    this.store.setState({ noteType, content, isDirty: false });
  }

  async saveEdits(): Promise<void> {
    this.typing?.handOver();
    if (this.store.getState().isDirty) await this.autoSave.saveNow();
  }

  /** A note without an edit takes the new links in like any other change. */
  private renameLinks({ oldTitle, newTitle }: LinkRename): void {
    const rename = createLinkRenamer(oldTitle, newTitle);
    this.base.renameLinks(rename);
    this.typing?.renameLinks(rename);
    this.typing?.handOver();
    const { content, noteType, isDirty } = this.store.getState();
    if (!isDirty || noteType === 'whiteboard') return;
    const renamed = rename(content);
    if (renamed !== content) this.edit({ content: renamed });
  }

  private open(note: PageNote | undefined): void {
    this.leaveNote('切换笔记时');
    if (!note) {
      this.store.setState(NO_NOTE);
      return;
    }
    const unsaved = backgroundSaves.takeBack(note.id);
    this.store.setState({
      ...readNote(note),
      ...(unsaved && { ...readUnsaved(unsaved.latest.getUpdates()), isDirty: true }),
    });
    this.base = unsaved?.base ?? new TextBase(note.content ?? '');
    if (unsaved) this.autoSave.adoptText(unsaved);
  }

  /** Behind its banner, the rich-text editor goes on showing another text than the stored one. */
  private offerBase(stored: string): void {
    const shown = this.typing?.readText();
    if (shown === undefined || shown === stored) this.base.moveTo(stored);
    else this.base.offer(stored);
  }

  private leaveNote(occasion: string): void {
    this.typing?.handOver();
    const text = this.autoSave.releaseText();
    if (text) this.followBackgroundSave(text, backgroundSaves.save(text, this.notes), occasion);
  }

  private followBackgroundSave(text: UnsavedText, save: Promise<void>, occasion: string): void {
    save.catch((error) => {
      console.error(`[NoteEditor] ${occasion}保存失败:`, error);
      const title = text.latest.getUpdates().title || this.notes.findNote(text.noteId)?.title || '上一篇笔记';
      const retry = () => this.followBackgroundSave(text, backgroundSaves.retry(text), occasion);
      notifyWithAction(
        `「${title}」的修改没保存上：${errorMessage(error) || '未知原因'}`,
        { label: '重试', onClick: retry },
        'error',
      );
    });
  }

  private isChanged(note: PageNote): boolean {
    const { title, content, tags, noteType } = this.store.getState();
    if (note.note_type !== noteType) return true;
    return (
      note.title !== title.trim() ||
      formatTags(note.tags) !== formatTags(parseTags(tags)) ||
      (noteType === 'markdown' &&
        note.content !== content &&
        note.content !== normalizeEditorMarkdown(content))
    );
  }

  private readChange() {
    const state = this.store.getState();
    return state.noteId === null
      ? undefined
      : { noteId: state.noteId, base: this.base, buildUpdates: () => this.toChanges(state) };
  }

  private toChanges({ noteId, title, content, tags, noteType }: EditorState) {
    // A new title or tag never rewrites the text.
    const isAsStored = noteId !== null && this.notes.findNote(noteId)?.content === content;
    return {
      title: title.trim(),
      // The scene of a whiteboard belongs to the drawing.
      ...(noteType !== 'whiteboard' && { content: isAsStored ? content : normalizeEditorMarkdown(content) }),
      tags: formatTags(parseTags(tags)),
      note_type: noteType,
    };
  }

  /** What is saved is what the user sees, also when a change from outside was turned down. */
  private takeShownText(): void {
    const { typing } = this;
    const content = typing?.readText();
    if (typing && content !== undefined && content !== this.store.getState().content) {
      this.editNote(typing.noteId, { content });
    }
  }

  private save(): Promise<void> | undefined {
    this.takeShownText();
    const state = this.store.getState();
    const { noteId } = state;
    if (noteId === null) return undefined;
    const { edits, base } = this;
    const changes = this.toChanges(state);
    return saveQueue.add(noteId, () => this.write(noteId, { changes, edits, base }));
  }

  /** The note may have left the editor meanwhile; its text is written all the same. */
  private async write(noteId: NoteId, { changes, edits, base }: Save): Promise<void> {
    const show = (state: Partial<EditorState>) => {
      if (this.store.getState().noteId === noteId) this.store.setState(state);
    };
    show({ isSaving: true });
    try {
      const saved = await this.tryToWrite(noteId, changes, base);
      const lastSaved = saved?.updated_at ?? saved?.created_at;
      show({
        saveError: null,
        ...(lastSaved && { lastSaved }),
        ...(edits === this.edits && { isDirty: false }),
      });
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
