/*
 * Brings loosely written colours into one form and picks text colours by contrast. The luminance
 * arithmetic cuts digits out at fixed positions, so a colour has to pass through `normalizeColor`,
 * and `transparent` has to be dropped by `solidColor`, before it is compared.
 */
import { CANVAS_DESIGN_TOKENS } from './designTokens';

/**
 * A Map, so that words such as "constructor" find nothing, as they would on a plain object.
 */
const NAMED_COLORS = new Map([
  ['transparent', 'transparent'],
  ['white', '#ffffff'],
  ['black', '#000000'],
]);
/** What WCAG 2 asks of ordinary text. */
const MIN_CONTRAST = 4.5;

/** Lower-case "#rrggbb" or "transparent"; nothing for a colour that an element cannot carry. */
export function normalizeColor(value: unknown): string | undefined {
  if (typeof value !== 'string') return undefined;
  const color = value.trim().toLowerCase();
  if (/^#[\da-f]{6}$/.test(color)) return color;
  // Doubles each digit: "#abc" becomes "#aabbcc".
  if (/^#[\da-f]{3}$/.test(color)) return color.replace(/[\da-f]/g, '$&$&');
  return NAMED_COLORS.get(color) ?? readRgbFunction(color);
}

/** As `normalizeColor`; a gradient stands for its first colour. */
export function normalizeColorOrGradient(value: unknown, fallback?: string): string | undefined {
  const color = normalizeColor(value);
  if (color) return color;
  const isGradient = typeof value === 'string' && /^(linear|radial)-gradient\(/i.test(value.trim());
  // Takes up to 8 digits, so that "#ff000080" is refused as a whole instead of being cut to its
  // first six. The fallback is not used in that case.
  const first = isGradient ? /#[\da-f]{3,8}/i.exec(value)?.[0] : undefined;
  return first ? normalizeColor(first) : fallback;
}

/** The wanted colour where it can be read on the background, else one that can. */
export function readableTextColor(wanted: unknown, background?: unknown): string {
  const ground = solidColor(background) ?? CANVAS_DESIGN_TOKENS.canvas;
  const readable = [solidColor(wanted), CANVAS_DESIGN_TOKENS.text].find(
    (color) => color && contrastRatio(color, ground) >= MIN_CONTRAST,
  );
  if (readable) return readable;
  // One of the two always reaches 4.5: even on the worst grey both come to about 4.58.
  return contrastRatio('#000000', ground) > contrastRatio('#ffffff', ground) ? '#000000' : '#ffffff';
}

function solidColor(value: unknown): string | undefined {
  const color = normalizeColor(value);
  return color === 'transparent' ? undefined : color;
}

function readRgbFunction(color: string): string | undefined {
  const parts = /^rgb\(([^()]*)\)$/
    .exec(color)?.[1]
    ?.trim()
    .split(/[\s,]+/);
  // A sign, a fourth channel or a slash before an alpha value fails here.
  if (parts?.length !== 3 || !parts.every((part) => /^(\d+(\.\d*)?|\.\d+)%?$/.test(part))) return undefined;
  // 50% comes out just under 127.5 and rounds to 127, or "7f".
  const channels = parts.map((part) => Number.parseFloat(part) * (part.endsWith('%') ? 2.55 : 1));
  if (channels.some((channel) => channel > 255)) return undefined;
  return `#${channels.map((channel) => Math.round(channel).toString(16).padStart(2, '0')).join('')}`;
}

function contrastRatio(one: string, other: string): number {
  const luminances = [relativeLuminance(one), relativeLuminance(other)];
  // Lighter over darker, so the order of the arguments does not matter; the result runs from 1 to
  // 21.
  return (Math.max(...luminances) + 0.05) / (Math.min(...luminances) + 0.05);
}

function relativeLuminance(color: string): number {
  const linear = (at: number) => {
    const channel = Number.parseInt(color.slice(at, at + 2), 16) / 255;
    return channel <= 0.03928 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
  };
  return 0.2126 * linear(1) + 0.7152 * linear(3) + 0.0722 * linear(5);
}
