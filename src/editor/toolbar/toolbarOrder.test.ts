/*
 * Pins down how a toolbar order is tidied and how many entries fit a given width. Orders are
 * written as strings with spaces between the ids, so that each case reads like the bar itself.
 */
import { expect, it } from 'vitest';
import { arrangeToolbar, countFitting, DEFAULT_TOOLBAR_ORDER } from './toolbarOrder';

/**
 * A null order stays null and so falls back to the default order, whereas a string counts as the
 * user's choice.
 */
const arrange = (order: string | null, offered: string) =>
  arrangeToolbar(order?.split(' ') ?? null, (id) => offered.split(' ').includes(id)).join(' ');

it.each([
  ['has its own order without a choice', null, 'link italic heading', 'heading | italic | link'],
  ['shows nothing that the choice lacks', 'link heading', 'heading bold link', 'link heading'],
  ['leaves out what it does not offer', 'bold | aiChat | gone | link', 'bold link', 'bold | link'],
  ['ends without a line when the rest is not offered', '| bold |', 'bold', 'bold'],
  ['shows a tool once', 'bold link bold', 'bold link', 'bold link'],
])('%s', (_, order, offered, shown) => {
  expect(arrange(order, offered)).toBe(shown);
});

// The sums are the side spacing of 2 × 8, then tool, line and tool. One pixel less drops two
// entries, as the line would leave no place for the menu button.
it.each([
  ['all, without room for the menu', 16 + 36 + 9 + 36, false, 3],
  ['one, because the menu needs a place too', 16 + 36 + 9 + 35, false, 1],
  ['none', 16 + 71, false, 0],
  ['less beside the view switch', 16 + 36 + 9 + 36, true, 0],
])('fits %s', (_, width, hasViewSwitch, count) => {
  expect(countFitting(['bold', '|', 'link'], width, hasViewSwitch)).toBe(count);
});

it('fits every tool into a wide window', () => {
  expect(countFitting(DEFAULT_TOOLBAR_ORDER, 1200, true)).toBe(DEFAULT_TOOLBAR_ORDER.length);
});
