import type { NoteRecord } from '../../../common/types/notes/note';
import { getNoteByIdApi } from '../../api/notes';
import type { Way } from '../../markdown/history/TextHistory';
import { addStepPastEditor, closeStep } from '../../markdown/history/textHistories';
import { insertTextAtCursor } from '../../markdown/paste/insertTextAtCursor';
import { findEdit, insertAt, movePlace, type Place } from '../../markdown/paste/place';
import { backgroundSaves, saveQueue } from '../../store/saving/pageSaves';
import { SaveRefused } from '../../store/saving/saveOutcome';
import { TextBase } from '../../store/saving/TextBase';
import { UnsavedText } from '../../store/saving/UnsavedText';
import { wordUnderWay } from '../../store/saving/wordUnderWay';
import { readUnsaved } from '../note/editorState';
import type { NoteEditing } from '../note/NoteEditing';
import { clearMarkdownFormat } from '../toolbar/clearMarkdownFormat';
import { placeSpoken, type Spoken } from '../voice/spoken';
import { followCutLines } from './followCutLines';
import { isSwallowed, markWords, wrapLines } from './markLines';
import { pressTab } from './pressTab';
import { showCaret } from './sourceDepth';
import {
  findBlockGap,
  findImageToDelete,
  findLines,
  findWholeLines,
  isAtClosingMark,
  isBlockMark,
  isInTable,
  leaveSelection,
  leaveTable,
  setApart,
  switchLinePrefix,
} from './sourceEdits';

const NO_TEXT = '笔记已变为画布，内容没有插入';

/** The commands for the Markdown source of the shown note. Each is one step that the user can undo. */
export class SourceText {
  private area: HTMLTextAreaElement | null = null;
  /** The placeholder that was selected last, and the whole text then. */
  private offered: (Place & { readonly text: string }) | undefined;

  constructor(private readonly editing: NoteEditing) {}

  /** The text area in which the user writes, if it is there. */
  readonly attach = (area: HTMLTextAreaElement | null): void => {
    this.area?.removeEventListener('beforeinput', this.takeStepOfMenu);
    this.area = area;
    area?.addEventListener('beforeinput', this.takeStepOfMenu);
  };

  /** Puts marks around the selection, or around a placeholder. What is no mark of anything comes behind the selection. */
  readonly insertMarkdown = (before: string, after = '', placeholder = ''): void => {
    const { area } = this;
    if (!area) {
      const { content } = this.editing.store.getState();
      const gap = content.endsWith('\n') ? '' : '\n';
      this.editing.edit({ content: content + gap + before + placeholder + after });
      return;
    }
    const { value, selectionStart, selectionEnd } = area;
    const selection = { start: selectionStart, end: selectionEnd };
    const isBlock = isBlockMark(before) || before.startsWith('\n');
    const marked = value.slice(selectionStart, selectionEnd);
    const isSeveral =
      /\n/.test(marked) || (isInTable(value, selectionStart) && (isBlock || marked.includes('|')));
    const isAroundSelection = marked && (after || placeholder) && !isSwallowed(marked, before, isSeveral);
    const behind = isBlock ? leaveTable(value, selectionEnd) : leaveSelection(value, selection);
    const { start, end } = isAroundSelection ? selection : { start: behind, end: behind };
    const selected = value.slice(start, end);
    if (selected && isSeveral) {
      this.markLines({ start, end }, before, after);
      return;
    }
    const isOffered =
      this.offered?.start === start && this.offered.end === end && this.offered.text === area.value;
    const isUnused = selected === '' || isOffered;
    if (isUnused && before === after && isAtClosingMark(area.value, end, after)) {
      this.leaveMarks({ start, end }, after);
      return;
    }
    // The second press of a double click.
    const isAround = area.value.endsWith(before, start) && area.value.startsWith(after, end);
    if (isOffered && before !== after && isAround) {
      area.focus();
      return;
    }
    const middle = selected || placeholder;
    const gap = findBlockGap(area.value, { start, end }, before);
    // One writes on behind a table, and between marks that stand on both sides.
    const opener = gap.before + before + (after ? '' : gap.after);
    const closer = after && after + gap.after;
    this.replace({ start, end }, opener + middle + closer);
    const middleStart = start + opener.length;
    const middleEnd = middleStart + middle.length;
    // A placeholder is there to be overwritten, also within further marks.
    area.setSelectionRange(isUnused ? middleStart : middleEnd, middleEnd);
    if (isUnused) this.offered = { start: middleStart, end: middleEnd, text: area.value };
  };

