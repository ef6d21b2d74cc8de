import { act, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { resetWindow } from '../testWindow';
import { ContentPane } from './ContentPane';

vi.mock('../slots', () => {
  const screen = (name: string) => () => <input aria-label={name} />;
  const Broken = () => {
    throw new Error('broken');
  };
  return { slots: { AIChatView: screen('chat'), Profile: Broken } };
});

vi.mock('../../settings/Settings', () => ({ Settings: () => <input aria-label="settings" /> }));

beforeEach(() => void resetWindow());

const open = (view: string) => act(() => useStore.getState().setCurrentView(view));

it('keeps what is typed to the assistant while another view is shown', async () => {
  useStore.setState({ currentView: 'settings' });
  renderInPage(<ContentPane />);
  expect(screen.queryByLabelText('chat')).toBeNull();
  open('ai');
  await userEvent.type(screen.getByRole('textbox', { name: 'chat' }), 'Hello');
  open('settings');
  expect(screen.queryByRole('textbox', { name: 'chat' })).toBeNull();
  expect(await screen.findAllByRole('textbox')).toHaveLength(1);
  open('ai');
  expect(screen.getByRole<HTMLInputElement>('textbox', { name: 'chat' }).value).toBe('Hello');
});

it('shows other views after one that has failed', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  useStore.setState({ currentView: 'profile' });
  renderInPage(<ContentPane />);
  expect(screen.getByRole('alert')).toBeTruthy();
  open('settings');
  await screen.findByRole('textbox', { name: 'settings' });
});
