/*
 * Tests `ItemContextMenu` inside a clickable row, the setting in which its events could do harm.
 * `openMenu` renders the row and presses its button; the tests then choose, close or press keys,
 * and look at the calls and the focus. React passes events from a menu to its parents in the
 * component tree, although the menu's elements lie elsewhere in the page, so the row would hear
 * them if nothing held them back.
 */
import { screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { type ContextMenuItem, ItemContextMenu } from './ItemContextMenu';

interface RowProps {
  readonly items: readonly ContextMenuItem[];
  readonly onOpen?: () => void;
  readonly onClose?: () => void;
}

/** A row that opens when it is clicked, with a menu of its own. */
function Row({ items, onOpen, onClose }: RowProps) {
  const [anchor, setAnchor] = useState<{ x: number; y: number } | null>(null);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: stands for a row of a list
    <div onClick={onOpen} onKeyDown={onOpen}>
      <button
        type="button"
        onClick={(event) => {
          // Otherwise opening the menu would count as a click on the row and spoil the checks on
          // `onOpen`.
          event.stopPropagation();
          setAnchor({ x: 10, y: 10 });
        }}
      >
        more
      </button>
      <ItemContextMenu
        anchor={anchor}
        onClose={() => {
          // Reported before the anchor is cleared, so that a test can compare the order of closing
          // and running the item.
          onClose?.();
          setAnchor(null);
        }}
        items={items}
      />
    </div>
  );
}

async function openMenu(row: RowProps) {
  const user = userEvent.setup();
  renderInPage(<Row {...row} />);
  await user.click(screen.getByText('more'));
  return user;
}

/**
 * The menu stays in the page while it fades out, hence the wait.
 */
const menuIsGone = () => waitFor(() => expect(document.querySelector('.MuiMenu-root')).toBeNull());

it('closes before it runs the chosen item, and leaves the row alone', async () => {
  const calls: string[] = [];
  const user = await openMenu({
    onOpen: () => calls.push('row'),
    onClose: () => calls.push('close'),
    items: [{ label: 'Pin', onClick: () => calls.push('pin') }],
  });
  await user.click(screen.getByText('Pin'));
  // The exact list also shows that the row's own handler wasn't called.
  expect(calls).toEqual(['close', 'pin']);
});

it('runs an item once when it is clicked twice', async () => {
  const onClick = vi.fn();
  const user = await openMenu({ items: [{ label: 'Merge', onClick }] });
  // The first click clears the anchor; the second meets a menu that is fading and has none, and is
  // ignored.
  await user.dblClick(screen.getByText('Merge'));
  expect(onClick).toHaveBeenCalledOnce();
});

it('leaves the row alone when it is used by keyboard or closed from outside', async () => {
  const onOpen = vi.fn();
  const onClick = vi.fn();
  const user = await openMenu({ onOpen, items: [{ label: 'Pin' }, { label: 'Delete', onClick }] });
  // The focus starts on the first item, so one step down leads to Delete. Pin has no handler: if
  // Enter chose it, the count below would be zero.
  await user.keyboard('{ArrowDown}{Enter}');
  expect(onClick).toHaveBeenCalledOnce();
  await menuIsGone();

  await user.click(screen.getByText('more'));
  const backdrop = document.querySelector('.MuiBackdrop-root');
  if (backdrop) await user.click(backdrop);
  await menuIsGone();
  // The row listens to clicks and keys alike, so this covers both ways of using the menu.
  expect(onOpen).not.toHaveBeenCalled();
});

it('shows the items that are not hidden', async () => {
  await openMenu({
    items: [{ label: 'Open' }, { label: 'Export', hidden: true }, { divider: true }, { label: 'Delete' }],
  });
  expect(screen.getAllByRole('menuitem').map((item) => item.textContent)).toEqual(['Open', 'Delete']);
  expect(screen.getByRole('separator')).toBeTruthy();
});

it('leaves the focus in a field that an item opens', async () => {
  function RenamedRow() {
    const [isRenaming, setRenaming] = useState(false);
    return (
      <>
        {/* biome-ignore lint/a11y/noAutofocus: what rows do when they are renamed in place */}
        {isRenaming && <input aria-label="name" autoFocus />}
        <Row items={[{ label: 'Rename', onClick: () => setRenaming(true) }]} />
      </>
    );
  }
  const user = userEvent.setup();
  renderInPage(<RenamedRow />);
  await user.click(screen.getByText('more'));
  await user.click(screen.getByText('Rename'));
  // A closing menu gives the focus back, so the check means something only once it is gone.
  await menuIsGone();
  expect(document.activeElement).toBe(screen.getByLabelText('name'));
});
