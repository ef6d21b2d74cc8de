import type { ResultEnvelope } from '../../../common/types/result';
import type { ConflictAnswer, SyncConflict } from '../../../common/types/sync/sync';
import type { ConflictQuestion } from '../../services/sync/records';

type Side = 'local' | 'remote';

const TIME_LIMIT_MS = 300_000;

/** The questions about notes that changed on both sides, until the user answers or the pass has waited long enough. */
export class ConflictQuestions {
  private readonly pendingConflicts = new Map<string, (outcome: Side | Error) => void>();
  private readonly awaitedFiles = new Set<string>();
  private readonly waiting: (() => void)[] = [];
  private conflictIdCounter = 0;

  constructor(private readonly show: (conflict: SyncConflict) => void) {}

  ask(question: ConflictQuestion): Promise<Side> {
    this.release();
    const conflictId = `conflict_${++this.conflictIdCounter}`;
    return new Promise((resolve, reject) => {
      const settle = (outcome: Side | Error) => {
        clearTimeout(timer);
        this.pendingConflicts.delete(conflictId);
        if (outcome === 'remote') this.awaitedFiles.add(question.fileId);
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

  /**
   * Settles once every server's text that the user chose is in its note, or the pass has another question. A dialog that
   * closes earlier gives the focus back to an editor with the former text, which then holds the chosen one back.
   */
  async settleChosen(): Promise<void> {
    if (this.awaitedFiles.size > 0) await new Promise<void>((resolve) => this.waiting.push(resolve));
  }

  noteArrival(fileId: string): void {
    if (this.awaitedFiles.delete(fileId) && this.awaitedFiles.size === 0) this.release();
  }

  endPass(): void {
    this.awaitedFiles.clear();
    this.release();
  }

  private release(): void {
    for (const resolve of this.waiting.splice(0)) resolve();
  }
}
