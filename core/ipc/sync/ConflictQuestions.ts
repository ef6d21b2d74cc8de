import type { ResultEnvelope } from '../../../common/types/result';
import type { ConflictAnswer, SyncConflict } from '../../../common/types/sync/sync';
import type { ConflictQuestion } from '../../services/sync/records';

type Side = 'local' | 'remote';

const TIME_LIMIT_MS = 300_000;

/** The questions about notes that changed on both sides, until the user answers or the pass has waited long enough. */
export class ConflictQuestions {
  private readonly pendingConflicts = new Map<string, (outcome: Side | Error) => void>();
  private conflictIdCounter = 0;

  constructor(private readonly show: (conflict: SyncConflict) => void) {}

  ask(question: ConflictQuestion): Promise<Side> {
    const conflictId = `conflict_${++this.conflictIdCounter}`;
    return new Promise((resolve, reject) => {
      const settle = (outcome: Side | Error) => {
        clearTimeout(timer);
        this.pendingConflicts.delete(conflictId);
        if (outcome instanceof Error) reject(outcome);
        else resolve(outcome);
      };
      const timer = setTimeout(() => settle(new Error('冲突解决超时')), TIME_LIMIT_MS);
      this.pendingConflicts.set(conflictId, settle);
      this.show({ conflictId, ...question });
    });
  }

  answer(conflictId: string, answer: ConflictAnswer): ResultEnvelope {
    const settle = this.pendingConflicts.get(conflictId);
    if (!settle) return { success: false, error: '冲突不存在或已解决' };
    if (answer === 'local' || answer === 'remote') settle(answer);
    else if (answer === 'cancel') settle(new Error('用户取消同步'));
    else return { success: false, error: '无效的解决方案' };
    return { success: true };
  }
}
