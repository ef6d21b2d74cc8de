/** Decides when a card that lets clicks through wants the mouse: while the pointer is on something to click. */
export class MouseCapture {
  private sent?: boolean;
  private isOverControl = false;
  private isOverFrameControl = false;
  private isHeld = false;

  constructor(private readonly send: (capture: boolean) => void) {}

  /** Nothing changes in the middle of a click or a drag. */
  readonly press = (): void => {
    this.isHeld = true;
  };

  readonly release = (): void => {
    this.isHeld = false;
    this.apply();
  };

  /** The core has let the mouse go already. */
  leave(): void {
    this.sent = this.isOverControl = this.isOverFrameControl = this.isHeld = false;
  }

  overPage(takesMouse: boolean): void {
    if (this.isHeld) return;
    this.isOverControl = takesMouse;
    this.isOverFrameControl = false;
    this.apply();
  }

  /** Only the widget knows what lies there: its answer comes through `frameAnswered`. */
  overFrame(ask: () => void): void {
    if (this.isHeld) return;
    this.isOverControl = false;
    ask();
  }

  frameAnswered(isInteractive: boolean): void {
    this.isOverFrameControl = isInteractive;
    this.apply();
  }

  private apply(): void {
    const capture = this.isOverControl || this.isOverFrameControl;
    if (this.isHeld || capture === this.sent) return;
    this.sent = capture;
    this.send(capture);
  }
}
