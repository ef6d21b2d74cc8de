/*
 * Checks how card options turn into window bounds and into the query of the page's address. Both
 * functions are pure, so each case hands over options and compares the whole result.
 */
import { describe, expect, it } from 'vitest';
import { type CardWindowOptions, cardBounds, cardQuery } from './cardWindow';

describe('the bounds of a card', () => {
  // A width or height of 0 counts as not given: the compact card with width 0 gets its usual 280
  // but keeps the height of 90. Positions are rounded, 1.6 to 2, and count only when both
  // coordinates are finite numbers.
  const cases: readonly (readonly [string, CardWindowOptions, ReturnType<typeof cardBounds>])[] = [
    ['nothing said', {}, { width: 340, height: 460 }],
    ['compact', { size: 'compact' }, { width: 280, height: 220 }],
    ['width alone', { width: 500 }, { width: 500, height: 460 }],
    [
      'a collapsed width',
      { size: 'compact', bounds: { x: 1, y: 2, width: 0, height: 90 } },
      { x: 1, y: 2, width: 280, height: 90 },
    ],
    [
      'bounds before width',
      { width: 500, bounds: { x: 1.6, y: -20, width: 300 } },
      { x: 2, y: -20, width: 300, height: 460 },
    ],
    ['half a position', { bounds: { x: 10 } }, { width: 340, height: 460 }],
    ['a position lost to damage', { bounds: { x: 10, y: Number.NaN } }, { width: 340, height: 460 }],
  ];
  it.each(cases)('%s', (_case, options, bounds) => {
    expect(cardBounds(options)).toEqual(bounds);
  });
});

it('tells the page of a desktop card its key, its layer and its look', () => {
  const appearance = { opacity: 0.8, blur: false, scale: 1, clickThrough: false, blurSupported: false };
  expect(cardQuery('home:focus', { cardId: 'focus', desktop: true, layer: 'top', appearance })).toEqual({
    type: 'home-card',
    cardId: 'focus',
    desktop: '1',
    key: 'home:focus',
    layer: 'top',
    appearance: JSON.stringify(appearance),
  });
  // Without `desktop`, layer and appearance stay out of the address, and a missing size becomes
  // medium.
  expect(cardQuery('w1', { layer: 'top', appearance })).toEqual({
    type: 'widget',
    instanceId: 'w1',
    size: 'medium',
  });
});
