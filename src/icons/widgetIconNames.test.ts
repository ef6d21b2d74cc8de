import { expect, it } from 'vitest';
import { resolveWidgetIcon } from './widgetIconNames';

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
