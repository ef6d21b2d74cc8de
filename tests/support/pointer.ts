import type { Locator } from 'playwright-core';
import type { Point } from '../../common/types/system/window';
import type { Program } from './program';
import { waitFor } from './waitFor';

/** On the screen. The windows have no frame. */
export async function middleOf(element: Locator): Promise<Point> {
  await element.waitFor();
  const box = await element.boundingBox();
  if (!box) throw new Error('It is not shown');
  const { x, y } = await element.page().evaluate<Point>('appBridge.window.getBounds()');
  return { x: Math.round(x + box.x + box.width / 2), y: Math.round(y + box.y + box.height / 2) };
}

/** Keeps the pointer moving until the page has noticed, as a hand would. */
async function wiggle({ xdotool }: Program, { x, y }: Point, until: Locator): Promise<void> {
  await waitFor('the drag', async () => {
    await xdotool('mousemove', x + 6, y + 6, 'sleep', 0.03, 'mousemove', x, y);
    return (await until.count()) > 0 || undefined;
  });
}

/** `sign` shows once the drag has begun. */
export async function pickUp(program: Program, element: Locator, sign: Locator): Promise<void> {
  const { x, y } = await middleOf(element);
  await program.xdotool('mousemove', x, y, 'mousedown', 1);
  await wiggle(program, { x: x + 12, y }, sign);
}

export async function dropOn(program: Program, target: Locator): Promise<void> {
  const middle = await middleOf(target);
  const highlighted = target.and(
    program.page.locator('[data-drag-over="true"], [data-global-drag-over="true"]'),
  );
  await wiggle(program, middle, highlighted);
  // The window system hears of the page's consent only in the answer to a later move.
  await wiggle(program, middle, highlighted);
  await program.xdotool('mouseup', 1);
}
