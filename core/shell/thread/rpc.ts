import { errorMessage } from '../../../common/errorMessage';

/** Calls across a message port: commands go one way and are answered, events go the other. */

interface Port {
  postMessage(message: unknown): void;
  on(event: string, listener: (message: unknown) => void): unknown;
}

type Command = { readonly id: number; readonly command: string; readonly args: readonly unknown[] };
type FromThread<Events> =
  | { readonly id: number; readonly answer: unknown }
  | { readonly id: number; readonly error: string }
  | { readonly event: keyof Events; readonly payload: Events[keyof Events] };

type AnyCommands<Commands> = { [Name in keyof Commands]: (...args: never[]) => unknown };

/** How commands look to whoever implements them: they may take their time. */
export type Served<Commands extends AnyCommands<Commands>> = {
  [Name in keyof Commands]: (
    ...args: Parameters<Commands[Name]>
  ) => ReturnType<Commands[Name]> | Promise<ReturnType<Commands[Name]>>;
};

/** How commands look to whoever calls them from the other side. */
export type Remote<Commands extends AnyCommands<Commands>> = {
  readonly [Name in keyof Commands]: (
    ...args: Parameters<Commands[Name]>
  ) => Promise<ReturnType<Commands[Name]>>;
};

/** Answers the commands that come in at the port. */
export function serveCommands<Commands extends AnyCommands<Commands>>(
  port: Port,
  commands: Served<Commands>,
): void {
  const run = makeRunner(commands);
  port.on('message', async (message) => {
    // Both sides are built together, so what comes in is what the other side's types say.
    const command = message as Command;
    const { id } = command;
    try {
      port.postMessage({ id, answer: await run(command) });
    } catch (error) {
      port.postMessage({ id, error: errorMessage(error) });
    }
  });
}

/** For a thread that fetches its messages by itself. Answers one before the function returns. */
export function serveAtOnce<Commands extends AnyCommands<Commands>>(
  port: Pick<Port, 'postMessage'>,
  commands: Commands,
): (message: unknown) => void {
  const run = makeRunner(commands);
  return (message) => {
    const command = message as Command;
    const { id } = command;
    try {
      port.postMessage({ id, answer: run(command) });
    } catch (error) {
      port.postMessage({ id, error: errorMessage(error) });
    }
  };
}

function makeRunner(commands: object): (command: Command) => unknown {
  const table = new Map<string, (...args: never[]) => unknown>(Object.entries(commands));
  return ({ command, args }) => {
    const run = table.get(command);
    if (!run) throw new Error(`Unknown command: ${command}`);
    return run(...(args as never[]));
  };
}

/** Gives the far side's commands as functions, and its events to `heard`. */
export function callCommands<Commands extends AnyCommands<Commands>, Events>(
  port: Port,
  heard: <Name extends keyof Events>(event: Name, payload: Events[Name]) => void,
): Remote<Commands> {
  const waiting = new Map<number, { resolve(answer: unknown): void; reject(error: Error): void }>();
  let lastId = 0;

  port.on('message', (received) => {
    const message = received as FromThread<Events>;
    if ('event' in message) {
      heard(message.event, message.payload);
      return;
    }
    const caller = waiting.get(message.id);
    waiting.delete(message.id);
    if ('error' in message) caller?.reject(new Error(message.error));
    else caller?.resolve(message.answer);
  });

  const call =
    (command: string) =>
    (...args: unknown[]) =>
      new Promise((resolve, reject) => {
        lastId++;
        waiting.set(lastId, { resolve, reject });
        port.postMessage({ id: lastId, command, args });
      });

  // `then` stays unanswered: a promise that carries this object would call it.
  return new Proxy({} as Remote<Commands>, {
    get: (_target, name) => (typeof name === 'string' && name !== 'then' ? call(name) : undefined),
  });
}
