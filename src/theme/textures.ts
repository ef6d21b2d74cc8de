/*
 * Turns the name of a pattern into the background style of an element. `textureBackgroundStyle`
 * maps an old name to a current one, finds its preset and stacks a tile of noise, the preset's
 * gradients and a thin tint of the primary colour over the base colour. The noise is an SVG filter
 * written into a data URL, so it needs no image file. The strength acts on the grain, the tint and
 * the opacity of the whole.
 */
import { clamp } from '../utils/clamp';
import type { ColorMode } from './useColorMode';

export interface TexturePreset {
  readonly id: string;
  readonly name: string;
  readonly detail: string;
  /**
   * The names of this field and the next are those of `ColorMode`, because `preset[mode]` reads
   * the base colour by them.
   */
  readonly light: string;
  readonly dark: string;
  /** Of the noise. Two values, across and down, stretch the grain into lines. */
  readonly frequency: string;
  readonly seed: number;
  /** The grain is lit from the side, like an embossed surface. */
  readonly relief?: boolean;
  /** The gradients beneath the grain, top first, given the colour of highlights. */
  readonly sheen: (highlight: string) => readonly string[];
}

const white = (alpha: number) => `rgba(255, 255, 255, ${alpha})`;
const black = (alpha: number) => `rgba(0, 0, 0, ${alpha})`;
/**
 * Each thread is followed by a gap of twice its width: with a width of 2, colour runs from 0 to
 * 2px and nothing from 2 to 6px.
 */
const threads = (degrees: number, color: string, width: number) =>
  `repeating-linear-gradient(${degrees}deg, ${color} 0 ${width}px, transparent ${width}px ${3 * width}px)`;

export const BACKGROUND_TEXTURES: readonly TexturePreset[] = [
  {
    id: 'leather',
    name: '细纹皮革',
    detail: '温润 · 压纹',
    light: '#d3bba2',
    dark: '#392e27',
    frequency: '.055',
    seed: 8,
    relief: true,
    sheen: (highlight) => [`linear-gradient(135deg, ${highlight}, transparent 45%, ${black(0.13)})`],
  },
  {
    id: 'steel',
    name: '拉丝钢',
    detail: '冷调 · 金属光泽',
    light: '#cdd3d8',
    dark: '#353d46',
    frequency: '.012 .75',
    seed: 3,
    sheen: (highlight) => [
      `linear-gradient(105deg, transparent 5%, ${highlight} 28%, ${black(0.09)} 49%, ${highlight} 67%, transparent 92%)`,
    ],
  },
  {
    id: 'paper',
    name: '棉质纸',
    detail: '柔和 · 纤维颗粒',
    light: '#f1ece1',
    dark: '#302e29',
    frequency: '.7',
    seed: 2,
    sheen: () => [`linear-gradient(110deg, ${white(0.08)}, transparent)`],
  },
  {
    id: 'linen',
    name: '天然亚麻',
    detail: '细密 · 交织肌理',
    light: '#ded7c8',
    dark: '#37352f',
    frequency: '.45',
    seed: 5,
    sheen: () => [threads(0, white(0.12), 1), threads(90, black(0.045), 1)],
  },
  {
    id: 'frost',
    name: '磨砂玻璃',
    detail: '清透 · 雾面微粒',
    light: '#dce6ea',
    dark: '#29353c',
    frequency: '.9',
    seed: 11,
    sheen: (highlight) => [
      `radial-gradient(ellipse at 20% 10%, ${highlight}, transparent 65%)`,
      'radial-gradient(ellipse at 90% 90%, rgba(90, 140, 160, 0.09), transparent 70%)',
    ],
  },
  {
    id: 'carbon',
    name: '碳纤维',
    detail: '深邃 · 精密编织',
    light: '#727b82',
    dark: '#21262b',
    frequency: '.6',
    seed: 7,
    sheen: () => [threads(45, black(0.17), 2), threads(135, white(0.1), 2)],
  },
];

