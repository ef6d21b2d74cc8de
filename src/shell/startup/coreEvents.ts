/*
 * Connects the events of the core and of other windows to the stores and views of this one.
 * `followCoreEvents` subscribes to them all and joins the endings into one function for the
 * caller. Changes to single notes go through a shared `NoteEvents`, while the assistant's and the
 * clipper's notes are put into the store directly. Most requests to open something wait for open
 * dialogs first.
 */
import { findCatalogSetting } from '../../../common/chat/settingsCatalog';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { CardTarget } from '../../../common/types/widgets/desktopCard';
import { findBridge } from '../../api/bridge';
import { NoteEvents } from '../../store/main/notes/NoteEvents';
import { onSynced } from '../../store/onSynced';
import { onTodosChanged } from '../../store/todos/onTodosChanged';
import { useStore } from '../../store/useStore';
import { openWidgetHome } from '../../store/widgets/widgetViews';
import { afterDialogs } from '../../ui/notify/closeOrAsk';
import { debugLogger } from '../../utils/debugLogger';
import { joinEndings } from '../../utils/joinEndings';
import { emitAiNotesUpdated } from '../../utils/notes/aiNotesUpdated';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import { askAboutConflict, isAskedAbout } from '../layout/syncConflicts';
import { refreshTodosAndCalendar } from '../layout/windowTodos';
import { openTarget, openView } from '../views';
import { showNewNote } from './openNotes';
import { startTodo } from './openTodos';
import { openFrom, openPanelFrom } from './panels';
import { applySettings } from './startWithSettings';

/** Takes in what the core and other windows change, and opens what they ask for. Answers how to end it. */
export function followCoreEvents(): () => void {
  // Without a bridge these are all undefined and the optional calls subscribe to nothing, but
  // `onSynced` and `onTodosChanged` are still followed.
  const { ai, clipper, notes, settings, sync, widgets } = findBridge() ?? {};
  const { upsertNotesFromMain } = useStore.getState();
  // Is given the getter and not a snapshot, so it can read the state as it is when an event
  // arrives.
  const noteEvents = new NoteEvents(useStore.getState);
  return joinEndings(
    notes?.onNoteCreated?.(noteEvents.created),
    notes?.onNoteUpdated?.((note) => takeInUpdate(note, noteEvents)),
    notes?.onNoteDeleted?.(noteEvents.deleted),
    noteEvents.end,
    clipper?.onClipped?.(({ note }) => note && upsertNotesFromMain([note])),
    ai?.onNotesChanged?.((changed) => takeInAssistantsNotes(changed, noteEvents)),
    ai?.onOpenConversation?.(({ conversationId }) => afterDialogs(() => openConversation(conversationId))),
    widgets?.onOpenInstance?.(
      ({ widgetId, instanceId }) => widgetId && afterDialogs(() => openWidgetHome(widgetId, instanceId)),
    ),
    widgets?.onOpenView?.(openFromOtherWindow),
    settings?.onSettingChanged?.(({ key }) => takeInSetting(key)),
    onSynced(() => {
      // A sync may have brought other settings, so they are applied again and the shortcuts set up
      // anew. Neither call is waited for.
      void applySettings();
      void shortcutManager.initialize();
    }),
    sync?.onConflictDetected?.(askAboutConflict),
    onTodosChanged(refreshTodosAndCalendar),
  );
}

function takeInUpdate(note: NoteRecord, noteEvents: NoteEvents): void {
  debugLogger.log('接收到笔记更新事件:', note);
  noteEvents.updated(note);
  // The dialog is about to close, and to lead the focus back into the editor.
  if (isAskedAbout(note.sync_id)) noteEvents.takeIn();
}

/**
 * `takeIn` comes first, so that note events received earlier aren't applied over the assistant's
 * versions. The ids are announced last, once their notes have been handed to the store.
 */
function takeInAssistantsNotes(notes: readonly NoteRecord[], noteEvents: NoteEvents): void {
  noteEvents.takeIn();
  useStore.getState().upsertNotesFromMain(notes);
  emitAiNotesUpdated(notes.map(({ id }) => id));
}

/** A card that changes the look may be confirmed in a note's window. */
function takeInSetting(key: string): void {
  // A key that the catalog doesn't know, or that belongs to another store, is ignored.
  if (findCatalogSetting(key)?.store === 'app') void useStore.getState().initializeSettings();
}

function openFromOtherWindow(target: CardTarget): void {
  if (target.newNoteId !== undefined) void showNewNote(target.newNoteId);
  else if (target.newTodo) void openFrom(target.newTodo, startTodo);
  else if (target.panel) void openPanelFrom(target.panel);
  else afterDialogs(() => openTarget(target));
}

async function openConversation(id: string): Promise<void> {
  // Without an id nothing happens at all; not even the view is opened.
  if (!id) return;
  const { loadAiConversations, aiSetActiveConv } = useStore.getState();
  // The conversation may be new to this window, so the list is loaded first. The check then reads
  // the store again, since a state taken before the wait could lack it.
  await loadAiConversations();
  // A task that came too late to run has none.
  if (useStore.getState().aiConversations.some((conversation) => conversation.id === id)) aiSetActiveConv(id);
  // Also reached when the conversation wasn't found; the active one is then left as it was.
  openView('ai');
}
