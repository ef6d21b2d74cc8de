/*
 * Checks that widget icon names and emoji resolve to the expected icon, and that anything unknown
 * falls back to a general one.
 */
import { expect, it } from 'vitest';
import { WIDGET_ICON_NAMES } from '../../common/widgetVocabulary';
import { resolveWidgetIcon } from './widgetIconNames';

// The word "constructor" is tried because a plain object lookup would find an inherited member
// under it.
it.each([
  ['star', 'StarIcon'],
  ['  star ', 'StarIcon'],
  ['check', 'ZezarTodoIcon'],
  ['🃏', 'CardsIcon'],
  ['⭐\uFE0F', 'StarIcon'],
  ['\u2764\uFE0F', 'HeartIcon'],
  ['\u2764', 'WidgetIcon'],
  ['🦄', 'WidgetIcon'],
  ['constructor', 'WidgetIcon'],
  ['', 'WidgetIcon'],
  [undefined, 'WidgetIcon'],
])('draws "%s" as %s', (icon, expected) => {
  expect(resolveWidgetIcon(icon).displayName).toBe(expected);
});

it('has an icon of its own for each name that widgets are offered', () => {
  // A Set drops repeats, so two names sharing an icon make it smaller.
  expect(new Set(WIDGET_ICON_NAMES.map(resolveWidgetIcon)).size).toBe(WIDGET_ICON_NAMES.length);
});
