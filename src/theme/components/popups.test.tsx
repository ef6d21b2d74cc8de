/*
 * Checks that a menu, a dialog, a tooltip and an error notice open inside the full-screen element
 * and not elsewhere in the page.
 */
import Dialog from '@mui/material/Dialog';
import Menu from '@mui/material/Menu';
import Tooltip from '@mui/material/Tooltip';
import { screen } from '@testing-library/react';
import { expect, it, onTestFinished } from 'vitest';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { notifyError } from '../../ui/notify/notify';
import { renderInPage } from '../renderInPage';

it('shows everything that opens inside the element that fills the screen', async () => {
  const editor = document.createElement('div');
  document.body.append(editor);
  // This must be in place before rendering, when the popups look for their container. Being
  // configurable is what lets the clean-up delete it again.
  Object.defineProperty(document, 'fullscreenElement', { configurable: true, value: editor });
  onTestFinished(() => {
    Reflect.deleteProperty(document, 'fullscreenElement');
    editor.remove();
  });

  renderInPage(
    <ErrorProvider>
      <Menu open anchorEl={editor}>
        menu
      </Menu>
      <Dialog open>dialog</Dialog>
      <Tooltip open title="hint">
        <i />
      </Tooltip>
    </ErrorProvider>,
  );
  notifyError('notice');
  for (const text of ['menu', 'dialog', 'hint', 'notice']) {
    // findByText waits, so text that appears a little later is found too.
    expect(editor.contains(await screen.findByText(text))).toBe(true);
  }
});
