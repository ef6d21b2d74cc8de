/*
 * Turns the model's loosely typed arguments into a task, checking them in order and throwing at
 * the first that doesn't fit.
 */
import type { AutomationRepeat, AutomationTask } from '../../../../common/types/ai/automation';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { textOf } from '../../../utils/givenValues';
import { timedId } from '../utils/timedId';
import { nextOccurrence, readTime } from './schedule';

const REPEATS: readonly AutomationRepeat[] = ['once', 'daily', 'weekdays', 'weekly', 'monthly'];
const TITLE_CHARS = 40;

/** The task that the model asks for. Throws with a text that tells it what to correct. */
export function createTask(request: ToolArguments, now: number): AutomationTask {
  const title = textOf(request.title).trim().slice(0, TITLE_CHARS);
  if (!title) throw new Error('需要 title（简短的任务名）');
  const prompt = textOf(request.prompt).trim();
  if (!prompt) throw new Error('需要 prompt（到点后要做的事，写完整）');
  // A missing or empty repeat counts as once; an unknown word finds nothing and is refused below.
  const repeat = REPEATS.find((known) => known === (request.repeat || 'once'));
  if (!repeat) throw new Error(`repeat 只能是 ${REPEATS.join(' / ')}`);
  const at = readTime(request.at);
  if (at === null) throw new Error('at 需要是时间，如 2026-11-09T08:00（本地时间）');
  if (repeat === 'once' && at <= now) throw new Error('一次性任务的时间必须晚于现在');

  // A repeating task may start in the past and moves on to its next occurrence; now - 1 lets one
  // due exactly now count. The day of the month comes from the requested time, so a 31st survives
  // a first run in a shorter month.
  return {
    id: `auto_${timedId(now)}`,
    title,
    prompt,
    repeat,
    nextRunAt: repeat === 'once' ? at : nextOccurrence(at, repeat, now - 1),
    dayOfMonth: new Date(at).getDate(),
    createdAt: now,
    lastRunAt: null,
    lastStatus: null,
  };
}
