import { describe, expect, it } from 'vitest';
import { externalFileSize, placeInCascade, placeNear } from './placing';

const size = { width: 1000, height: 700 };
const workArea = { x: 1920, y: 30, width: 1600, height: 900 };

describe('a window where something was dropped', () => {
  it.each([
    ['in the middle, held by its title bar', { x: 2700, y: 100 }, { x: 2200, y: 80 }],
    ['at the bottom right corner', { x: 3519, y: 929 }, { x: 2520, y: 230 }],
    ['at the top left corner', { x: 1920, y: 30 }, { x: 1920, y: 30 }],
    ['at half a pixel', { x: 2700.5, y: 100.4 }, { x: 2201, y: 80 }],
  ])('%s', (_where, point, place) => {
    expect(placeNear(point, size, workArea)).toEqual({ ...place, ...size });
  });

  it('is no larger than the screen', () => {
    const small = { x: 0, y: 0, width: 800, height: 600 };
    expect(placeNear({ x: 100, y: 100 }, size, small)).toEqual(small);
  });
});

it('begins the cascade anew with the ninth window', () => {
  const front = { x: 100, y: 100 };
  expect([0, 1, 7, 8].map((open) => placeInCascade(front, open).x - front.x)).toEqual([48, 76, 244, 48]);
});

it('gives whiteboards more room', () => {
  expect(externalFileSize('/home/我/画板.EXCALIDRAW').width).toBe(1120);
  expect(externalFileSize('/home/excalidraw.md').width).toBe(880);
});
