import { isRecord } from '../../../../common/isRecord';
import type { AutomationTask } from '../../../../common/types/ai/automation';
import type { SettingDAO } from '../../../dao/SettingDAO';
import { formatLocalTime, type LocalTime } from '../../../utils/time/timeText';
import { safeJsonParse } from '../utils/safeJsonParse';

const SETTING = 'ai_automations';

interface StoredTask extends AutomationTask {
  /** The next run on the local clock, where a repeating task stays when the computer travels. */
  readonly nextRunOnClock?: LocalTime;
}

/** The list of tasks in its setting. Each change reads it afresh, so that one made during a run is not lost. */
export class StoredTasks {
  constructor(private readonly settings: Pick<SettingDAO, 'get' | 'set'>) {}

  read(): AutomationTask[] {
    const value = this.settings.get(SETTING)?.value;
    const list = typeof value === 'string' ? safeJsonParse(value) : value;
    return Array.isArray(list) ? list.filter(isTask).map(readFromClock) : [];
  }

  find(id: string): AutomationTask | undefined {
    return this.read().find((task) => task.id === id);
  }

  add(task: AutomationTask): void {
    this.write([...this.read(), task]);
  }

  change(id: string, changes: Partial<AutomationTask>): void {
    this.write(this.read().map((task) => (task.id === id ? { ...task, ...changes } : task)));
  }

  /** Whether there was such a task. */
  remove(id: string): boolean {
    if (!this.find(id)) return false;
    this.write(this.read().filter((task) => task.id !== id));
    return true;
  }

  private write(tasks: readonly AutomationTask[]): void {
    this.settings.set(SETTING, JSON.stringify(tasks.map(noteClock)), 'string', 'AI 定时任务（仅本机）');
  }
}

function noteClock(task: AutomationTask): StoredTask {
  return task.repeat === 'once'
    ? task
    : { ...task, nextRunOnClock: formatLocalTime(new Date(task.nextRunAt)) };
}

function readFromClock({ nextRunOnClock = '', ...task }: StoredTask): AutomationTask {
  const nextRunAt = new Date(nextRunOnClock).getTime();
  return Number.isNaN(nextRunAt) ? task : { ...task, nextRunAt };
}

function isTask(entry: unknown): entry is StoredTask {
  return isRecord(entry) && typeof entry.id === 'string' && typeof entry.nextRunAt === 'number';
}
