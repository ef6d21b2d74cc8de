/*
 * Drives the whole drag through real mouse events: a row is pressed and moved, the card follows,
 * and a release at the edge opens a window or the card goes back. The clock is faked, so frames
 * and the reset after a drag happen only when a test advances it. The card is found by the note's
 * content, which the row itself doesn't show.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { PageTheme } from '../../theme/PageTheme';
import { useDragAnimation } from './DragAnimationContext';
import { DragAnimationProvider } from './DragAnimationProvider';
import { DRAG_END_RESET_MS } from './dragCard';

const note = { ...noteRecord({ id: 1, title: '旅行计划', content: '带上地图' }), tags: [] };
const card = () => screen.queryByText('带上地图');
const row = () => screen.getByRole('button');

const openWindow = vi.fn();
const onCreateWindow = vi.fn();
const onCreateWindowError = vi.fn();
/**
 * Called in every render of the list, so its count shows whether a drag draws the page anew.
 */
const drawList = vi.fn();
let stopDrag: () => void;

function NoteList() {
  drawList();
  const { createAnimatedDragHandler } = useDragAnimation();
  const drag = createAnimatedDragHandler('note', openWindow, { onCreateWindow, onCreateWindowError });
  stopDrag = drag.stopDrag;
  return (
    <button type="button" style={{ opacity: 0.9 }} onMouseDown={(event) => drag.handleDragStart(event, note)}>
      row
    </button>
  );
}

// The window is 800 by 600, which puts a pointer at y = 590 within 10 px of the lower edge. No
// element is ever found under the pointer, so no drop target gets in the way.
beforeEach(() => {
  vi.useFakeTimers();
  window.innerWidth = 800;
  window.innerHeight = 600;
  document.elementFromPoint = () => null;
  render(
    <PageTheme mode="light">
      <DragAnimationProvider>
        <NoteList />
      </DragAnimationProvider>
    </PageTheme>,
  );
});

// The drag is stopped while the page and the faked clock still exist; otherwise its listeners or
// timers could reach into the next test.
afterEach(() => {
  act(() => stopDrag());
  cleanup();
  vi.resetAllMocks();
  vi.useRealTimers();
});

it('lets a card follow the pointer without drawing the page anew', () => {
  startDrag();
  expect(card()).not.toBeNull();
  expect(row().style.opacity).toBe('0.35');
  const box = findBox();
  expect(box.style.transform).toBe('translate3d(0px, 0px, 0)'); // where the row is

  moveTo(350, 300);
  // Both moves fall before the next frame, so only the last one counts. The card was grabbed at
  // (204, 36) from its corner: 400 - 204 = 196 and 320 - 36 = 284.
  moveTo(400, 320);
  act(() => vi.advanceTimersToNextFrame());
  expect(box.style.transform).toBe('translate3d(196px, 284px, 0)');
  // The one call is the first render; neither the start nor the moves added another.
  expect(drawList).toHaveBeenCalledTimes(1);
});

it('takes the card back after a release that means nothing', () => {
  startDrag();
  fireEvent.mouseUp(document, { clientX: 400, clientY: 300 });
  // The row gets its own opacity back at once, while the card stays in the page until the reset
  // time has passed.
  expect(row().style.opacity).toBe('0.9');
  expect(findBox().style.transform).toBe('translate3d(0px, 0px, 0)');
  act(() => vi.advanceTimersByTime(DRAG_END_RESET_MS));
  expect(card()).toBeNull();
  expect(openWindow).not.toHaveBeenCalled();
});

it('leaves no card behind when a drag is stopped', () => {
  startDrag();
  act(() => stopDrag());
  act(() => vi.advanceTimersByTime(DRAG_END_RESET_MS));
  expect(card()).toBeNull();
  expect(row().style.opacity).toBe('0.9');
});

it('opens a window where the card is dropped at the edge, and tells how that went', async () => {
  startDrag();
  moveTo(400, 590);
  act(() => vi.advanceTimersByTime(16));
  expect(screen.queryByText('释放创建独立窗口')).not.toBeNull();
  await dropAt(590);
  // The window gets the position on the screen, not the one in the page, which was (400, 590).
  expect(openWindow).toHaveBeenCalledWith(note, { x: 1400, y: 900 });
  expect(onCreateWindow).toHaveBeenCalledTimes(1);

  const failure = new Error('no display');
  openWindow.mockRejectedValue(failure);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  startDrag();
  await dropAt(590);
  expect(onCreateWindowError).toHaveBeenCalledWith(failure, expect.objectContaining({ item: note }));
  // Still the one call from the first drop: a failed opening must not be reported as a success
  // too.
  expect(onCreateWindow).toHaveBeenCalledTimes(1);
});

/**
 * The press is followed by a move of 20 px, after which the tests expect the card to be there.
 */
function startDrag(): void {
  fireEvent.mouseDown(row(), { clientX: 300, clientY: 300 });
  moveTo(320, 300);
}

function moveTo(clientX: number, clientY: number): void {
  fireEvent.mouseMove(document, { clientX, clientY, buttons: 1 });
}

async function dropAt(clientY: number): Promise<void> {
  // The asynchronous `act` also lets the promise of the opened window settle, so that the
  // callbacks have run before the expectations.
  await act(async () => {
    fireEvent.mouseUp(document, { clientX: 400, clientY, screenX: 1400, screenY: 900 });
  });
}

/** The outermost box of the card, which moves. */
function findBox(): HTMLElement {
  // The portal puts the card straight into the body, so this finds the box whose transform follows
  // the pointer and not the inner one, which only scales and tilts.
  const box = card()?.closest<HTMLElement>('body > *');
  if (!box) throw new Error('There is no card');
  return box;
}
