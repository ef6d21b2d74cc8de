import { describe, expect, it } from 'vitest';
import { concealedX, dockedPosition, findDock, isAtEdge } from './docking';

const left = { x: 0, y: 0, width: 1920, height: 1040 };
const lowerRight = { x: 1920, y: 400, width: 1280, height: 1024 };
const both = [left, lowerRight];
const windowAt = (x: number, y: number) => ({ x, y, width: 294, height: 104 });

describe('the edge at which a window docks', () => {
  it.each([
    ['within reach of the left edge', windowAt(12, 500), left, both, 'left'],
    ['out of reach', windowAt(13, 500), left, both, undefined],
    ['half beyond the edge', windowAt(-150, 500), left, both, 'left'],
    ['the outer right edge', windowAt(1920 + 1280 - 294 - 12, 600), lowerRight, both, 'right'],
    ['between two screens', windowAt(1920 - 294, 500), left, both, undefined],
    ['where the other screen does not reach', windowAt(1920 - 294, 100), left, both, 'right'],
    ['where it just reaches', windowAt(1920 - 294, 297), left, both, undefined],
    ['between two screens, from the other side', windowAt(1920, 500), lowerRight, both, undefined],
  ])('%s', (_where, window, workArea, workAreas, side) => {
    expect(findDock(window, workArea, workAreas)?.side).toBe(side);
  });
});

it('keeps a docked window on its screen from top to bottom', () => {
  const dock = { side: 'right', workArea: left } as const;
  expect(dockedPosition(dock, windowAt(1700, -30))).toEqual({ x: 1626, y: 0 });
  expect(dockedPosition(dock, windowAt(1700, 1000))).toEqual({ x: 1626, y: 936 });
});

it('leaves a strip, and comes back when the pointer touches the edge beside it', () => {
  const docks = [
    { side: 'left', workArea: left },
    { side: 'right', workArea: left },
  ] as const;
  const concealed = docks.map((dock) => concealedX(dock, windowAt(0, 100)));
  expect(concealed).toEqual([-282, 1908]);

  const [atLeft, atRight] = docks;
  const answers = (dock: (typeof docks)[number], x: number, y: number) =>
    isAtEdge({ x, y }, dock, windowAt(concealedX(dock, windowAt(0, 100)), 100));
  expect([answers(atLeft, 14, 150), answers(atLeft, 15, 150)]).toEqual([true, false]);
  expect([answers(atRight, 1905, 150), answers(atRight, 1904, 150)]).toEqual([true, false]);
  expect([answers(atLeft, 0, 97), answers(atLeft, 0, 96)]).toEqual([true, false]);
});
