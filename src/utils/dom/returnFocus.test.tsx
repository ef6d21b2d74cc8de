/*
 * Checks to whom a closing menu gives the keyboard when `returnFocus` listens. Both cases begin in
 * the text and open the same menu, once by pointer and once by keys, then close it with Escape.
 */
import Menu from '@mui/material/Menu';
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { beforeAll, expect, it } from 'vitest';
import { returnFocus } from './returnFocus';

beforeAll(returnFocus);

function Page() {
  const [anchor, setAnchor] = useState<Element | null>(null);
  return (
    <>
      <textarea defaultValue="milk" />
      <button type="button" onClick={(event) => setAnchor(event.currentTarget)}>
        more
      </button>
      <Menu open={anchor !== null} anchorEl={anchor} onClose={() => setAnchor(null)}>
        <li>entry</li>
      </Menu>
    </>
  );
}

it.each([
  [
    'to the text that was left for its button',
    (user: User) => user.click(screen.getByRole('button')),
    'textbox',
  ],
  ['to the button that was reached by keys', (user: User) => user.keyboard('{Tab}{Enter}'), 'button'],
])('lets a menu give the keyboard back %s', async (_, open, role) => {
  const user = userEvent.setup();
  render(<Page />);
  await user.click(screen.getByRole('textbox'));
  // A pointer press remembers the text that it takes the keyboard from. Tab makes that forgotten,
  // so the button itself remains.
  await open(user);
  expect(document.activeElement?.closest('[role="menu"]')).not.toBeNull();
  await user.keyboard('{Escape}');
  // The page may still be marked as hidden by the closing menu, so hidden roles are searched too.
  expect(document.activeElement).toBe(screen.getByRole(role, { hidden: true }));
});

type User = ReturnType<typeof userEvent.setup>;
