/*
 * Builds the fixed list of quadrants that the board draws, with flags, colour and text keys
 * derived from the key and a name.
 */
import type { TodoQuadrant } from '../../../common/types/todos/todo';
import { getPriorityColor, getPriorityFromFlags } from '../shared/priorities';
import { QUADRANT_FLAGS } from '../shared/quadrantFlags';

/** From left to right, then from top to bottom. */
export const QUADRANTS = [
  describe('urgent_important', 'urgentImportant'),
  describe('not_urgent_important', 'importantNotUrgent'),
  describe('urgent_not_important', 'urgentNotImportant'),
  describe('not_urgent_not_important', 'neitherUrgentNorImportant'),
] as const;

export type Quadrant = (typeof QUADRANTS)[number];

/**
 * For `urgentImportant` the keys are `quadrant.urgentImportant` and
 * `quadrant.urgentImportantDesc`. The type parameter keeps them as literal types, so `t` can check
 * them.
 */
function describe<Name extends string>(key: TodoQuadrant, name: Name) {
  const flags = QUADRANT_FLAGS[key];
  const color = getPriorityColor(getPriorityFromFlags(flags.isImportant, flags.isUrgent));
  return { key, flags, color, titleKey: `quadrant.${name}`, subtitleKey: `quadrant.${name}Desc` } as const;
}
