/*
 * Drives a drag manager with mouse events on a small page and checks what it reports. Each test
 * gets a fresh manager, fake timers and a mock for each callback. `press` starts at (300, 300),
 * `moveTo` moves with the button held, and `lieUnderPointer` decides which element is found there,
 * so it has to be called before the frame or the release that asks for it.
 */
import { fireEvent } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, type Mock, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import type { DragCallbacks } from './dragReports';
import { GlobalDragManager } from './GlobalDragManager';

const note = { ...noteRecord({ id: 1 }), tags: [] };
const todo = todoRecord({ id: 2 });

let manager: GlobalDragManager;
/**
 * `-?` makes the optional callbacks required, so a test can read a mock without checking that it
 * exists.
 */
let callbacks: { readonly [Name in keyof DragCallbacks]-?: Mock<Required<DragCallbacks>[Name]> };

beforeEach(() => {
  vi.useFakeTimers();
  // With the manager's default boundary of 50 pixels, x below 50 or above 750 and y above 550 are
  // near an edge. The press at (300, 300) is near none.
  window.innerWidth = 800;
  window.innerHeight = 600;
  document.body.innerHTML = `
    <div data-todo-id="2"><span id="text">买菜</span></div>
    <section data-todo-quadrant="urgent_important"><p id="quadrant"></p></section>
    <section data-calendar-day="2025-03-07"><p id="day"></p></section>`;
  lieUnderPointer(null);
  manager = new GlobalDragManager();
  callbacks = {
    onDragStart: vi.fn(),
    onDragMove: vi.fn(),
    onDragEnd: vi.fn(),
    onCreateWindow: vi.fn(),
    onHoverTargetChange: vi.fn(),
    onBoundaryCheck: vi.fn(),
    onDragCancel: vi.fn(),
  };
  manager.configure(callbacks);
});

afterEach(() => {
  // Takes the listeners off `document`, which outlives the test; the old manager would otherwise
  // react to the next test's events. The timers are still fake here, as the pending ones were made
  // with them.
  manager.stopDrag();
  vi.useRealTimers();
});

it('takes a press for a drag once the pointer has moved more than 10 pixels', () => {
  press('todo');
  // 6 and 8 pixels from the press make a distance of exactly 10, which isn't enough yet.
  moveTo(306, 308);
  expect(manager.isDragging()).toBe(false);
  // The release removes the listeners, so the move after it reports nothing although it goes 100
  // pixels.
  fireEvent.mouseUp(document);
  moveTo(400, 300);
  for (const callback of Object.values(callbacks)) expect(callback).not.toHaveBeenCalled();

  press('todo');
  // The distance is now about 10.16, just over the threshold.
  moveTo(306, 308.2);
  const row = document.querySelector('[data-todo-id]');
  expect(callbacks.onDragStart).toHaveBeenCalledWith(
    expect.objectContaining({ item: todo, startPosition: { x: 300, y: 300 }, sourceElement: row }),
  );
});

it('marks where a todo would go, once per frame', () => {
  const lookUp = lieUnderPointer('#quadrant');
  press('todo');
  moveTo(400, 300);
  // Comes before the next frame, while the first request is still pending, so both moves share one
  // lookup.
  moveTo(410, 300);
  vi.advanceTimersToNextFrame();
  expect(lookUp).toHaveBeenCalledTimes(1);
  const quadrant = document.querySelector('[data-todo-quadrant]');
  expect(quadrant?.getAttribute('data-global-drag-over')).toBe('true');
  expect(callbacks.onHoverTargetChange).toHaveBeenLastCalledWith({
    quadrant: 'urgent_important',
    calendarDay: null,
  });

  // The manager cleans up first, which removes the mark and reports null, and then looks up the
  // element again for `onDragEnd`.
  fireEvent.mouseUp(document, { clientX: 410, clientY: 300 });
  expect(quadrant?.hasAttribute('data-global-drag-over')).toBe(false);
  expect(callbacks.onHoverTargetChange).toHaveBeenLastCalledWith(null);
  expect(callbacks.onDragEnd).toHaveBeenCalledWith(
    expect.objectContaining({ quadrant: 'urgent_important', shouldCreateWindow: false }),
  );
});

it('marks nothing for a note', () => {
  lieUnderPointer('#quadrant');
  press('note');
  moveTo(400, 300);
  vi.advanceTimersToNextFrame();
  expect(document.querySelector('[data-global-drag-over]')).toBeNull();
});

it.each([
  ['nothing', null, true],
  ['a quadrant', '#quadrant', true],
  ['a day', '#day', false],
])('a release at the edge of the window over %s asks for a window: %s', (_, selector, isAsked) => {
  lieUnderPointer(selector);
  press('todo');
  moveTo(20, 300);
  // The screen position differs from that in the window, to show that `onDragEnd` gets the latter
  // and `onCreateWindow` the former.
  fireEvent.mouseUp(document, { clientX: 20, clientY: 300, screenX: 520, screenY: 400 });
  expect(callbacks.onDragEnd).toHaveBeenCalledWith(
    expect.objectContaining({ endPosition: { x: 20, y: 300 }, shouldCreateWindow: isAsked }),
  );
  expect(callbacks.onCreateWindow.mock.calls).toEqual(
    isAsked ? [[{ item: todo, itemType: 'todo', endPosition: { x: 520, y: 400 } }]] : [],
  );
});

it('tells of an edge only when the pointer stays there', () => {
  press('note');
  moveTo(20, 300);
  expect(document.body.style.cursor).toBe('copy');
  // Leaving the edge within 16 ms replaces the pending report, and so does reaching the bottom.
  // Only the last of the three timers fires.
  moveTo(300, 300);
  moveTo(300, 590);
  vi.advanceTimersByTime(16);
  expect(callbacks.onBoundaryCheck.mock.calls).toEqual([
    [{ isNearBoundary: true, boundaryPosition: 'bottom', currentPosition: { x: 300, y: 590 } }],
  ]);
});

it('drops nothing when the button was released out of reach', () => {
  lieUnderPointer('#day');
  press('todo');
  moveTo(400, 300);
  // No button is held any more, so the manager cancels the drag and stops listening; the `mouseup`
  // that follows finds no listener.
  fireEvent.mouseMove(document, { clientX: 420, clientY: 300, buttons: 0 });
  fireEvent.mouseUp(document, { clientX: 420, clientY: 300 });
  expect(callbacks.onDragCancel).toHaveBeenCalledTimes(1);
  expect(callbacks.onDragEnd).not.toHaveBeenCalled();
  expect(document.body.style.cursor).toBe('');
});

function press(itemType: 'note' | 'todo'): void {
  // Called from inside a listener because the browser sets `currentTarget` only while the event is
  // being dispatched. `once` keeps an earlier press from starting again at the next one.
  const listen = (event: MouseEvent) => manager.startDrag(event, itemType === 'note' ? note : todo, itemType);
  document.body.addEventListener('mousedown', listen, { once: true });
  const text = document.querySelector('#text') ?? document.body;
  fireEvent.mouseDown(text, { clientX: 300, clientY: 300 });
}

function moveTo(clientX: number, clientY: number): void {
  // `buttons: 1` says that the button is held; with 0 the manager would cancel the drag.
  fireEvent.mouseMove(document, { clientX, clientY, buttons: 1 });
}

/** The test's document has no layout that could be asked. */
function lieUnderPointer(selector: string | null) {
  const lookUp = vi.fn(() => (selector ? document.querySelector(selector) : null));
  document.elementFromPoint = lookUp;
  return lookUp;
}
