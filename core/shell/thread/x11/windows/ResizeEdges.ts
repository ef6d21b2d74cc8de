import x11, { type Area, type Event } from 'x11';
import type { Connection } from '../Connection';
import { dragByManager } from './dragByManager';
import { edgeAreas } from './edgeAreas';
import type { WindowTools } from './WindowTools';

const EDGE = 6;
const CORNER = 14;
/** Characters of the X server's font "cursor", in the order of the edges. The one after each is its outline. */
const CURSOR_GLYPHS = [134, 138, 136, 96, 14, 16, 12, 70];
const BLACK = { R: 0, G: 0, B: 0 };
const WHITE = { R: 65535, G: 65535, B: 65535 };
const FIRST_BUTTON = 1;
const ANY_MODIFIER = 0x8000;
const ASYNCHRONOUS = 1;

/** The eight cursors, made once for all windows. */
export function makeEdgeCursors({ X }: Connection): readonly number[] {
  const font = X.AllocID();
  X.OpenFont(font, 'cursor');
  return CURSOR_GLYPHS.map((glyph) => {
    const cursor = X.AllocID();
    X.CreateGlyphCursor(cursor, font, font, glyph, glyph + 1, BLACK, WHITE);
    return cursor;
  });
}

/** Lets the user resize a frameless window: invisible children hear the press, the window manager does the rest. */
export class ResizeEdges {
  private readonly edges: readonly number[];
  private readonly stops: readonly (() => void)[];

  constructor(
    private readonly tools: WindowTools,
    private readonly window: number,
  ) {
    const { connection, edgeCursors } = tools;
    const { X } = connection;
    this.edges = edgeCursors.map((cursor) => {
      const edge = X.AllocID();
      X.CreateWindow(edge, window, 0, 0, 1, 1, 0, 0, x11.InputOnly, 0, { cursor });
      // The other buttons and the wheel go through to the page.
      const { ButtonPress } = x11.eventMask;
      X.GrabButton(edge, false, ButtonPress, ASYNCHRONOUS, ASYNCHRONOUS, 0, 0, FIRST_BUTTON, ANY_MODIFIER);
      return edge;
    });
    this.stops = this.edges.map((edge, direction) =>
      connection.listen(edge, (event) => this.hear(event, direction)),
    );
  }

  layOut({ width, height }: Pick<Area, 'width' | 'height'>): void {
    const { connection, scale } = this.tools;
    const areas = edgeAreas(width, height, scale.toPixels(EDGE), scale.toPixels(CORNER));
    this.edges.forEach((edge, direction) => {
      connection.X.ConfigureWindow(edge, areas[direction] ?? {});
      connection.X.MapWindow(edge);
    });
  }

  remove(): void {
    for (const edge of this.edges) this.tools.connection.X.UnmapWindow(edge);
  }

  forget(): void {
    for (const stop of this.stops) stop();
  }

  private hear(event: Event, direction: number): void {
    if (event.name !== 'ButtonPress') return;
    const { connection } = this.tools;
    const start = { x: event.rootx, y: event.rooty };
    // The press has given the pointer to this program.
    const letGo = () => connection.X.UngrabPointer(0);
    dragByManager(connection, this.window, direction, start, letGo).catch(() => {}); // the X server has gone
  }
}