  /** Puts a text in the place of the selection. */
  insertText(text: string): void {
    const { area } = this;
    if (area) this.replace({ start: area.selectionStart, end: area.selectionEnd }, text);
  }

  indent(isOut: boolean): void {
    if (this.area) pressTab(this.area, isOut, (place, text) => this.replace(place, text));
  }

  /** What comes unasked replaces nothing, and takes nobody's focus or caret. Answers whether there is a text area. */
  insertSpoken(spoken: Spoken): boolean {
    const { area } = this;
    if (!area) return false;
    const focused = document.activeElement;
    const { selectionStart, selectionEnd, value } = area;
    const { at, text, isAtCaret } = placeSpoken(value, spoken, selectionEnd);
    this.replace({ start: at, end: at }, text);
    const move = (caret: number) => (caret > at || isAtCaret ? caret + text.length : caret);
    area.setSelectionRange(move(selectionStart), move(selectionEnd));
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
    return true;
  }

  readonly toggleLinePrefix = (prefix: string): void => {
    const { area } = this;
    if (!area) return;
    const { selectionStart: start, selectionEnd: end } = area;
    const { text, ...lines } = switchLinePrefix(area.value, { start, end }, prefix);
    const isSeveral = area.value.slice(lines.start, lines.end).includes('\n');
    const behindCaret = Math.max(0, lines.end - end);
    this.replace(lines, text);
    // Behind it may stand a new blank line.
    const caret = lines.start + Math.max(0, text.replace(/\n$/, '').length - behindCaret);
    area.setSelectionRange(isSeveral ? lines.start : caret, caret);
  };

  /** The text area's own steps end when it goes, and those of other fields lie between them. */
  takeStep(way: Way): void {
    const { area } = this;
    if (!area) return;
    const before = area.value;
    if (!this.editing.takeStep(way)) return;
    followCutLines(before, area.value, way);
    const end = findEndOfEdit(before, area.value);
    area.setSelectionRange(end, end);
    showCaret(area);
  }

  readonly clearFormat = (): void => {
    const { area } = this;
    if (!area || area.selectionStart === area.selectionEnd) return;
    const { selectionStart: start, selectionEnd: end, value } = area;
    // Of several lines, the first loses the mark of its block, too.
    const place = value.slice(start, end).includes('\n') ? findLines(value, { start, end }) : { start, end };
    this.replace(place, clearMarkdownFormat(value.slice(place.start, place.end)));
  };

  /** Answers whether there was a picture to delete. */
  deleteImage(key: 'Backspace' | 'Delete'): boolean {
    const { area } = this;
    if (!area || area.selectionStart !== area.selectionEnd) return false;
    const image = findImageToDelete(area.value, area.selectionStart, key);
    if (image) this.replace(image, '');
    return image !== undefined;
  }

  /** Inserts a text that takes a while to come, where the user wanted it, and in the note where that was. */
  async insertWhenReady(text: Promise<string>, at: Place): Promise<void> {
    const { store } = this.editing;
    const { noteId } = store.getState();
    if (noteId === null) return;
    let place = at;
    const stopFollowing = store.subscribe((now, before) => {
      if (now.noteId === noteId && before.noteId === noteId && now.content !== before.content) {
        place = movePlace(place, before.content, now.content);
      }
    });
    const isLeft = () => store.getState().noteId !== noteId;
    try {
      const inserted = await text;
      if (inserted === '') return;
      await wordUnderWay();
      const stored = isLeft() ? await saveQueue.run(() => getNoteByIdApi(noteId)) : undefined;
      // The user may be back by now.
      const note = stored && isLeft() ? stored : undefined;
      // Text in the middle of a scene would make the whole drawing unreadable.
      if ((note?.note_type ?? store.getState().noteType) === 'whiteboard') throw new SaveRefused(NO_TEXT);
      if (note) this.insertInLeftNote(note, place, inserted);
      else this.insertLate(place, inserted);
    } finally {
      stopFollowing();
    }
  }

