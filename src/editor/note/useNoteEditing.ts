/*
 * Ties one `NoteEditing` to the selected note of a main or standalone window. The selected id goes
 * through `useShownNoteId`, which can hold it back while a whiteboard gets ready, then through
 * `useNote`, which takes the note from the list or fetches it, and the outcome is handed to
 * `editing.show`. The other effects connect that same object to the save shortcut, to changes by
 * the assistant and to the window's loss of focus.
 */
import { type RefObject, useContext, useEffect, useLayoutEffect, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { findBridge } from '../../api/bridge';
import { getNoteByIdApi } from '../../api/notes';
import { translate } from '../../i18n/translate';
import { toPageNote } from '../../store/main/notes/noteList';
import { mainNoteWindow, singleNoteWindow } from '../../store/saving/NoteWindow';
import { isRefused, NOTE_GONE } from '../../store/saving/saveOutcome';
import { StandaloneContext } from '../../store/standaloneContext';
import { useRecentNotesStore } from '../../store/useRecentNotesStore';
import { useStore } from '../../store/useStore';
import { useError } from '../../ui/notify/useError';
import { debugLogger } from '../../utils/debugLogger';
import { findNoteById } from '../../utils/notes/noteLookup';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import { NoteEditing } from './NoteEditing';
import { useShownNoteId } from './useShownNoteId';

/** The selected note of the window, and what holds its text while it is edited. */
export function useNoteEditing(editor: RefObject<HTMLElement | null>) {
  const standalone = useContext(StandaloneContext);
  const isStandalone = standalone !== null;
  const selectedInMain = useStore((state) => state.selectedNoteId);
  const selectedId = standalone ? standalone.selectedNoteId : selectedInMain;
  const { shownId, ...change } = useShownNoteId(selectedId, editor);
  const note = useNote(shownId);
  const { showError, showSuccess } = useError();
  // The initializer belongs to the first render, so the kind of window and `showError` are fixed
  // then, and one object keeps the text while notes come and go.
  const [editing] = useState(
    () =>
      new NoteEditing(isStandalone ? singleNoteWindow : mainNoteWindow, (error) =>
        showError(error, isRefused(error) ? NOTE_GONE : '自动保存失败，请稍后重试'),
      ),
  );
  // React runs the effects of a component in the order in which they stand, so `mount` comes
  // before the first `show`. As layout effects, both run before the browser paints.
  useLayoutEffect(() => editing.mount(), [editing]);
  useLayoutEffect(() => editing.show(note), [editing, note]);
  // A standalone window records no visits. Depending on the id and not on the note keeps a changed
  // note object from counting as a further visit.
  const visitedId = isStandalone ? undefined : note?.id;
  useEffect(() => {
    if (visitedId !== undefined) useRecentNotesStore.getState().visit(visitedId);
  }, [visitedId]);

  useEffect(() => {
    const save = async () => {
      if (editing.store.getState().noteId === null) return;
      try {
        await editing.saveByHand();
        showSuccess(translate('common.noteSaved'), { place: 'corner', ms: 2000 });
      } catch (error) {
        console.error('保存失败:', error);
        showError(error, '保存失败');
      }
    };
    debugLogger.log('初始化快捷键管理器...');
    void shortcutManager.initialize();
    shortcutManager.registerListener(document, { save });
    debugLogger.log('编辑器快捷键监听器已注册');
    return () => shortcutManager.unregisterListener(document);
  }, [editing, showError, showSuccess]);

  useEffect(() => {
    const takeIn = ({ detail }: CustomEvent<{ readonly noteIds: readonly (string | number)[] }>) => {
      const { noteId } = editing.store.getState();
      const changed = findNoteById(useStore.getState().notes, noteId);
      // The event may name a note by number or by string, so 7 and '7' both have to match;
      // `sync_id` is accepted as well.
      const names = detail.noteIds.map(String);
      if (changed && (names.includes(String(changed.id)) || names.includes(changed.sync_id))) {
        editing.showAssistants(changed);
      }
    };
    window.addEventListener('ai-notes-updated', takeIn as EventListener);
    return () => window.removeEventListener('ai-notes-updated', takeIn as EventListener);
  }, [editing]);

  useEffect(() => {
    // The user may go on with the same note in another window, whose save would replace what still waits here.
    const save = () => editing.saveEdits().catch(() => undefined); // The save itself tells of its failure.
    window.addEventListener('blur', save);
    return () => window.removeEventListener('blur', save);
  }, [editing]);

  useEffect(
    () =>
      useStore.subscribe(({ currentView: to }, { currentView: from }) => {
        // The editor closes with its view, and saves as it goes.
        if (from === 'notes' && to !== from && editing.store.getState().isDirty) {
          debugLogger.log(`[NoteEditor] 切换视图前保存笔记，从 ${from} 切换到 ${to}`);
        }
      }),
    [editing],
  );

  return { editing, note, isStandalone, ...change };
}

/** While the list shows only what a search has found, the selected note may not be in it. */
function useNote(selectedId: PageNote['id'] | null): PageNote | undefined {
  const standalone = useContext(StandaloneContext);
  const listedInMain = useStore((state) => findNoteById(state.notes, selectedId));
  const listed = standalone ? findNoteById(standalone.notes, selectedId) : listedInMain;

  const [last, setLast] = useState<PageNote | null>(listed);
  // Setting state while rendering makes React render again at once. The comparison ends that,
  // since `last` equals `listed` the second time.
  if (listed && listed !== last) setLast(listed);
  // The remembered note counts only for its own id. If note 3 drops out of the list it stays
  // shown, but choosing an unlisted note 4 gives undefined until it has been fetched.
  const note = listed ?? (last?.id === selectedId ? last : undefined);

  const isMissing = selectedId !== null && !note;
  useEffect(() => {
    if (!isMissing) return;
    // Cleared once the selection changes or the note turns up, so that a late answer can't put a
    // former note into `last`.
    let isWanted = true;
    getNoteByIdApi(selectedId).then(
      (found) => isWanted && !found.is_deleted && setLast(toPageNote(found)),
      (error) => console.warn('读取笔记失败:', error),
    );
    return () => {
      isWanted = false;
    };
  }, [isMissing, selectedId]);

  // The list takes no notice of a note that its search has left out, and the next save would undo the change.
  const isListed = Boolean(listed);
  // Depends on whether the note is listed, not on the listed object, so edits to a listed note
  // don't run this again.
  useEffect(() => {
    if (isListed) return;
    return findBridge()?.notes?.onNoteUpdated?.((changed) => {
      if (changed.id === selectedId) setLast(toPageNote(changed));
    });
  }, [isListed, selectedId]);
  return note;
}
