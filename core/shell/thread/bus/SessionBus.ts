import { type EventEmitter, once } from 'node:events';
import {
  Message,
  type MessageBus,
  MessageFlag,
  MessageType,
  sessionBus,
  type Variant,
} from '@jellybrick/dbus-next';
import { withTimeout } from '../../../../common/withTimeout';

/** Services that the bus has to start first may need a while. */
const PATIENCE = 25_000;

/** One face of an object that somebody on the bus offers. */
export interface BusObject {
  /** The name of its owner on the bus. */
  readonly owner: string;
  readonly path: string;
  readonly interface: string;
}

export type Reply = readonly [signature: string, values: readonly unknown[]];

/** One face of an object that the program itself offers. */
export interface OwnObject {
  readonly path: string;
  readonly interface: string;
  getProperties(): Readonly<Record<string, Variant>>;
  /** Nothing when there is no such method. */
  answer(method: string, args: readonly unknown[]): Reply | undefined;
}

const DAEMON: BusObject = {
  owner: 'org.freedesktop.DBus',
  path: '/org/freedesktop/DBus',
  interface: 'org.freedesktop.DBus',
};
export const PROPERTIES = 'org.freedesktop.DBus.Properties';
export const NOTHING: Reply = ['', []];

/** Gives the connection to whoever needs one. Nothing where no such bus can be reached. */
export type Connect = () => Promise<SessionBus | undefined>;

/** A connection to the message bus of the user's session, over which the parts of a Linux desktop talk. */
export class SessionBus {
  private readonly objects: OwnObject[] = [];
  private isClosed = false;

  private constructor(private readonly bus: MessageBus) {
    bus.addMethodHandler((message) => this.answer(message));
  }

  /** Answers nothing where no such bus can be reached. */
  static async connect(): Promise<SessionBus | undefined> {
    if (process.platform === 'win32' || process.platform === 'darwin') return undefined;
    const bus = sessionBus();
    // The bus ends with the session, and an error event that nobody hears would end the program.
    const events: EventEmitter = bus;
    events.on('error', () => {});
    try {
      await once(bus, 'connect', { signal: AbortSignal.timeout(PATIENCE) });
      return new SessionBus(bus);
    } catch {
      bus.disconnect();
      return undefined;
    }
  }

  /** Fails when the owner is missing or refuses, and when it takes longer than `patience`. */
  async call(
    to: BusObject,
    member: string,
    [signature, values]: Reply = NOTHING,
    patience = PATIENCE,
  ): Promise<readonly unknown[]> {
    const { owner: destination, path, interface: face } = to;
    const message = new Message({ destination, path, interface: face, member, signature, body: [...values] });
    const reply = await withTimeout(this.bus.call(message), patience, 'No answer in time');
    return reply?.body ?? [];
  }

  /** Hears a signal until the connection closes; with `firstValue`, only when it begins with that. */
  async listen(
    to: BusObject,
    member: string,
    heard: (values: readonly unknown[]) => void,
    firstValue?: string,
  ): Promise<void> {
    this.bus.on('message', ({ type, path, interface: face, member: name, body }) => {
      const isMeant =
        type === MessageType.SIGNAL && path === to.path && face === to.interface && name === member;
      if (isMeant && (firstValue === undefined || body[0] === firstValue)) heard(body);
    });
    const filter = firstValue === undefined ? '' : `,arg0='${firstValue}'`;
    const rule = `type='signal',sender='${to.owner}',path='${to.path}',interface='${to.interface}',member='${member}'${filter}`;
    await this.call(DAEMON, 'AddMatch', ['s', [rule]]);
  }

  async hasOwner(name: string): Promise<boolean> {
    const [hasOwner] = await this.call(DAEMON, 'NameHasOwner', ['s', [name]]);
    return hasOwner === true;
  }

  /** Reports each new owner of a name. */
  async watchOwner(name: string, appeared: () => void): Promise<void> {
    const heard = ([, , owner]: readonly unknown[]) => {
      if (owner !== '') appeared();
    };
    await this.listen(DAEMON, 'NameOwnerChanged', heard, name);
  }

  async ownName(name: string): Promise<void> {
    await this.bus.requestName(name, 0);
  }

  offer(object: OwnObject): void {
    this.objects.push(object);
  }

  /** Sends a signal of one of the program's own objects. */
  announce(object: OwnObject, member: string, [signature, values]: Reply = NOTHING): void {
    if (this.isClosed) return;
    this.bus.send(Message.newSignal(object.path, object.interface, member, signature, [...values]));
  }

  /** Names and objects of this connection are gone with it. */
  close(): void {
    this.isClosed = true;
    this.bus.disconnect();
  }

  /** False leaves the refusal to the library. */
  private answer(message: Message): boolean {
    // Nothing can be sent any more, and the library would end the program when it tries.
    if (this.isClosed) return true;

    const reply =
      message.interface === PROPERTIES
        ? this.readProperties(message)
        : this.findObject(message.path, message.interface)?.answer(message.member, message.body);
    if (!reply) return false;
    if (!(message.flags & MessageFlag.NO_REPLY_EXPECTED)) {
      this.bus.send(Message.newMethodReturn(message, reply[0], [...reply[1]]));
    }
    return true;
  }

  private readProperties({ path, member, body: [face, name] }: Message): Reply | undefined {
    const properties = this.findObject(path, face)?.getProperties();
    if (member === 'GetAll' && properties) return ['a{sv}', [properties]];
    const wanted = member === 'Get' && Object.entries(properties ?? {}).find(([key]) => key === name);
    return wanted ? ['v', [wanted[1]]] : undefined;
  }

  private findObject(path: string, face: unknown): OwnObject | undefined {
    return this.objects.find((object) => object.path === path && object.interface === face);
  }
}
