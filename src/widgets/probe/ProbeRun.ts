/*
 * Collects the errors and the latest health report of one probe and answers its request at most
 * once. Watching starts a time limit, and a health report replaces what is left of it by the
 * shorter wait for late errors. Timer, abort and early stop all end in the same finishing step,
 * where the first to arrive wins.
 */
import type { WidgetProblem } from '../../../common/types/widgets/widget';
import type { WidgetHealth } from '../../../common/widgetFrame/messages';
import { PROBE_SETTLE_MS, PROBE_TIMEOUT_MS, type ProbeRequest } from '../../utils/widgets/widgetProbe';
import type { WidgetFrameReport } from '../frame/frameTypes';

/** Gathers what a probe's frame reports, and decides when it has heard enough. */
export class ProbeRun {
  private readonly errors: WidgetProblem[] = [];
  private health: WidgetHealth | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isWatched = false;
  private isOver = false;

  constructor(
    private readonly request: ProbeRequest,
    private readonly onDone: (id: string) => void,
  ) {}

  /** Answers how to stop. A run that is stopped early counts as skipped. */
  watch(): () => void {
    const { signal } = this.request;
    const abort = () => this.finish();
    this.isWatched = true;
    this.finishIn(PROBE_TIMEOUT_MS);
    signal?.addEventListener('abort', abort);
    // A signal that was aborted earlier fires no event any more.
    if (signal?.aborted) abort();
    return () => {
      // Read again in the microtask below: a watch() in the same turn has set it back by then, and
      // the run goes on.
      this.isWatched = false;
      clearTimeout(this.timer);
      signal?.removeEventListener('abort', abort);
      // In development React mounts everything twice.
      queueMicrotask(() => this.isWatched || this.finish({ skipped: true }));
    };
  }

  record(report: WidgetFrameReport): void {
    if (this.isOver) return;
    if (report.type === 'error') {
      this.errors.push({ message: report.message, stack: report.stack });
    } else if (report.type === 'console' && report.level === 'error') {
      this.errors.push({ message: `console.error: ${report.text}` });
    } else if (report.type === 'health') {
      const { type: _, ...health } = report;
      this.health = health;
      // A further health report starts this wait anew.
      this.finishIn(PROBE_SETTLE_MS);
    }
  }

  private finishIn(delay: number): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.finish(), delay);
  }

  private finish(outcome: { readonly skipped?: true } = {}): void {
    clearTimeout(this.timer);
    // An abort followed by a stop comes here twice; only the first outcome counts.
    if (this.isOver) return;
    this.isOver = true;
    this.request.resolve({ errors: this.errors, health: this.health, ...outcome });
    this.onDone(this.request.id);
  }
}
