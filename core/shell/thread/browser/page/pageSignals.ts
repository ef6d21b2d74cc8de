import type { Point } from '../../../../../common/types/system/window';
import type { NativeWindow } from '../../windowSystem';
import { letRun, type ProtocolSession } from '../ProtocolSession';

const BINDING = 'zezarDesktopSignal';

type Signal =
  | ({ readonly type: 'drag' } & Partial<Point>)
  | { readonly type: 'keys'; readonly areHeard: boolean }
  | { readonly type: 'files' }
  | { readonly type: 'paste' }
  | { readonly type: 'ground'; readonly colour?: unknown }
  | { readonly type: 'title'; readonly title?: unknown };

/**
 * What a page tells the desktop thread without a way through the core, which may be busy. The page calls the global
 * function `zezarDesktopSignal` with one text:
 *
 * `{"type":"drag","x":12,"y":34}`: the title bar was pressed at this place of the screen, that is, an element that
 * styles mark with `app-region: drag`, or something within it. The window follows the pointer until the button is up.
 *
 * `{"type":"keys","areHeard":true}`: the page hears the program's keys itself while its window has the focus. "false" while a
 * frame in it has the keyboard.
 *
 * `{"type":"ground","colour":"rgb(22, 22, 24)"}`: what the page has behind everything, as the browser writes colours.
 *
 * `{"type":"title","title":"购物清单 - Zezar"}`: what the page is called now.
 *
 * `{"type":"files"}`: the page holds `File` objects and wants to know where they lie. This side dispatches the event
 * `zezar-desktop-files` on the page's `window`, a `CustomEvent` whose `detail` is an empty object. The page's listener
 * puts two things there before it returns: `files`, an array of the `File` objects, and `resolve`, a function. This
 * side then calls `detail.resolve(paths)` once, with an array of as many texts in the same order; "" stands for a file
 * that was made in the page and lies nowhere.
 *
 * `{"type":"paste"}`: the page wants the clipboard pasted where the keyboard is, as by the keys. This side dispatches the event
 * `zezar-desktop-paste` on the page's `window` and pastes if it is cancelled: a frame could have called.
 */
export async function hearSignals(
  session: ProtocolSession,
  window: Pick<NativeWindow, 'followPointer' | 'hearsKeys' | 'setGround' | 'setTitle'>,
): Promise<void> {
  session.on<{ name: string; payload: string }>('Runtime.bindingCalled', ({ name, payload }) => {
    if (name !== BINDING) return;
    const signal = readSignal(payload);
    if (signal?.type === 'drag') window.followPointer(readPoint(signal));
    if (signal?.type === 'keys') window.hearsKeys?.(signal.areHeard === true);
    if (signal?.type === 'ground') tellGround(window, signal.colour);
    if (signal?.type === 'title') window.setTitle(String(signal.title));
    if (signal?.type === 'files') letRun('Reading file paths', tellFilePaths(session));
    if (signal?.type === 'paste') letRun('Pasting', paste(session));
  });
  await session.send('Runtime.addBinding', { name: BINDING });
}

function readSignal(payload: string): Partial<Signal> | null {
  try {
    return JSON.parse(payload);
  } catch {
    return null; // any script in the page can call the function
  }
}

function readPoint({ x, y }: Partial<Point>): Point | undefined {
  return Number.isInteger(x) && Number.isInteger(y) ? { x: Number(x), y: Number(y) } : undefined;
}

function tellGround(window: Pick<NativeWindow, 'setGround'>, colour: unknown): void {
  // One that lets something through has a fourth number.
  const [, ...parts] = /^rgb\((\d+), (\d+), (\d+)\)$/.exec(String(colour)) ?? [];
  const [red, green, blue] = parts.map(Number);
  if (red !== undefined && green !== undefined && blue !== undefined)
    window.setGround?.({ red, green, blue });
}

interface RemoteObject {
  readonly objectId?: string;
}

async function paste(session: ProtocolSession): Promise<void> {
  const { result: isRefused } = await session.send<{ result: { value: boolean } }>('Runtime.evaluate', {
    expression: `window.dispatchEvent(new Event('zezar-desktop-paste', { cancelable: true }))`,
  });
  if (isRefused.value) return;
  // It is no key at all, and only carries the command.
  await session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: ['paste'] });
}

async function tellFilePaths(session: ProtocolSession): Promise<void> {
  const objectGroup = 'zezar-desktop-files';
  const { result: detail } = await session.send<{ result: RemoteObject }>('Runtime.evaluate', {
    expression: `(() => {
      const detail = {};
      window.dispatchEvent(new CustomEvent('zezar-desktop-files', { detail }));
      return detail;
    })()`,
    objectGroup,
  });
  const call = (functionDeclaration: string, argument?: unknown) =>
    session.send<{ result: RemoteObject }>('Runtime.callFunctionOn', {
      objectId: detail.objectId,
      functionDeclaration,
      arguments: [{ value: argument }],
      objectGroup,
    });

  const { result: files } = await call('function () { return [...(this.files ?? [])]; }');
  const { result: entries } = await session.send<{ result: { name: string; value?: RemoteObject }[] }>(
    'Runtime.getProperties',
    { objectId: files.objectId, ownProperties: true },
  );
  const paths = await Promise.all(
    entries
      .filter(({ name }) => /^\d+$/.test(name))
      .map(async ({ value }) => {
        const file = { objectId: value?.objectId };
        return (await session.send<{ path: string }>('DOM.getFileInfo', file)).path;
      }),
  );
  await call('function (paths) { this.resolve?.(paths); }', paths);
  await session.send('Runtime.releaseObjectGroup', { objectGroup });
}
