/*
 * Names the layers of the memory and gives each its shade of the primary colour, for lookup by id.
 */
import { alpha, type Theme } from '@mui/material/styles';
import type { MemoryLayer } from '../../../common/types/ai/memory';

export type LayerChoice = MemoryLayer | 'all';

/** From what lasts to what passes. The shade is the opacity of the primary colour. */
export const MEMORY_LAYER_LABELS = [
  { id: 'profile', label: '偏好', shade: 1 },
  { id: 'semantic', label: '知识', shade: 0.68 },
  { id: 'episodic', label: '近况', shade: 0.42 },
  { id: 'artifact', label: '笔记与待办', shade: 0.2 },
] as const;

const UNKNOWN_SHADE = 0.3;

const findLayer = (layer: string) => MEMORY_LAYER_LABELS.find(({ id }) => id === layer);

/**
 * Undefined for "all" and for an id not in the table; callers supply their own text or leave it
 * out.
 */
export function layerLabel(layer: string): string | undefined {
  return findLayer(layer)?.label;
}

/**
 * An unknown layer still gets a colour, at 0.3, between 笔记与待办 and 近况.
 */
export function layerColor({ palette }: Theme, layer: string): string {
  return alpha(palette.primary.main, findLayer(layer)?.shade ?? UNKNOWN_SHADE);
}
