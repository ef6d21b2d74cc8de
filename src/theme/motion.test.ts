/*
 * Pins the full text of both shorthands; a preset without `iteration` has to end in `forwards`.
 */
import { expect, it } from 'vitest';
import { animationCss, TRANSITIONS, transitionCss } from './motion';

it('writes the shorthands of CSS', () => {
  expect(transitionCss(TRANSITIONS.button)).toBe('all 0.12s cubic-bezier(0.32, 0.72, 0, 1)');
  expect(animationCss(TRANSITIONS.completion)).toBe(
    'greenSweep 0.12s cubic-bezier(0.32, 0.72, 0, 1) forwards',
  );
});
