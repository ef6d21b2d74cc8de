import { act, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { resetWindow } from '../testWindow';
import { ContentPane } from './ContentPane';

vi.mock('../../ai/chatView/AIChatView', () => ({ AIChatView: () => <input aria-label="chat" /> }));
vi.mock('../../home/Profile', () => ({
  Profile: () => {
    throw new Error('broken');
  },
}));
vi.mock('../../settings/Settings', () => ({ Settings: () => <input aria-label="settings" /> }));

beforeEach(() => void resetWindow());

const open = (view: string) => act(() => useStore.getState().setCurrentView(view));

it('keeps what is typed to the assistant while another view is shown', async () => {
  useStore.setState({ currentView: 'settings' });
  renderInPage(<ContentPane />);
  expect(screen.queryByLabelText('chat')).toBeNull();
  open('ai');
  await userEvent.type(await screen.findByRole('textbox', { name: 'chat' }), 'Hello');
  open('settings');
  // A search by role passes over what display: none hides. The chat is still in the document,
  // which is why its text can come back.
  expect(screen.queryByRole('textbox', { name: 'chat' })).toBeNull();
  expect(await screen.findAllByRole('textbox')).toHaveLength(1);
  open('ai');
  expect(screen.getByRole<HTMLInputElement>('textbox', { name: 'chat' }).value).toBe('Hello');
});

// The boundary is keyed by the view, so another view gets a fresh one without the failure.
it('shows other views after one that has failed', async () => {
  // React logs the error that the boundary catches; this keeps the output quiet.
  vi.spyOn(console, 'error').mockReturnValue();
  useStore.setState({ currentView: 'profile' });
  renderInPage(<ContentPane />);
  await screen.findByRole('alert');
  open('settings');
  await screen.findByRole('textbox', { name: 'settings' });
});
