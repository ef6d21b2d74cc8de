import { isRecord } from '../../../../common/isRecord';

export interface TonePair {
  readonly bg: string;
  readonly stroke: string;
}

const semantics = {
  primary: { bg: '#eef2ff', stroke: '#4f46e5' },
  success: { bg: '#ecfdf5', stroke: '#047857' },
  warning: { bg: '#fffbeb', stroke: '#b45309' },
  danger: { bg: '#fff1f2', stroke: '#be123c' },
  accent: { bg: '#faf5ff', stroke: '#7e22ce' },
  info: { bg: '#ecfeff', stroke: '#0e7490' },
  neutral: { bg: '#f8fafc', stroke: '#64748b' },
} as const;

const { primary, success, warning, accent, info, danger } = semantics;

/** The colours of generated canvases. */
export const CANVAS_DESIGN_TOKENS = {
  canvas: '#f8fafc',
  text: '#172033',
  textSecondary: '#64748b',
  line: '#94a3b8',
  border: '#dce3ed',
  surface: '#ffffff',
  lifeline: '#cbd5e1',
  labelBg: '#ffffff',
  semantics,
  depthPalette: [primary, success, warning, accent, info, danger],
} as const;

const NAMED_TONES = new Map<unknown, TonePair>(Object.entries(semantics));

/** The pair that a tone names or is. What a pair of its own leaves out is empty, so defaults apply. */
export function resolveTone(tone: unknown): TonePair | undefined {
  if (!isRecord(tone)) return NAMED_TONES.get(tone);
  return { bg: String(tone.bg || ''), stroke: String(tone.stroke || '') };
}
