import type { TodoRecord } from '../../../../common/types/todos/todo';
import type { TodoReminder } from '../../../../common/types/todos/todoReminder';
import type { DesktopWindow, Shell } from '../../../shell';
import { formatNotificationBody } from '../../reminders/reminderText';
import { FLOATING_CARD } from '../floatingCard';
import { easeOutCubic, Slide } from '../Slide';
import type { WindowRegistry } from '../WindowRegistry';

const ID = 'todo-reminder';
const SIZE = { width: 360, height: 156 };
const MARGIN = 16;
/** So far beyond the edge the window lies out of view. */
const OUTSIDE = 4;

/** The window of the reminders. It comes in from the right and never takes the focus. */
export class ReminderToast {
  readonly window: DesktopWindow;
  private readonly slide: Slide;

  constructor(
    private readonly registry: WindowRegistry,
    private readonly shell: Pick<Shell, 'screen' | 'notifications'>,
    reminder: TodoReminder,
  ) {
    const { workArea } = shell.screen.getPrimaryDisplay();
    const options = {
      ...FLOATING_CARD,
      ...SIZE,
      x: workArea.x + workArea.width + OUTSIDE,
      y: workArea.y + workArea.height - SIZE.height - MARGIN,
      movable: false,
      query: { type: 'reminder' },
    };
    this.window = registry.add(ID, options, reminder);
    this.window.setVisibleOnAllWorkspaces(true);
    this.slide = new Slide(this.window);
    this.window.once('ready-to-show', () => this.appear());
  }

  /** A page that starts late asks for the latest. */
  tell(reminder: TodoReminder): void {
    this.registry.setStartData(ID, reminder);
    this.window.send('todo-reminder:update', reminder);
  }

  /**
   * Where no window stays on top, the one that the user writes in may cover this, and so the system tells of the todo.
   * Where it cannot, the reminder comes to the front although it takes the focus.
   */
  async announce(todo: TodoRecord): Promise<void> {
    await this.window.loaded.catch(() => {}); // before, it doesn't know what the system can do
    if (this.window.setAlwaysOnTop(true) === 'done') return;
    const bringForward = () => this.window.focus();
    const notice = { title: 'Zezar', body: formatNotificationBody(todo), onClick: bringForward };
    const support = await this.shell.notifications.show(notice).catch(() => 'unsupported');
    if (support === 'unsupported') bringForward();
  }

  comeBack(): void {
    this.slideIn(160);
  }

  leave(): void {
    const { workArea } = this.shell.screen.getPrimaryDisplay();
    this.slide.to(workArea.x + workArea.width + OUTSIDE, {
      durationMs: 180,
      easing: easeOutCubic,
      whenDone: () => this.window.destroy(),
    });
  }

  private appear(): void {
    if (this.window.isDestroyed() || this.window.isVisible()) return;
    this.window.showWithoutFocus();
    this.window.setAlwaysOnTop(true);
    this.slideIn(210);
  }

  private slideIn(durationMs: number): void {
    // Not that of the display where it lies now: beyond the edge there may be another one.
    const { workArea } = this.shell.screen.getPrimaryDisplay();
    const x = workArea.x + workArea.width - SIZE.width - MARGIN;
    this.slide.to(x, { durationMs, easing: easeOutCubic });
  }
}
