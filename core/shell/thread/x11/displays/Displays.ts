/*
 * Keeps a list of the displays and tells a callback when it changes. `watch` reads the list once,
 * then listens for changes of the work area, the current desktop and the RandR screen, each of
 * which leads to a fresh reading. A reading joins the monitors with the work area and lets
 * `arrangeDisplays` turn them into displays with the given scale.
 */
import type { Area, Randr } from 'x11';
import type { Display } from '../../../types/windows';
import type { Connection } from '../Connection';
import { gather } from '../gather';
import { arrangeDisplays, type Monitor } from './arrangeDisplays';
import type { Scale } from './Scale';

const SCREEN_CHANGES = 1;
/** Plugging in a display brings a shower of changes. */
const CHANGE_PAUSE_MS = 50;

/** The displays as they are now. */
export class Displays {
  current: readonly Display[] = [];

  private constructor(
    private readonly connection: Connection,
    private readonly scale: Scale,
    private readonly randr: Randr | undefined,
  ) {}

  /**
   * Fails when the first reading fails, since there is no list to fall back on yet. Later failures
   * keep the last list.
   */
  static async watch(
    connection: Connection,
    scale: Scale,
    changed: (displays: readonly Display[]) => void,
  ): Promise<Displays> {
    const { X, root } = connection;
    // Without the extension the whole screen counts as one monitor, and changes of the work area
    // are still heard.
    const randr = await connection.ask<Randr>((reply) => X.require('randr', reply)).catch(() => undefined);
    const displays = new Displays(connection, scale, randr);
    displays.current = await displays.read();

    const readSoon = gather(CHANGE_PAUSE_MS, async () => {
      const now = await displays.read().catch(() => displays.current); // one may go while it is asked for
      // Events also come when nothing that matters here has changed, so the contents are compared
      // before anyone is told.
      if (JSON.stringify(now) === JSON.stringify(displays.current)) return;
      displays.current = now;
      changed(now);
    });
    const relevant = [connection.toAtom('_NET_WORKAREA'), connection.toAtom('_NET_CURRENT_DESKTOP')];
    connection.listen(root, (event) => {
      if (event.name === 'PropertyNotify' && relevant.includes(event.atom)) readSoon();
    });
    // Taken from the client by name, because `listen` sorts events by the window they carry.
    X.on('event', (event) => {
      if (event.name === 'RRScreenChangeNotify') readSoon();
    });
    // The X server sends its screen changes to clients that have asked for them.
    randr?.SelectInput(root, SCREEN_CHANGES);
    return displays;
  }

  private async read(): Promise<readonly Display[]> {
    const [monitors, workArea] = await Promise.all([this.readMonitors(), this.readWorkArea()]);
    return arrangeDisplays(monitors, workArea, this.scale);
  }

  private async readMonitors(): Promise<readonly Monitor[]> {
    const { connection, randr } = this;
    const { root, screen } = connection;
    const wholeScreen = {
      name: 'screen',
      area: { x: 0, y: 0, width: screen.pixel_width, height: screen.pixel_height },
      isPrimary: true,
    };
    if (!randr) return [wholeScreen];

    const [{ crtcs, config_timestamp: time }, primary] = await Promise.all([
      connection.ask<{ crtcs: readonly number[]; config_timestamp: number }>((reply) =>
        randr.GetScreenResourcesCurrent(root, reply),
      ),
      connection.ask<number>((reply) => randr.GetOutputPrimary(root, reply)),
    ]);
    // Each CRTC gives a list of one monitor or none, so `flat` drops those switched off: one on
    // and one off leave a single monitor.
    const monitors = await Promise.all(
      crtcs.map(async (crtc) => {
        const { output: outputs, ...area } = await connection.ask<Area & { output: readonly number[] }>(
          (reply) => randr.GetCrtcInfo(crtc, time, reply),
        );
        const [output] = outputs;
        if (output === undefined) return []; // switched off
        const { name } = await connection.ask<{ name: string }>((reply) =>
          randr.GetOutputInfo(output, time, reply),
        );
        // Mirrored outputs share a CRTC. The first gives the name, but the primary may be any of
        // them.
        return [{ name, area, isPrimary: outputs.includes(primary) }];
      }),
    );
    return monitors.some((found) => found.length > 0) ? monitors.flat() : [wholeScreen];
  }

  /** Of the desktop that is shown now. Nothing without a window manager. */
  private async readWorkArea(): Promise<Area | undefined> {
    const { connection } = this;
    const [areas, [desktop = 0]] = await Promise.all([
      connection.readNumbers(connection.root, '_NET_WORKAREA'),
      connection.readNumbers(connection.root, '_NET_CURRENT_DESKTOP'),
    ]);
    // The property holds four numbers for each desktop in turn, so desktop 1 starts at index 4. If
    // the list is too short, there is no work area.
    const [x, y, width, height] = areas.slice(desktop * 4);
    if (x === undefined || y === undefined || width === undefined || height === undefined) return undefined;
    return { x, y, width, height };
  }
}
