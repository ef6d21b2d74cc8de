import { Errands } from '../../../common/Errands';
import type { ExternalDraft } from '../../../common/types/files/externalFile';
import { expectSaved } from '../../store/saving/saveOutcome';
import { RETRY_MS } from '../../store/saving/sendAgain';
import { showFailure } from './showFailure';

const DELAY_MS = 750;

/** Hands unsaved edits to the core while the user types, so that they outlive a crash. */
export class RecoveryDrafts {
  private token: string | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly requests = new Errands();
  private hasFailed = false;

  constructor(
    private readonly path: string,
    /** Null while there is nothing to keep. */
    private readonly makeDraft: (token: string) => ExternalDraft | null,
  ) {}

  /** Answers for a draft that an earlier window left. */
  adopt(token: string | null): void {
    this.token = token;
  }

  /** Further changes don't put it off: who never pauses gets drafts too. */
  schedule(delayMs = DELAY_MS): void {
    this.timer ??= setTimeout(() => void this.stageExternalDraft(), delayMs);
  }

  /** Answers whether the edits are safe. */
  async stageExternalDraft(): Promise<boolean> {
    this.cancelTimer();
    try {
      const draft = this.makeDraft(crypto.randomUUID());
      if (!draft) return true;
      await this.requests.run(async () => {
        expectSaved(await appBridge.externalFiles.stageDraft(this.path, draft), '恢复草稿暂存失败');
        // Only now: after a failure the core still holds the draft before, and that one must be cleared later.
        this.token = draft.token;
      });
      this.hasFailed = false;
      return true;
    } catch (error) {
      if (!this.hasFailed) showFailure('恢复草稿暂存失败，请手动保存', error);
      this.hasFailed = true;
      this.schedule(RETRY_MS);
      return false;
    }
  }

  /** Removes what was staged up to now. A draft that is staged later stays. */
  drop(): Promise<void> {
    this.cancelTimer();
    return this.requests.run(async () => {
      if (!this.token) return;
      expectSaved(await appBridge.externalFiles.clearDraft(this.path, this.token), '恢复草稿清理失败');
      this.token = null;
    });
  }

  /** Settles when the core has answered everything, however. */
  whenQuiet(): Promise<unknown> {
    return this.requests.run(() => undefined);
  }

  private cancelTimer(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