  /** The user may be writing elsewhere by now, and goes on there. */
  private insertLate(place: Place, inserted: string): void {
    const { area } = this;
    const text = setApart(inserted, this.editing.store.getState().content, place);
    const focused = document.activeElement;
    const { selectionStart: start = 0, selectionEnd: end = 0 } = area ?? {};
    this.replace(place, text);
    if (start !== place.start || end !== place.end) {
      const growth = start >= place.end ? text.length - (place.end - place.start) : 0;
      area?.setSelectionRange(start + growth, end + growth);
    }
    if (focused instanceof HTMLElement && focused.matches(':read-write'))
      focused.focus({ preventScroll: true });
  }

  private markLines(selection: Place, before: string, after: string): void {
    const { value = '' } = this.area ?? {};
    const isBlock = isBlockMark(before);
    const place = isBlock ? findWholeLines(value, selection) : selection;
    const source = value.slice(place.start, place.end);
    this.replace(
      place,
      isBlock ? wrapLines(source, before) : markWords(source, before, after, isInTable(value, place.start)),
    );
  }

  /** Marks in which nobody has written go. */
  private leaveMarks({ start, end }: Place, mark: string): void {
    const { area } = this;
    if (!area) return;
    const before = start - mark.length;
    const behind = end + mark.length;
    // More of these signs belong to words in other marks.
    if (area.value.endsWith(mark, start) && area.value[before - 1] !== mark[0]) {
      this.replace({ start: before, end: behind }, '');
      return;
    }
    area.focus();
    area.setSelectionRange(behind, behind);
  }

  /** Leaves the caret behind the new text. What is typed right before or after it is a step of its own. */
  private replace(place: Place, text: string): void {
    const { noteId } = this.editing.store.getState();
    closeStep(noteId);
    this.write(place, text);
    closeStep(noteId);
  }

  private write(place: Place, text: string): void {
    const { area } = this;
    const edit = (content: string) => this.editing.edit({ content });
    if (!area) {
      edit(insertAt(place, this.editing.store.getState().content, text));
      return;
    }
    area.focus();
    area.setSelectionRange(place.start, place.end);
    // The text area tells of what it has taken itself.
    if (text === '' && document.execCommand('delete')) return;
    insertTextAtCursor(area, text, { onFallback: edit });
    const end = place.start + text.length;
    area.setSelectionRange(end, end);
  }

  private readonly takeStepOfMenu = (event: InputEvent): void => {
    if (event.inputType !== 'historyUndo' && event.inputType !== 'historyRedo') return;
    event.preventDefault();
    this.takeStep(event.inputType === 'historyUndo' ? 'undo' : 'redo');
  };

  /** As if it had been left there: who comes back before it is saved finds it, and goes on from there. */
  private insertInLeftNote({ id, content }: NoteRecord, place: Place, text: string): void {
    const left = backgroundSaves.takeBack(id);
    const updates = left?.latest.getUpdates();
    const from = (updates && readUnsaved(updates).content) ?? content;
    const to = insertAt(place, from, setApart(text, from, place));
    const change = {
      noteId: id,
      base: new TextBase(content),
      buildUpdates: () => ({ ...updates, content: to }),
    };
    left?.replace(change);
    addStepPastEditor(id, from, to);
    const names = { logAs: '[NoteEditor] 插入后保存失败:', untitled: '上一篇笔记' };
    backgroundSaves.saveUnwatched(left ?? new UnsavedText(change), this.editing.notes, names);
  }
}

/** Of a line that has come back, it is that line's end, also when the next one begins like it. */
function findEndOfEdit(before: string, after: string): number {
  let { from, to, growth } = findEdit(before, after);
  let end = to + growth;
  while (from > 0 && from < end && after[from - 1] === after[end - 1]) {
    from -= 1;
    end -= 1;
  }
  return end;
}
