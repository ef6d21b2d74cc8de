import { withTimeout } from '../../../../common/withTimeout';
import type { ProtocolSession } from './ProtocolSession';

export interface TargetInfo {
  readonly targetId: string;
  readonly url: string;
}

/** Long enough for a computer that starts everything at once, as after logging in. */
export const OPEN_TIMEOUT_MS = 40_000;

/** Knows which pages the browser has. */
export class PageTargets {
  private readonly addresses = new Map<string, string>();
  private readonly waiting = new Set<() => void>();
  private readonly gone = new Map<string, () => void>();

  private constructor(browser: ProtocolSession) {
    const learn = ({ targetInfo }: { targetInfo: TargetInfo }) => {
      this.addresses.set(targetInfo.targetId, targetInfo.url);
      for (const look of this.waiting) look();
    };
    browser.on('Target.targetCreated', learn);
    browser.on('Target.targetInfoChanged', learn);
    browser.on<{ targetId: string }>('Target.targetDestroyed', ({ targetId }) => {
      this.addresses.delete(targetId);
      this.gone.get(targetId)?.();
      this.gone.delete(targetId);
    });
  }

  static async watch(browser: ProtocolSession): Promise<PageTargets> {
    const targets = new PageTargets(browser);
    await browser.send('Target.setDiscoverTargets', { discover: true, filter: [{ type: 'page' }] });
    return targets;
  }

  /** Answers the id of the page with this token in its address, once it is there. */
  find(token: string): Promise<string> {
    let look = () => {};
    const found = new Promise<string>((resolve) => {
      look = () => {
        const target = [...this.addresses].find(([, address]) => address.includes(`/w/${token}`));
        if (target) resolve(target[0]);
      };
      this.waiting.add(look);
      look();
    });
    return withTimeout(found, OPEN_TIMEOUT_MS, 'The browser did not open the window').finally(() =>
      this.waiting.delete(look),
    );
  }

  /** Calls back once the page has gone, at once when it has already. */
  whenGone(targetId: string, heard: () => void): void {
    if (this.addresses.has(targetId)) this.gone.set(targetId, heard);
    else heard();
  }
}
