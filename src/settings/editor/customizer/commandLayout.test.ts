/*
 * Checks the pure list operations behind moving commands: the move itself, the tidying of
 * separators and the target of an arrow key. Lists are written as text with spaces to keep the
 * cases readable.
 */
import { expect, it } from 'vitest';
import { compactToolbarSeparators, gapForKey, moveCommand } from './commandLayout';

/**
 * `gone` stands for an id without special treatment: moves must carry it along.
 */
const LAYOUT = { toolbar: ['heading', '|', 'bold', 'italic', '|', 'gone'], floating: ['aiChat'] };

// Indexes count the moved entry's old place. Bold, at 2, dropped at 5 lands behind the second
// separator, although only four entries precede it afterwards.
it.each([
  ['bold', 'toolbar', 'toolbar', 3, 'heading | bold italic | gone', 'aiChat'],
  ['bold', 'toolbar', 'toolbar', 5, 'heading | italic | bold gone', 'aiChat'],
  ['bold', 'toolbar', 'toolbar', 6, 'heading | italic | gone bold', 'aiChat'],
  ['italic', 'toolbar', 'toolbar', 1, 'heading italic | bold | gone', 'aiChat'],
  ['heading', 'toolbar', 'hidden', 0, 'bold italic | gone', 'aiChat'],
  ['bold', 'toolbar', 'floating', 0, 'heading | italic | gone', 'bold aiChat'],
  ['aiChat', 'floating', 'hidden', 0, 'heading | bold italic | gone', ''],
  ['link', 'hidden', 'toolbar', 2, 'heading | link bold italic | gone', 'aiChat'],
] as const)('moves %s from %s to %s at %i', (id, from, zone, index, toolbar, floating) => {
  const moved = moveCommand(LAYOUT, { id, zone: from }, { zone, index });
  expect([moved.toolbar.join(' '), moved.floating.join(' ')]).toEqual([toolbar, floating]);
});

// Drops the leading, the doubled and the trailing separator; a list of nothing else ends up empty.
it.each([
  ['| bold | | italic |', ['bold', '|', 'italic']],
  ['| | |', []],
])('tidies the separators of "%s"', (order, tidy) => {
  expect(compactToolbarSeparators(order.split(' '))).toEqual(tidy);
});

// Bold stands at 2: right means gap 4, because gap 3 lies directly behind it and would change
// nothing.
it.each([
  ['bold', 'ArrowLeft', { zone: 'toolbar', index: 1 }],
  ['bold', 'ArrowRight', { zone: 'toolbar', index: 4 }],
  ['bold', 'ArrowDown', { zone: 'floating', index: 1 }],
  ['bold', 'ArrowUp', undefined],
  ['heading', 'ArrowLeft', undefined],
])('finds where %s goes on %s', (id, key, gap) => {
  expect(gapForKey(LAYOUT, { id, zone: 'toolbar' }, key)).toEqual(gap);
});
