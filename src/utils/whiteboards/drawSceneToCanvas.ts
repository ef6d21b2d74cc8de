import { liveElements } from '../diagrams/elements/geometry';
import { type Drawing, forComponent, loadDrawingComponent } from './drawingComponent';

/** The browser draws nothing on a canvas much beyond these. */
const MAX_SIDE = 16_384;
const MAX_PIXELS = 100_000_000;
/** The component draws an arrow with words on a square canvas of its own, by itself at no scale. */
const MAX_ARROW_SIDE = 4096;

interface PictureOptions {
  readonly scale?: number;
  /** In pixels. A picture that would be longer is drawn at a smaller scale. */
  readonly maxSide?: number;
  /** Inverts all colours, the background too, as the dark theme does. */
  readonly dark?: boolean;
}

/** A picture of all that is drawn, on its background. */
export async function drawSceneToCanvas(
  drawing: Partial<Drawing>,
  { scale: wanted = 1, maxSide = MAX_SIDE, dark = false }: PictureOptions = {},
): Promise<HTMLCanvasElement> {
  const { exportToCanvas } = await loadDrawingComponent();
  const { elements, appState, files } = forComponent({
    ...drawing,
    elements: liveElements(drawing.elements),
  });
  const arrows = elements.filter(({ type }) => type === 'arrow');
  const longest = Math.max(1, ...arrows.map(({ width, height }) => Math.max(width, height)));
  const exportScale = Math.min(wanted, Math.max(1, MAX_ARROW_SIDE / longest));
  return exportToCanvas({
    elements,
    appState: { ...appState, exportBackground: true, exportWithDarkMode: dark, exportScale },
    files,
    getDimensions: (width: number, height: number) => {
      const fitting = Math.min(maxSide / Math.max(width, height), Math.sqrt(MAX_PIXELS / (width * height)));
      const scale = Math.min(wanted, fitting);
      return { width: Math.max(1, width * scale), height: Math.max(1, height * scale), scale };
    },
  });
}
