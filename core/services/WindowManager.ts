import { EventEmitter } from 'node:events';
import type { DesktopCardAppearance } from '../../common/types/desktopCard';
import type { FocusAction, FocusSession } from '../../common/types/focusSession';
import type { Done, ResultEnvelope, ResultWith } from '../../common/types/result';
import type { TodoRecord } from '../../common/types/todo';
import type { TodoReminderAction } from '../../common/types/todoReminder';
import type { Point } from '../../common/types/window';
import { type DesktopWindow, getShell, type Shell, type WindowOptions } from '../shell';
import type { SettingsService } from './SettingsService';
import { ContentProtection } from './windows/ContentProtection';
import type { CardWindowOptions } from './windows/cardWindow';
import { ExternalFileWindows } from './windows/ExternalFileWindows';
import { FocusCompanion } from './windows/focus/FocusCompanion';
import { NoteWindows } from './windows/NoteWindows';
import { type AnsweredReminder, TodoReminders } from './windows/reminders/TodoReminders';
import { TodoWindows } from './windows/TodoWindows';
import { type DesktopCardGlass, type OpenedWindow, WidgetWindows } from './windows/WidgetWindows';
import { WindowRegistry } from './windows/WindowRegistry';

interface WindowManagerEvents {
  /** The user answered a reminder. */
  'todo-reminder-action': [answer: AnsweredReminder];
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
    this.notes = new NoteWindows(this.registry, shell, settings, (event, notice) =>
      this.mainWindow?.send(event, notice),
    );
    this.todos = new TodoWindows(this.registry, shell, settings);
    this.widgets = new WidgetWindows(this.registry, shell, glass);
    this.externalFiles = new ExternalFileWindows(this.registry, shell);
    this.focus = new FocusCompanion(this.registry, shell);
    this.reminders = new TodoReminders(this.registry, shell.screen, (answer) =>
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
  createNoteWindow(noteId: number, point?: Partial<Point>): Promise<{ readonly windowId: string }> {
    return this.notes.open(noteId, point);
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

  handleTodoReminderAction(action: TodoReminderAction): ResultEnvelope {
    return this.reminders.answer(action);
  }
}
