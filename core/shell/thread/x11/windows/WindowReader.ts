import { setTimeout as sleep } from 'node:timers/promises';
import type { Area } from 'x11';
import type { Connection } from '../Connection';

/** What the X server and the window manager know about a window. */
export interface WindowFacts {
  readonly area: Area;
  /** False while the window manager does not know the window, or has yet to hear that it was shown. */
  readonly isManaged: boolean;
  readonly isActive: boolean;
  readonly isMinimized: boolean;
  /** Atoms. */
  readonly states: readonly number[];
}

const WITHDRAWN = 0;
/** The window manager maximises in two steps, size and state. In between, each would be wrong about the other. */
const SETTLE_MS = 40;

export class WindowReader {
  private last: WindowFacts | undefined;

  constructor(
    private readonly connection: Connection,
    private readonly window: number,
  ) {}

  /** Fails when the window has gone. */
  async read(): Promise<WindowFacts> {
    let facts = await this.readNow();
    if (this.last && !isSameKind(this.last, facts)) {
      await sleep(SETTLE_MS);
      facts = await this.readNow();
    }
    this.last = facts;
    return facts;
  }

  private async readNow(): Promise<WindowFacts> {
    const { connection, window } = this;
    const { X, root } = connection;
    const [size, corner, [managerState = WITHDRAWN], states, [active]] = await Promise.all([
      connection.ask<Pick<Area, 'width' | 'height'>>((reply) => X.GetGeometry(window, reply)),
      connection.ask<{ destX: number; destY: number }>((reply) =>
        X.TranslateCoordinates(window, root, 0, 0, reply),
      ),
      connection.readNumbers(window, 'WM_STATE'),
      connection.readNumbers(window, '_NET_WM_STATE'),
      connection.readNumbers(root, '_NET_ACTIVE_WINDOW'),
    ]);
    return {
      area: { x: corner.destX, y: corner.destY, width: size.width, height: size.height },
      isManaged: managerState !== WITHDRAWN,
      isActive: active === window,
      isMinimized: states.includes(connection.toAtom('_NET_WM_STATE_HIDDEN')),
      states,
    };
  }
}

function isSameKind(before: WindowFacts, now: WindowFacts): boolean {
  const hasSameSize = before.area.width === now.area.width && before.area.height === now.area.height;
  return hasSameSize && before.states.join() === now.states.join();
}
