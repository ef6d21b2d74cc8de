import { errorMessage } from '../../../../common/errorMessage';
import type { AutomationTask } from '../../../../common/types/ai/automation';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { getInstance } from '../../../dao/DatabaseManager';
import type { SettingDAO } from '../../../dao/SettingDAO';
import type { Logger } from '../../LoggerService';
import { createTask } from './createTask';
import { StoredTasks } from './StoredTasks';
import { findRuns } from './schedule';

const TICK_MS = 30_000;
/** A morning briefing is of no use the next night: what is later than this is skipped. */
const CATCH_UP_MS = 12 * 60 * 60 * 1000;
const MAX_TASKS = 30;
const TOO_LATE = '到点时 Zezar 没有运行，现在已经过去太久。需要的话请重新安排';

export interface TaskOutcome {
  readonly success: boolean;
  readonly content?: string;
  readonly error?: string;
  /** The cards that wait for the user. */
  readonly pendingCards?: number;
}

interface Needs {
  readonly settingDAO: Pick<SettingDAO, 'get' | 'set'>;
  readonly runTask: (task: AutomationTask) => Promise<TaskOutcome>;
  readonly notify?: (task: AutomationTask, outcome: TaskOutcome) => void;
  readonly logger?: Logger;
  readonly now?: () => number;
}

/** Runs what the assistant has scheduled for itself. Tasks stay on this device, so that no two devices run the same. */
export class AutomationScheduler {
  private readonly tasks: StoredTasks;
  private readonly running = new Set<string>();
  private readonly now: () => number;
  private timer?: NodeJS.Timeout;
  private isStopped = false;

  constructor(private readonly needs: Needs) {
    this.tasks = new StoredTasks(needs.settingDAO);
    this.now = needs.now ?? (() => Date.now());
  }

  /** Earliest next run first. */
  list(): AutomationTask[] {
    return this.tasks.read().sort((one, other) => one.nextRunAt - other.nextRunAt);
  }

  /** Throws with a text for the model. */
  add(request: ToolArguments): AutomationTask {
    const task = createTask(request, this.now());
    if (this.tasks.read().length >= MAX_TASKS) {
      throw new Error(`定时任务最多 ${MAX_TASKS} 个，请先取消不需要的`);
    }
    this.tasks.add(task);
    return task;
  }

  remove(id: string): boolean {
    return this.tasks.remove(id);
  }

  start(): void {
    if (this.timer) return;
    const { logger = console } = this.needs;
    const tick = () =>
      this.tick().catch((error) => logger.warn('Automation', 'tick failed', errorMessage(error)));
    this.isStopped = false;
    this.timer = setInterval(tick, TICK_MS);
    void tick();
  }

  /** Nothing is written from here on: a task that is running stays as advanced, and those behind it stay due. */
  stop(): void {
    clearInterval(this.timer);
    this.timer = undefined;
    this.isStopped = true;
  }

  async tick(): Promise<void> {
    const now = this.now();
    const isDue = ({ id, nextRunAt }: AutomationTask) => nextRunAt <= now && !this.running.has(id);
    for (const { id } of this.tasks.read().filter(isDue)) {
      const task = await getInstance().whenWritable(() => {
        // While it waited, a later tick may have run it, or the user may have cancelled it.
        const found = this.isStopped ? undefined : this.tasks.find(id);
        return found && isDue(found) && this.advance(found, now) ? found : undefined;
      });
      if (task) await this.run(task);
    }
  }

  /**
   * Written before the run, so that one that is slow, fails or is cut short never fires twice. Answers whether it is still
   * worth running.
   */
  private advance(task: AutomationTask, now: number): boolean {
    const { id, repeat, nextRunAt, dayOfMonth } = task;
    const isOnce = repeat === 'once';
    // After days without the program, yesterday's briefing doesn't decide over today's.
    const { latest, next } = isOnce
      ? { latest: nextRunAt, next: Number.MAX_SAFE_INTEGER }
      : findRuns(nextRunAt, repeat, now, dayOfMonth);
    const isMissed = now - latest > CATCH_UP_MS;
    if (isOnce && isMissed) {
      this.tasks.remove(id);
      this.needs.notify?.(task, { success: false, error: TOO_LATE });
    } else {
      const lastStatus = isMissed ? 'skipped' : 'running';
      const change = { lastRunAt: now, lastStatus, nextRunAt: next } as const;
      this.tasks.change(id, isOnce ? { ...change, finished: true } : change);
    }
    return !isMissed;
  }

  private async run(task: AutomationTask): Promise<void> {
    const outcome = await this.carryOut(task);
    await getInstance().whenWritable(() => this.finish(task, outcome));
  }

  private finish(task: AutomationTask, outcome: TaskOutcome): void {
    if (this.isStopped) return;
    if (task.repeat === 'once') this.tasks.remove(task.id);
    else this.tasks.change(task.id, { lastStatus: outcome.success ? 'done' : 'failed' });
    this.needs.notify?.(task, outcome);
  }

  private async carryOut(task: AutomationTask): Promise<TaskOutcome> {
    this.running.add(task.id);
    try {
      return await this.needs.runTask(task);
    } catch (error) {
      return { success: false, error: errorMessage(error) };
    } finally {
      this.running.delete(task.id);
    }
  }
}
