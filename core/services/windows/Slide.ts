import type { DesktopWindow } from '../../shell';
import { Delay } from './Delay';

/** From progress to progress, both from 0 to 1. */
type Easing = (progress: number) => number;

export const easeOutCubic: Easing = (progress) => 1 - (1 - progress) ** 3;
export const easeInOutCubic: Easing = (progress) =>
  progress < 0.5 ? 4 * progress ** 3 : 1 - (2 - 2 * progress) ** 3 / 2;

interface SlideOptions {
  readonly durationMs: number;
  readonly easing: Easing;
  /** Not called when another slide, or the end of the window, comes first. */
  readonly whenDone?: () => void;
}

const STEP_MS = 16;

/** Moves a window sideways, at most one way at a time. */
export class Slide {
  private readonly nextStep = new Delay();

  constructor(private readonly window: DesktopWindow) {
    window.on('closed', () => this.stop());
  }

  get isRunning(): boolean {
    return this.nextStep.isPending;
  }

  to(x: number, { durationMs, easing, whenDone }: SlideOptions): void {
    const start = performance.now();
    const from = this.window.getBounds().x;
    const step = () => {
      const progress = Math.min(1, (performance.now() - start) / durationMs);
      this.window.setBounds({ x: Math.round(from + (x - from) * easing(progress)) });
      if (progress < 1) this.nextStep.start(STEP_MS, step);
      else whenDone?.();
    };
    this.nextStep.start(STEP_MS, step);
  }

  stop(): void {
    this.nextStep.cancel();
  }
}
