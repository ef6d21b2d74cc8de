import { createStore } from 'zustand';
import { isRecord } from '../../../common/isRecord';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';
import { findTourTarget } from '../tour/findTourTarget';

export interface Burst {
  readonly id: number;
  readonly x: number;
  readonly y: number;
}

export interface Surprise {
  readonly id: number;
  readonly image: 'tree' | 'sleigh' | 'snowman' | 'gifts';
  readonly flies: boolean;
}

interface Scene {
  readonly isHidden: boolean;
  readonly burst: Burst | null;
  readonly surprise: Surprise | null;
}

/**
 * These two also set the length of the image's animations, so that an image leaves the scene when
 * its movement ends.
 */
export const FLYING_MS = 9000;
export const STANDING_MS = 3600;
/**
 * Must outlast the sparks' animation of 900 ms, or they would vanish in mid-flight.
 */
const BURST_MS = 950;
const BURST_PAUSE_MS = 650;
const SURPRISE_PAUSE_MS = 45_000;
const STEADY_WRITING = { inputs: 16, ms: 8000 } as const;

/** Decides when the seasonal layer answers what the user does: seldom enough for it to stay a surprise. */
export class Celebrations {
  readonly scene = createStore<Scene>(() => ({ isHidden: document.hidden, burst: null, surprise: null }));
  private notes = 0;
  private todos = 0;
  private inputs = 0;
  private writingSince: number | undefined;
  /**
   * Minus infinity lets the first burst and the first surprise pass their pause checks.
   */
  private lastBurst = Number.NEGATIVE_INFINITY;
  private lastSurprise = Number.NEGATIVE_INFINITY;
  private burstTimer: number | undefined;
  private surpriseTimer: number | undefined;

  /** Answers how to end it. */
  start(): () => void {
    window.addEventListener('zezar:christmas-celebrate', this.celebrate);
    document.addEventListener('input', this.countInput, true);
    document.addEventListener('visibilitychange', this.followVisibility);
    return () => {
      window.removeEventListener('zezar:christmas-celebrate', this.celebrate);
      document.removeEventListener('input', this.countInput, true);
      document.removeEventListener('visibilitychange', this.followVisibility);
      this.clear();
    };
  }

  private readonly celebrate = (event: Event): void => {
    if (document.hidden) return;
    const detail: unknown = event instanceof CustomEvent ? event.detail : undefined;
    const kind = (isRecord(detail) ? detail.kind : undefined) ?? 'todo';
    if (kind === 'note') {
      this.notes += 1;
      // The count goes on even if the surprise is refused, so after a refusal at the third note
      // the next chance is the sixth.
      if (this.notes % 3 === 0) this.surprise('tree');
    } else if (kind === 'todo') {
      this.burst();
      this.todos += 1;
      if (this.todos % 3 === 0) this.surprise(prefersReducedMotion() ? 'gifts' : 'sleigh');
    }
  };

  private readonly countInput = (event: Event): void => {
    // Input events of an unfinished IME composition would inflate the count.
    if (document.hidden || (event instanceof InputEvent && event.isComposing)) return;
    if (!(event.target instanceof Element && event.target.closest('.ProseMirror'))) return;
    const now = Date.now();
    this.writingSince ??= now;
    this.inputs += 1;
    // Both marks must be met: 16 inputs within 3 seconds are not enough, and the first input after
    // the 8 seconds then brings the surprise. Counting starts afresh afterwards, even if it was
    // refused.
    if (this.inputs < STEADY_WRITING.inputs || now - this.writingSince < STEADY_WRITING.ms) return;
    this.surprise('snowman');
    this.inputs = 0;
    this.writingSince = now;
  };

  private readonly followVisibility = (): void => {
    this.scene.setState({ isHidden: document.hidden });
    if (document.hidden) this.clear();
  };

  private burst(): void {
    const now = Date.now();
    if (prefersReducedMotion() || now - this.lastBurst < BURST_PAUSE_MS) return;
    this.lastBurst = now;
    this.scene.setState({ burst: { id: now, ...findBurstPlace() } });
    // Without this, a burst at 0 ms and another at 700 ms would share the first one's end at 950
    // ms, and the second would show for just 250 ms.
    clearTimeout(this.burstTimer);
    this.burstTimer = window.setTimeout(() => this.scene.setState({ burst: null }), BURST_MS);
  }

  private surprise(image: Surprise['image']): void {
    const now = Date.now();
    if (now - this.lastSurprise < SURPRISE_PAUSE_MS) return;
    this.lastSurprise = now;
    const flies = image === 'sleigh';
    this.scene.setState({ surprise: { id: now, image, flies } });
    clearTimeout(this.surpriseTimer);
    this.surpriseTimer = window.setTimeout(
      () => this.scene.setState({ surprise: null }),
      flies ? FLYING_MS : STANDING_MS,
    );
  }

  /**
   * Counters and the times of the last burst and surprise stay, so hiding the page doesn't shorten
   * a pause.
   */
  private clear(): void {
    clearTimeout(this.burstTimer);
    clearTimeout(this.surpriseTimer);
    this.scene.setState({ burst: null, surprise: null });
  }
}

/** Beside the rail's todo button; windows without a rail have it in their lower right corner. */
function findBurstPlace(): Pick<Burst, 'x' | 'y'> {
  const button = findTourTarget('todo')?.getBoundingClientRect();
  return button
    ? { x: button.right + 8, y: button.top + button.height / 2 }
    : { x: window.innerWidth - 50, y: window.innerHeight - 90 };
}
