import x11, { type Client, type Event, type Reply, type Server } from 'x11';
import { ATOM_NAMES, type AtomName } from './atoms';
import type { Property } from './properties';

const { PropertyChange, SubstructureNotify, SubstructureRedirect } = x11.eventMask;
const FOR_MANAGER = SubstructureNotify | SubstructureRedirect;
const ANSWER_TIMEOUT_MS = 5000;

type Listener = (event: Event) => void;

/** The way to the X server: requests with answers as promises, names instead of atoms, events by window. */
export class Connection {
  /** For requests without an answer. */
  readonly X: Client;
  readonly root: number;
  private readonly listeners = new Map<number, Set<Listener>>();
  private readonly waiting = new Set<(error: Error) => void>();
  private isOpen = true;

  private constructor(
    readonly server: Server,
    readonly screen: Server['screen'][number],
    private readonly atoms: ReadonlyMap<AtomName, number>,
  ) {
    this.X = server.client;
    this.root = screen.root;
    this.X.on('event', (event) => {
      const window = event.name === 'ShapeNotify' ? event.window : 'wid' in event ? event.wid : undefined;
      if (window === undefined) return;
      for (const listener of this.listeners.get(window) ?? []) listener(event);
    });
    this.hearNewWindows(false);
    this.X.stream.on('close', () => {
      this.isOpen = false;
      for (const reject of this.waiting) reject(new Error('The X server has gone'));
    });
  }

  /** Fails when no X server answers. */
  static async open(): Promise<Connection> {
    const server = await connect();
    const screen = server.screen[0];
    if (!screen) throw new Error('The X server has no screen');
    const atoms = ATOM_NAMES.map(
      (name) =>
        new Promise<[AtomName, number]>((resolve, reject) => {
          server.client.InternAtom(false, name, (error, atom) => {
            if (error) reject(error);
            else resolve([name, atom]);
          });
        }),
    );
    return new Connection(server, screen, new Map(await Promise.all(atoms)));
  }

  /** `ask((reply) => X.GetGeometry(window, reply))`. Fails when the window has gone. */
  ask<Answer>(request: (reply: Reply<Answer>) => void): Promise<Answer> {
    return new Promise((resolve, reject) => {
      if (!this.isOpen) throw new Error('The X server has gone');
      this.waiting.add(reject);
      request((error, answer) => {
        this.waiting.delete(reject);
        if (error) reject(error);
        else resolve(answer);
      });
    });
  }

  /** Hears what was selected for this window. Answers the function that ends it. */
  listen(window: number, listener: Listener): () => void {
    const listeners = this.listeners.get(window) ?? new Set();
    this.listeners.set(window, listeners.add(listener));
    return () => {
      listeners.delete(listener);
      if (listeners.size === 0) this.listeners.delete(window);
    };
  }

  /** New windows of all programs, as events of the root; their number is known to nobody before. */
  hearNewWindows(isWanted: boolean): void {
    const eventMask = isWanted ? PropertyChange | SubstructureNotify : PropertyChange;
    this.X.ChangeWindowAttributes(this.root, { eventMask });
  }

  toAtom(name: AtomName): number {
    const atom = this.atoms.get(name);
    if (atom === undefined) throw new Error(`Unknown atom: ${name}`);
    return atom;
  }

  async read(window: number, name: AtomName): Promise<Buffer> {
    const atom = this.toAtom(name);
    const wholeLength = 0x1fffffff;
    const { data } = await this.ask<{ data: Buffer }>((reply) =>
      this.X.GetProperty(0, window, atom, 0, 0, wholeLength, reply),
    );
    return data;
  }

  async readNumbers(window: number, name: AtomName): Promise<readonly number[]> {
    const data = await this.read(window, name);
    return Array.from({ length: Math.floor(data.length / 4) }, (_, index) => data.readUInt32LE(index * 4));
  }

  write(window: number, { name, type, format, data }: Property): void {
    this.X.ChangeProperty(0, window, this.toAtom(name), this.toAtom(type), format, data);
  }

  remove(window: number, name: AtomName): void {
    this.X.DeleteProperty(window, this.toAtom(name));
  }

  /** Asks the window manager to do something with a window. */
  tellManager(window: number, request: AtomName, values: readonly number[]): void {
    const event = { format: 32, wid: window, message_type: this.toAtom(request), data: values } as const;
    this.X.SendEvent(this.root, false, FOR_MANAGER, { name: 'ClientMessage', ...event });
  }

  /** Takes a window off the screen and out of the window manager's hands. */
  withdraw(window: number): void {
    this.X.UnmapWindow(window);
    // A minimised window is unmapped already. This tells the window manager to forget it all the same.
    const event = { event: this.root, wid: window, fromConfigure: false } as const;
    this.X.SendEvent(this.root, false, FOR_MANAGER, { name: 'UnmapNotify', ...event });
  }

  close(): void {
    this.X.terminate();
  }
}

function connect(): Promise<Server> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(reject, ANSWER_TIMEOUT_MS, new Error('The X server does not answer'));
    const client = x11.createClient((error, server) => {
      clearTimeout(timer);
      if (error) reject(error);
      else resolve(server);
    });
    // Refused requests come here. They are about windows that have just gone, which the user may close at any moment.
    client.on('error', reject);
  });
}