/** Patterns of earlier versions, which stored settings may still name. */
export const LEGACY_PATTERN_ALIASES: ReadonlyMap<string, string> = new Map([
  ['dots', 'paper'],
  ['arcTiles', 'paper'],
  ['grid', 'steel'],
  ['waves', 'leather'],
  ['contour', 'leather'],
  ['cross', 'linen'],
  ['isometric', 'carbon'],
  ['orbit', 'frost'],
]);

/**
 * An id without an alias passes unchanged, known or not; the search among the presets decides
 * whether it is a texture.
 */
export function resolveTexturePreset(id: string): string {
  return LEGACY_PATTERN_ALIASES.get(id) ?? id;
}

interface TextureStyle {
  readonly backgroundColor?: string;
  readonly backgroundImage?: string;
  readonly backgroundSize?: string;
  readonly opacity?: number;
}

/**
 * Pixels. The SVG and `backgroundSize` both use it, so the noise is drawn at its own size.
 */
const TILE = 256;

/** Empty for a pattern that is no texture. A strength above 1 deepens grain and tint. */
export function textureBackgroundStyle(
  pattern: string,
  primaryColor: string,
  strength = 1,
  mode: ColorMode = 'light',
): TextureStyle {
  const preset = BACKGROUND_TEXTURES.find(({ id }) => id === resolveTexturePreset(pattern));
  if (!preset) return {};
  // With `#6366f1` and strength 1 this is `rgba(99, 102, 241, 0.035)`; from strength 2 on, the
  // share stays at 0.070.
  const tint = `rgba(${readChannels(primaryColor).join(', ')}, ${(Math.min(strength, 2) * 0.035).toFixed(3)})`;
  // The tint is a gradient between equal colours, because a plain colour can't be a layer of
  // `background-image`.
  const layers = [...preset.sheen(white(mode === 'dark' ? 0.08 : 0.38)), `linear-gradient(${tint}, ${tint})`];
  // The first image lies on top, and the sizes follow the same order. Below strength 1 the opacity
  // fades everything, in addition to the weaker grain and tint; above 1 only those two still grow.
  return {
    backgroundColor: preset[mode],
    backgroundImage: [buildGrainTexture(preset, strength), ...layers].join(', '),
    backgroundSize: [`${TILE}px ${TILE}px`, ...layers.map(() => 'auto')].join(', '),
    opacity: clamp(strength, 0, 1),
  };
}

/**
 * The light takes the alpha channel of the noise as heights.
 */
const RELIEF =
  '<feDiffuseLighting surfaceScale="2.2" diffuseConstant="1.1" lighting-color="white">' +
  '<feDistantLight azimuth="225" elevation="48"/></feDiffuseLighting>';
/**
 * Turbulence makes noise in all colours; without this the grain would be speckled.
 */
const GREY = '<feColorMatrix type="saturate" values="0"/>';

/** A tile of noise, as a CSS image. */
export function buildGrainTexture({ frequency, seed, relief }: TexturePreset, strength: number): string {
  // Strength 1 gives 0.220, and the cap of 0.7 is reached a little above 3.
  const opacity = Math.min(0.7, 0.22 * strength).toFixed(3);
  // The noise is stitched at the edges of the filter's region, which by default is larger than the tile.
  const svg =
    `<svg xmlns="http://www.w3.org/2000/svg" width="${TILE}" height="${TILE}">` +
    '<filter id="grain" x="0" y="0" width="100%" height="100%">' +
    `<feTurbulence type="fractalNoise" baseFrequency="${frequency}" numOctaves="3" seed="${seed}" stitchTiles="stitch"/>` +
    `${relief ? RELIEF : GREY}</filter>` +
    `<rect width="100%" height="100%" filter="url(#grain)" opacity="${opacity}"/></svg>`;
  // Unencoded, the quotes in the SVG would end the CSS string, and the `#` of `url(#grain)` would
  // cut off the rest as a fragment.
  return `url("data:image/svg+xml,${encodeURIComponent(svg)}")`;
}

/**
 * Reads six hex digits, with or without `#`. Anything else, such as `#fff` or `rgb(…)`, gives the
 * fixed channels at the end.
 */
function readChannels(color: string): readonly number[] {
  const digits = /^#?([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(color);
  return digits ? digits.slice(1).map((pair) => Number.parseInt(pair, 16)) : [99, 102, 241];
}
