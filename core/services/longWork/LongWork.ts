import { EventEmitter, once } from 'node:events';
import { setTimeout as sleep } from 'node:timers/promises';
import { goesOnEditing } from '../../../common/goesOnEditing';
import type { LongWorkEnding, LongWorkKind, LongWorkState } from '../../../common/types/system/longWork';
import type { DesktopWindow, Shell } from '../../shell';

interface Surroundings {
  readonly shell: Pick<Shell, 'windows'>;
  readonly mainWindow: { readonly current: DesktopWindow | undefined; bringForward(): boolean };
  /** What ends within this time needs no question. */
  readonly patienceMs?: number;
}

interface Events {
  idle: [];
  /** Whether the program may quit. */
  decided: [mayQuit: boolean];
}

type End = (outcome?: { readonly hasProblem: boolean }) => void;

/**
 * Knows all work that takes a while, in whichever view, window or service it began. It tells the pages what runs, shows an
 * ending where the user is by then, and has the end of the program wait.
 */
export class LongWork {
  private readonly events = new EventEmitter<Events>();
  private readonly running = new Map<symbol, LongWorkKind>();
  /** Those whose pages draw notices. */
  private readonly followers = new Set<DesktopWindow>();
  private isHoldingQuit = false;

  constructor(private readonly surroundings: Surroundings) {}

  get isRunning(): boolean {
    return this.running.size > 0;
  }

  get state(): LongWorkState {
    return { running: [...this.running.values()], isHoldingQuit: this.isHoldingQuit };
  }

  /** For what a service begins by itself. */
  async run<Result>(kind: LongWorkKind, work: () => Promise<Result>): Promise<Result> {
    const end = this.begin(kind);
    try {
      return await work();
    } finally {
      end();
    }
  }

  begin(kind: LongWorkKind): End {
    const work = Symbol(kind);
    this.running.set(work, kind);
    this.tellState();
    return ({ hasProblem } = { hasProblem: false }) => {
      if (!this.running.delete(work)) return;
      // Who has been told to wait for it must read of that before the program has gone.
      if (hasProblem) this.events.emit('decided', false);
      this.tellState();
      if (!this.isRunning) this.events.emit('idle');
    };
  }

  follow(window: DesktopWindow): LongWorkState {
    if (!this.followers.has(window)) {
      this.followers.add(window);
      window.once('closed', () => this.followers.delete(window));
    }
    return this.state;
  }

  /** False when the user is in the window that tells it, whose page shows it by itself. */
  tell(ending: LongWorkEnding, teller?: DesktopWindow): boolean {
    const { shell, mainWindow } = this.surroundings;
    const focused = shell.windows.getFocused();
    const window = focused && this.followers.has(focused) ? focused : mainWindow.current;
    if (!window || window === teller) return false;
    window.send('long-work:ended', ending);
    return true;
  }

  /**
   * For the end of the program: waits for what runs, unless the user says that it may be cut off. Fails when they would rather
   * go on, or have to read of a problem. Once the system waits for that end, nobody is there to answer, and it waits no longer.
   */
  async finish(awaited: AbortSignal): Promise<void> {
    if (!this.isRunning) return;
    const { patienceMs = 1000 } = this.surroundings;
    const cutOff = async () => {
      if (!awaited.aborted) await once(awaited, 'abort');
      await sleep(patienceMs);
      return true;
    };
    const ending = Promise.race([
      once(this.events, 'decided').then(([mayQuit]) => mayQuit === true),
      once(this.events, 'idle').then(() => true),
      cutOff(),
    ]);
    if ((await Promise.race([ending, sleep(patienceMs)])) === undefined && !awaited.aborted) {
      this.holdQuit(true);
      this.remind();
    }
    const mayQuit = await ending;
    this.holdQuit(false);
    if (!mayQuit && !awaited.aborted) throw goesOnEditing();
  }

  /** Brings the question forward that stands while the end of the program waits. */
  remind(): void {
    this.surroundings.mainWindow.bringForward();
  }

  decideQuit(mayQuit: boolean): void {
    this.events.emit('decided', mayQuit);
  }

  private holdQuit(isHolding: boolean): void {
    this.isHoldingQuit = isHolding;
    this.tellState();
  }

  private tellState(): void {
    for (const window of this.followers) window.send('long-work:changed', this.state);
  }
}
