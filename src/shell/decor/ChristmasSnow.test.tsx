/*
 * Renders the seasonal layer and drives it from outside, with window events, typing and a faked
 * visibility, then looks in the page for sparks and the surprise image. Fake timers move the clock
 * and the timeouts together, so the pauses can be tested to the millisecond.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { ChristmasSnow } from './ChristmasSnow';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));
const surprise = () =>
  document.querySelector('[data-christmas-surprise]')?.getAttribute('data-christmas-surprise');
/**
 * The first spark stands for its burst: each burst has its own key, so a new one brings a new
 * element.
 */
const spark = () => screen.queryAllByText('✦')[0];

function celebrate(times: number, kind?: string) {
  for (let done = 0; done < times; done++) {
    fireEvent(window, new CustomEvent('zezar:christmas-celebrate', { detail: { kind } }));
  }
}

function setHidden(isHidden: boolean) {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden);
  fireEvent(document, new Event('visibilitychange'));
}

it('bursts keep 650 ms apart, and surprises 45 s', () => {
  renderInPage(<ChristmasSnow />);
  celebrate(1);
  const first = spark();
  wait(649);
  celebrate(1);
  expect(spark()).toBe(first);
  expect(surprise()).toBeUndefined();
  wait(1);
  celebrate(1);
  expect(spark()).not.toBe(first);
  expect(surprise()).toBe('sleigh');

  wait(44_999);
  expect(spark()).toBeUndefined();
  celebrate(3);
  expect(surprise()).toBeUndefined();
  wait(1);
  celebrate(3, 'note');
  expect(surprise()).toBe('tree');
});

it('a hidden page counts nothing, and drops what was shown', () => {
  renderInPage(<ChristmasSnow />);
  setHidden(true);
  // If these two counted, the first note after showing the page again would already bring the
  // tree.
  celebrate(2, 'note');
  setHidden(false);
  celebrate(2, 'note');
  expect(surprise()).toBeUndefined();
  celebrate(1, 'note');
  expect(surprise()).toBe('tree');
  setHidden(true);
  expect(surprise()).toBeUndefined();
});

it('with reduced motion gifts stand for the sleigh, and nothing bursts', () => {
  renderInPage(<ChristmasSnow />);
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  celebrate(3, 'todo');
  expect([surprise(), spark()]).toEqual(['gifts', undefined]);
});

it('steady writing in the rich text brings the snowman, and the layer leaves no mark behind', () => {
  const { unmount } = renderInPage(
    <>
      <ChristmasSnow />
      <p className="ProseMirror">note</p>
      <p>title</p>
    </>,
  );
  // Sixteen inputs at one moment meet the number but not the time. After 8 seconds, the title and
  // the composing input are passed over, and the next plain one brings the snowman.
  for (let key = 0; key < 16; key++) fireEvent.input(screen.getByText('note'));
  wait(8000);
  fireEvent.input(screen.getByText('title'));
  fireEvent.input(screen.getByText('note'), { isComposing: true });
  expect(surprise()).toBeUndefined();
  fireEvent.input(screen.getByText('note'));
  expect(surprise()).toBe('snowman');

  expect(document.documentElement.dataset.zezarChristmas).toBe('true');
  unmount();
  expect(document.documentElement.dataset.zezarChristmas).toBeUndefined();
});
