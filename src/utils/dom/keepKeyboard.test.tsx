/*
 * Checks where the keyboard ends up once `keepKeyboard` listens on the window. Each row of the
 * table renders the same page, clicks the element that is to begin with the keyboard, performs one
 * action and compares `document.activeElement` with the expected element. Two further tests look
 * at events instead: the blur that a text must still hear, and the key that is handed on to it.
 * The listeners and the `left` mock are shared by all tests.
 */
import ButtonBase from '@mui/material/ButtonBase';
import Menu from '@mui/material/Menu';
import Slider from '@mui/material/Slider';
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { beforeAll, expect, it, vi } from 'vitest';
import { keepKeyboard } from './keepKeyboard';

beforeAll(() => {
  // Each call would add a further set of listeners with a holder of its own, so it is made once.
  keepKeyboard();
  Element.prototype.hasPointerCapture = () => false;
});

const left = vi.fn();

function Page() {
  const [anchor, setAnchor] = useState<Element | null>(null);
  return (
    <>
      <p>title</p>
      <pre data-testid="blank">{'\n'}</pre>
      <textarea defaultValue="milk" onBlur={left} />
      <input aria-label="search" />
      <ButtonBase role="listitem" tabIndex={-1}>
        row
      </ButtonBase>
      <button type="button">pin</button>
      <label>
        on top
        <input type="checkbox" />
      </label>
      <button type="button" onClick={(event) => setAnchor(event.currentTarget)}>
        more
      </button>
      <Menu open={anchor !== null} anchorEl={anchor} onClose={() => setAnchor(null)}>
        <li>entry</li>
      </Menu>
      <Slider data-testid="slider" />
      <div data-view-only>
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: as the drawing component has it */}
        <div tabIndex={0}>board</div>
      </div>
      <ButtonBase role="listitem" draggable>
        card
      </ButtonBase>
    </>
  );
}

const nextTurn = () => new Promise((resolve) => setTimeout(resolve));
type User = ReturnType<typeof userEvent.setup>;

/**
 * The words are selected while the button is still down, because `mouseup` is when the selection
 * is read. After the release it would be too late: the text would already have the keyboard back.
 */
async function select(user: User, target: Element): Promise<void> {
  await user.pointer({ keys: '[MouseLeft>]', target });
  getSelection()?.selectAllChildren(target);
  await user.pointer('[/MouseLeft]');
}
const selectTitle = (user: User) => select(user, screen.getByText('title'));

it.each<[string, string, string, (user: User) => Promise<unknown>]>([
  ['a press of a button', 'milk', 'milk', (user) => user.click(screen.getByText('pin'))],
  [
    'a press on something that can not have it',
    'milk',
    'milk',
    (user) => user.click(screen.getByText('title')),
  ],
  ['a press on a board that is only shown', 'milk', 'milk', (user) => user.click(screen.getByText('board'))],
  ['a press of a label', 'milk', 'milk', (user) => user.click(screen.getByText('on top'))],
  [
    'a press of a slider',
    'milk',
    'milk',
    async (user) => {
      await user.click(screen.getByTestId('slider'));
      // The slider can take the focus again after the click, so the outcome is looked at only
      // after the next frame.
      await new Promise(requestAnimationFrame);
    },
  ],
  [
    'the drag of a card',
    'milk',
    'milk',
    async (user) => {
      const card = screen.getByText('card');
      await user.pointer({ keys: '[MouseLeft>]', target: card });
      // A list item uses keys itself, so it keeps the focus until the drop. Only a timer started
      // then gives it back, and `nextTurn` waits for that.
      expect(document.activeElement).toBe(card);
      fireEvent.drop(card);
      await nextTurn();
    },
  ],
  [
    'a while in which it was out of use',
    'milk',
    'milk',
    async (user) => {
      // This press is what marks the text as left; without it nothing would lead back after the
      // blur.
      await user.click(screen.getByText('pin'));
      const text = screen.getByText('milk');
      text.setAttribute('inert', '');
      text.blur();
      // Lets the observer hear of `inert` while it is still set, when the text must not get the
      // focus.
      await nextTurn();
      text.removeAttribute('inert');
      await nextTurn();
    },
  ],
  [
    'words that were selected and copied beside it, and the next letter,',
    'milk',
    'milk',
    async (user) => {
      await selectTitle(user);
      // None of these counts as writing: with Control only `v`, `y` and `z` do, the named keys are
      // longer than one character, and a space is excluded. The `x` does, and leads back.
      await user.keyboard('{Control>}c{/Control}{Delete}{Backspace}{Enter} ');
      expect(document.activeElement).toBe(document.body);
      await user.keyboard('x');
    },
  ],
  ['a double click on a blank', 'milk', 'milk', (user) => select(user, screen.getByTestId('blank'))],
  ['a press of a button, from a list', 'row', 'row', (user) => user.click(screen.getByText('pin'))],
  ['a press into another text', 'milk', 'search', (user) => user.click(screen.getByLabelText('search'))],
  ['a press in a list', 'milk', 'row', (user) => user.click(screen.getByText('row'))],
  ['Tab and a press by key', 'row', 'pin', (user) => user.keyboard('{Tab}{Enter}')],
  [
    'a menu that has closed',
    'milk',
    'milk',
    async (user) => {
      await user.click(screen.getByText('more'));
      expect(document.activeElement?.closest('[role="menu"]')).not.toBeNull();
      await user.keyboard('{Escape}');
    },
  ],
  ['a menu that a key has opened', 'pin', 'more', (user) => user.keyboard('{Tab}{Tab}{Enter}{Escape}')],
])('after %s the keyboard of "%s" is with "%s"', async (_, from, to, act) => {
  const user = userEvent.setup();
  render(<Page />);
  const find = (name: string) => screen.queryByLabelText(name) ?? screen.getByText(name);
  await user.click(find(from));
  await act(user);
  expect(document.activeElement).toBe(find(to));
});

it('lets a text that is saved then hear that it was left', async () => {
  const user = userEvent.setup();
  render(<Page />);
  await user.click(screen.getByText('milk'));
  // The other tests have made the same mock count.
  left.mockClear();
  await user.click(screen.getByText('pin'));
  expect(left).toHaveBeenCalledOnce();
});

it('lets a text act on the undo key that leads back to it from words beside it', async () => {
  const user = userEvent.setup();
  render(<Page />);
  const text = screen.getByText('milk');
  await user.click(text);
  await selectTitle(user);
  const keys: string[] = [];
  text.addEventListener('keydown', ({ key, ctrlKey }) => keys.push(`${ctrlKey} ${key}`));
  // Control alone doesn't lead back. With `z` the first event is stopped and a copy sent to the
  // text, which so hears one key, with `ctrlKey` kept.
  await user.keyboard('{Control>}z{/Control}');
  expect(keys).toEqual(['true z']);
});
