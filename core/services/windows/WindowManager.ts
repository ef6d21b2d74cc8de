import { EventEmitter } from 'node:events';
import type { Done, ResultEnvelope, ResultWith } from '../../../common/types/result';
import type { NoteWindowOptions } from '../../../common/types/system/window';
import type { FocusAction, FocusSession } from '../../../common/types/todos/focusSession';
import type { TodoRecord } from '../../../common/types/todos/todo';
import type { TodoReminderAction } from '../../../common/types/todos/todoReminder';
import type { DesktopCardAppearance } from '../../../common/types/widgets/desktopCard';
import { type DesktopWindow, getShell, type Shell, type WindowOptions } from '../../shell';
import type { SettingsService } from '../settings/SettingsService';
import { ContentProtection } from './ContentProtection';
import type { CardWindowOptions } from './cardWindow';
import { ExternalFileWindows } from './ExternalFileWindows';
import { FocusCompanion } from './focus/FocusCompanion';
import { NoteWindows } from './NoteWindows';
import { type AnsweredReminder, TodoReminders } from './reminders/TodoReminders';
import { TodoWindows } from './TodoWindows';
import { type DesktopCardGlass, type OpenedWindow, WidgetWindows } from './WidgetWindows';
import { WindowRegistry } from './WindowRegistry';

interface WindowManagerEvents {
  /** The user answered a reminder. */
  'todo-reminder-action': [answer: AnsweredReminder];
  /** The window has closed for which this note was made. */
  'new-note-left': [noteId: number];
}

interface Surroundings {
  readonly shell?: Shell;
  readonly now?: () => number;
  readonly glass?: DesktopCardGlass;
}

/** All windows beside the main one: notes, the todo list, widgets, outside files, the focus companion, reminders. */
export class WindowManager extends EventEmitter<WindowManagerEvents> {
  /** Hears which notes are open in windows of their own. Whoever makes the main window sets it. */
  mainWindow?: DesktopWindow;

  private readonly registry: WindowRegistry;
  private readonly protection: ContentProtection;
  private readonly notes: NoteWindows;
  private readonly todos: TodoWindows;
  private readonly widgets: WidgetWindows;
  private readonly externalFiles: ExternalFileWindows;
  private readonly focus: FocusCompanion;
  private readonly reminders: TodoReminders;

  constructor(
    private readonly settings: Pick<SettingsService, 'getSetting' | 'getAllSettings'>,
    { shell = getShell(), now = Date.now, glass }: Surroundings = {},
  ) {
    super();
    this.registry = new WindowRegistry(shell, now);
    this.protection = new ContentProtection(shell.windows);
    this.notes = new NoteWindows(
      this.registry,
      shell,
      settings,
      (event, notice) => this.mainWindow?.send(event, notice),
      (noteId) => this.emit('new-note-left', noteId),
    );
    this.todos = new TodoWindows(this.registry, shell, settings);
    this.widgets = new WidgetWindows(this.registry, shell, glass);
    this.externalFiles = new ExternalFileWindows(this.registry, shell);
    this.focus = new FocusCompanion(this.registry, shell);
    this.reminders = new TodoReminders(this.registry, shell, (answer) =>
      this.emit('todo-reminder-action', answer),
    );
  }

  // The registry

  /** By id, in the order in which they were opened. */
  get windows(): ReadonlyMap<string, DesktopWindow> {
    return this.registry.windows;
  }

  /** By instance id or, for a home card, by the key of the card. */
  get widgetWindows(): ReadonlyMap<string, DesktopWindow> {
    return this.widgets.windows;
  }

  getWindow(id: string): DesktopWindow | undefined {
    return this.windows.get(id);
  }

  getAllWindows(): readonly DesktopWindow[] {
    return [...this.windows.values()];
  }

  /** False when no such window is open. Fails, and leaves the window open, when its page could not save. */
  closeWindow(id: string): Promise<boolean> {
    return this.registry.close(id);
  }

  /** What is too large for a page's address. It is handed over once. */
  takeStartData(window: DesktopWindow): ResultEnvelope<unknown> {
    return this.registry.takeStartData(window);
  }

  // Screenshots and recordings

  /** Reads whether the user wants the program's windows kept out of them. Never fails. */
  initializeContentProtection(): Promise<void> {
    return this.protection.readSetting(this.settings);
  }

  /** For each new window of the program. */
  applyContentProtection(window?: DesktopWindow): void {
    this.protection.apply(window);
  }

  setContentProtection(isEnabled: unknown): void {
    this.protection.set(Boolean(isEnabled));
  }

  // Notes, todos, widgets, outside files

  /** Opens a further window when the note has one. Without a point the system places it. */
  createNoteWindow(noteId: number, options?: NoteWindowOptions): Promise<{ readonly windowId: string }> {
    return this.notes.open(noteId, options);
  }

  isNoteOpenInWindow(noteId: number): boolean {
    return this.notes.isOpen(noteId);
  }

  createTodoWindow(todoData?: unknown): Promise<{ readonly windowId: string }> {
    return this.todos.open(todoData);
  }

  /** `key` is the id of a widget instance, or the key of a home card. */
  createWidgetWindow(key: string, options: CardWindowOptions = {}): Promise<OpenedWindow> {
    return this.widgets.open(key, options);
  }

  desktopWidgetGlassOptions(appearance?: DesktopCardAppearance): Partial<WindowOptions> {
    return this.widgets.glassOptions(appearance);
  }

  createExternalFileWindow(filePath: string): Promise<OpenedWindow> {
    return this.externalFiles.open(filePath);
  }

  // The focus companion

  startFocusSession(session: FocusSession, owner?: DesktopWindow): Promise<Done> {
    return this.focus.start(session, owner);
  }

  updateFocusSession(changes: Partial<FocusSession>): ResultEnvelope {
    return this.focus.update(changes);
  }

  endFocusSession(): Done {
    return this.focus.end();
  }

  handleFocusWindowAction(action: FocusAction): ResultEnvelope {
    return this.focus.handleAction(action);
  }

  // Reminders

  /** `queued` is false for a todo that is shown or waits already. */
  showTodoReminder(todo: TodoRecord): Promise<ResultWith<{ readonly queued: boolean }>> {
    return this.reminders.show(todo);
  }

  /** Reads the shown and the waiting todos anew, and gives up the reminders of those that `read` no longer finds. */
  rereadTodoReminders(read: (id: number) => TodoRecord | undefined): void {
    this.reminders.reread(read);
  }

  handleTodoReminderAction(action: TodoReminderAction): ResultEnvelope {
    return this.reminders.answer(action);
  }
}
