let brush: OffscreenCanvasRenderingContext2D | null = null;

/** Of a text against its background, from 1 to 21 as WCAG has it. Nothing unless both are plain, opaque colours. */
export function measureContrast(element: Element): number | undefined {
  const text = luminance(getComputedStyle(element).color);
  const background = backgroundLuminance(element);
  if (text === undefined || background === undefined) return undefined;
  return (Math.max(text, background) + 0.05) / (Math.min(text, background) + 0.05);
}

function backgroundLuminance(element: Element | null): number | undefined {
  if (!element) return undefined;
  const { backgroundImage, backgroundColor } = getComputedStyle(element);
  if (backgroundImage !== 'none') return undefined;
  return luminance(backgroundColor) ?? backgroundLuminance(element.parentElement);
}

/** The colour is painted and read back: a computed one can be in any colour space, and its numbers on any scale. */
function luminance(color: string): number | undefined {
  brush ??= new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true });
  if (!brush) return undefined;
  brush.clearRect(0, 0, 1, 1);
  brush.fillStyle = color;
  brush.fillRect(0, 0, 1, 1);
  const [red = 0, green = 0, blue = 0, alpha] = brush.getImageData(0, 0, 1, 1).data;
  if (alpha !== 255) return undefined;
  return 0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue);
}

function linear(channel: number): number {
  const share = channel / 255;
  return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
}
