/*
 * Checks that a draft survives the start of a reply: typing goes on in the same field after
 * loading turns true.
 */
import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { Composer } from '../composer/Composer';
import { ChatComposer } from './ChatComposer';

it('takes the next question while a reply grows', async () => {
  const composer = new Composer({ conversationId: 'one', noteId: null });
  const session = { send: vi.fn(), cancel: vi.fn(), awaitingConfirm: false, loading: false };
  const draw = (loading: boolean) => (
    <ChatComposer {...session} loading={loading} composer={composer} onHeightChange={vi.fn()} />
  );
  const { rerender } = renderInPage(draw(false));
  await userEvent.type(screen.getByRole('textbox'), 'and ');
  rerender(draw(true));
  // Typed at whatever has the focus, without clicking the field again, so this fails if the redraw
  // disables the field or makes it lose focus.
  await userEvent.keyboard('then?');
  expect(composer.store.getState().text).toBe('and then?');
});
