import type { Point } from '../../../common/types/system/window';

/** Lets a window follow the pointer. One request at a time: a newer place replaces one that still waits. */
export class WindowDrag {
  private waiting?: Point;
  private isMoving = false;

  constructor(
    private readonly start: { readonly pointer: Point; readonly window: Point },
    private readonly moveWindow: (x: number, y: number) => Promise<unknown>,
  ) {}

  follow({ x, y }: Point): void {
    const { pointer, window } = this.start;
    this.waiting = { x: Math.round(window.x + x - pointer.x), y: Math.round(window.y + y - pointer.y) };
    void this.pump();
  }

  end(): void {
    this.waiting = undefined;
  }

  private async pump(): Promise<void> {
    if (this.isMoving) return;
    this.isMoving = true;
    while (this.waiting) {
      const { x, y } = this.waiting;
      this.waiting = undefined;
      await this.moveWindow(x, y).catch(() => {}); // The next place makes up for it.
    }
    this.isMoving = false;
  }
}
