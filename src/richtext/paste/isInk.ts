const RGB = /^rgba?\((\d+), (\d+), (\d+)/;
const NAME_WITHOUT_HUE = /^(?:black|white|silver|[a-z]*gr[ae]y|windowtext|canvastext|inherit|initial|unset)$/;
const LEAST_DIFFERENCE = 48;

/**
 * Whether a colour is only the ink of the page that a text comes from. The browser writes it on each copied text, and
 * with the other theme nobody could read that.
 */
export function isInk(color: string): boolean {
  const parts = RGB.exec(color)?.slice(1).map(Number);
  if (parts) return Math.max(...parts) - Math.min(...parts) < LEAST_DIFFERENCE;
  const [, chroma] = /^oklch\([\d.]+%? ([\d.]+)/.exec(color) ?? [];
  return chroma ? Number(chroma) < 0.05 : NAME_WITHOUT_HUE.test(color);
}
