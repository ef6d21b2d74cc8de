/*
 * Plays both halves of a double click by hand, with `detail` as the browser's count of presses,
 * and looks at which of them still reach the page. The guard listens on the window for the whole
 * run and remembers the latest first half, so each test begins with a press of `detail` 1. What
 * counts as the same target is tried for a button, a text that is being written and plain elements
 * known only by their place.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { guardDoubleClicks } from './guardDoubleClicks';

beforeAll(guardDoubleClicks);

const pressed: string[] = [];

/** The first press of "a" may replace what lies under the pointer. */
function Page({ after }: { readonly after: 'same' | 'next' }) {
  const [count, setCount] = useState(0);
  const press = (name: string) => () => {
    pressed.push(name);
    setCount((last) => last + 1);
  };
  // A new name is a new key, so React replaces the button. With "same" only the icon is replaced,
  // and the guard has to recognise the button around it.
  const isNext = count > 0 && after === 'next';
  const name = isNext ? 'b' : 'a';
  return (
    <button
      key={name}
      type="button"
      data-testid="under"
      onClick={press(name)}
      onDoubleClick={press(`${name} twice`)}
    >
      <svg key={count} data-testid="icon" />
    </button>
  );
}

function half(detail: number): void {
  // Looked up for each half, since the first may have replaced what the second falls on.
  const target = screen.queryByTestId('icon') ?? screen.getByTestId('under');
  act(() => {
    // The guard decides here, and the click and double click that follow go by that decision.
    fireEvent.mouseDown(target, { detail });
    fireEvent.click(target, { detail });
    if (detail === 2) fireEvent.doubleClick(target, { detail });
  });
}

it.each([
  ['a button that has got another icon', 'same', ['a', 'a', 'a twice']],
  ['the next row’s button', 'next', ['a']],
] as const)(
  'gives the second half of a double click to %s only if the first half pressed it',
  (_, after, heard) => {
    pressed.length = 0;
    render(<Page after={after} />);
    for (const detail of [1, 2]) half(detail);
    expect(pressed).toEqual(heard);
  },
);

// Both presses are the first of their window, with `detail` 1, so only place and time can join
// them to the one elsewhere: 150 ms lies within the guard's 500, 2000 doesn't.
it.each([
  ['the second half of a double click that began in another window', 150, []],
  ['a later press in the same place', 2000, ['a']],
] as const)('hears %s', async (_, pause, heard) => {
  pressed.length = 0;
  render(<Page after="same" />);
  const other = new BroadcastChannel('zezar:presses');
  onTestFinished(() => other.close());
  other.postMessage({ x: 0, y: 0, time: Date.now() - pause });
  // The message arrives later, not during the call. After this wait the press is some 200 ms old,
  // still near enough.
  await new Promise((resolve) => setTimeout(resolve, 50));
  half(1);
  expect(pressed).toEqual(heard);
});

it('lets words be selected in a text that draws them anew, and not in one to which a link has led', () => {
  const text = (key: string) => (
    <div key={key} contentEditable suppressContentEditableWarning data-testid="text">
      <a href="#x">one</a>
    </div>
  );
  const { rerender } = render(text('first'));
  expect(fireEvent.mouseDown(screen.getByText('one'), { detail: 1 })).toBe(true);
  // The pressed link is gone from the page, but the text around it is the same element, so the
  // second half is let through.
  screen.getByTestId('text').innerHTML = '<a href="#x">one</a>';
  expect(fireEvent.mouseDown(screen.getByText('one'), { detail: 2 })).toBe(true);
  // Another key makes another text. The first half still counts as pressed in the old one, and
  // `false` means that the press was cancelled.
  rerender(text('second'));
  expect(fireEvent.mouseDown(screen.getByText('one'), { detail: 2 })).toBe(false);
});

it('passes over a day of a calendar that has come to lie under the pointer', () => {
  const pressed = vi.fn();
  const days = (lefts: Readonly<Record<string, number>>) =>
    Object.entries(lefts).map(([name, left]) => {
      // The guard asks for the box of what was pressed first, so each day is given one. The
      // presses fall at 0, 0.
      const place = (element: HTMLElement | null) =>
        element && Object.assign(element, { getBoundingClientRect: () => new DOMRect(left, 0, 9, 9) });
      return <div key={name} ref={(element) => void place(element)} data-testid={name} />;
    });
  const click = (name: string, detail: number) => {
    fireEvent.mouseDown(screen.getByTestId(name), { detail });
    fireEvent.click(screen.getByTestId(name), { detail });
  };
  document.body.addEventListener('click', pressed);
  onTestFinished(() => document.body.removeEventListener('click', pressed));
  const { rerender } = render(days({ a: 0 }));
  click('a', 1);
  // Now "a" reaches from 20 to 29 and no longer holds the point. It is still in the page, so its
  // place alone decides.
  rerender(days({ a: 20, b: 0 }));
  click('b', 2);
  expect(pressed).toHaveBeenCalledTimes(1);
});
