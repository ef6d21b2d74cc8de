import type { Connection } from '../Connection';

/** The windows whose pages hear the program's keys themselves, and whether one of them has the focus. */
export class HearingPages {
  private readonly windows = new Set<number>();
  private readonly listeners = new Set<() => void>();

  constructor(private readonly connection: Connection) {
    connection.X.on('event', ({ name }) => {
      if (name === 'FocusIn' || name === 'FocusOut') this.tell();
    });
  }

  set(window: number, areHeard: boolean): void {
    if (areHeard === this.windows.has(window)) return;
    if (areHeard) this.windows.add(window);
    else this.windows.delete(window);
    this.tell();
  }

  /** Called whenever the answer of `haveFocus` can be another one. */
  onChange(listener: () => void): void {
    this.listeners.add(listener);
  }

  async haveFocus(): Promise<boolean> {
    // Not what the window manager says: openbox goes on naming a window that was hidden.
    const { focus } = await this.connection.ask<{ focus: number }>((reply) =>
      this.connection.X.GetInputFocus(reply),
    );
    return this.windows.has(focus);
  }

  private tell(): void {
    for (const listener of this.listeners) listener();
  }
}
