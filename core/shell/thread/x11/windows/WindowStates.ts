import type { AtomName } from '../atoms';
import type { Connection } from '../Connection';
import { numberProperty } from '../properties';

type StateName = Extract<AtomName, `_NET_WM_STATE_${string}`>;

const STATES = {
  maximized: ['_NET_WM_STATE_MAXIMIZED_VERT', '_NET_WM_STATE_MAXIMIZED_HORZ'],
  above: ['_NET_WM_STATE_ABOVE'],
  below: ['_NET_WM_STATE_BELOW'],
  offTaskbar: ['_NET_WM_STATE_SKIP_TASKBAR', '_NET_WM_STATE_SKIP_PAGER'],
} as const satisfies Record<string, readonly StateName[]>;

type WindowStateName = keyof typeof STATES;
const STATE_NAMES = Object.keys(STATES) as WindowStateName[];

const REMOVE = 0;
const ADD = 1;
const FROM_PROGRAM = 1;

/**
 * The states that the window manager keeps for a window. It forgets them when the window is hidden, and listens to
 * different words before and after the window is shown: both are this class's business.
 */
export class WindowStates {
  private readonly wished = new Set<WindowStateName>();
  private isManaged = false;

  constructor(
    private readonly connection: Connection,
    private readonly window: number,
  ) {}

  has(state: WindowStateName): boolean {
    return this.wished.has(state);
  }

  set(state: WindowStateName, isOn: boolean): void {
    if (isOn) this.wished.add(state);
    else this.wished.delete(state);
    if (this.isManaged) this.tellManager(state, isOn);
  }

  /** The window manager tells what is: the user can change these states too. */
  learn(atoms: readonly number[]): void {
    for (const state of STATE_NAMES) {
      const isOn = STATES[state].every((name) => atoms.includes(this.connection.toAtom(name)));
      if (isOn) this.wished.add(state);
      else this.wished.delete(state);
    }
  }

  /** Right before the window is mapped. */
  prepare(isOnAllWorkspaces: boolean): void {
    const names: AtomName[] = [...this.wished].flatMap((state) => STATES[state]);
    // The number that stands for all workspaces is not enough: Xfce's window manager takes it for the last one.
    if (isOnAllWorkspaces) names.push('_NET_WM_STATE_STICKY');
    const atoms = names.map((name) => this.connection.toAtom(name));
    this.connection.write(this.window, numberProperty('_NET_WM_STATE', 'ATOM', atoms));
  }

  /** Right after the window was mapped. */
  confirm(): void {
    this.isManaged = true;
    // When a window is shown right after it was hidden, the window manager clears what was prepared too late.
    for (const state of this.wished) this.tellManager(state, true);
  }

  /** The window was hidden. */
  rest(): void {
    this.isManaged = false;
  }

  private tellManager(state: WindowStateName, isOn: boolean): void {
    const [first, second] = STATES[state].map((name) => this.connection.toAtom(name));
    this.connection.tellManager(this.window, '_NET_WM_STATE', [
      isOn ? ADD : REMOVE,
      first ?? 0,
      second ?? 0,
      FROM_PROGRAM,
    ]);
  }
}
