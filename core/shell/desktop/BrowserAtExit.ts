/**
 * A process that exits waits for its threads, and under Windows one of them can be waiting for a browser that hangs. So
 * that browser ends first.
 */
export class BrowserAtExit {
  /** Nothing while none runs, and where nobody waits for it. */
  processId?: number;

  constructor() {
    process.once('exit', () => this.kill());
  }

  private kill(): void {
    if (!this.processId) return;
    try {
      process.kill(this.processId, 'SIGKILL');
    } catch {
      // It has just ended.
    }
  }
}
