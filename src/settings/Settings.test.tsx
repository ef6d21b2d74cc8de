/*
 * Checks that an error in one section stays inside its own panel and leaves the next one usable.
 */
import { act, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { startFakeCore } from '../api/fakeCore';
import { useStore } from '../store/useStore';
import { Settings } from './Settings';
import { PAGE_ANSWERS, renderTab } from './shared/renderTab';

// Vitest hoists this above the imports, so `Settings` gets these two tabs. Each needs a `load`,
// which `Settings` calls for the selected tab.
vi.mock('./tabs', () => {
  const loaded = (draw: () => string) => Object.assign(draw, { load: () => undefined });
  const fail = () => {
    throw new Error('broken');
  };
  return { TABS: { 0: loaded(fail), 1: loaded(() => 'the next section') } };
});

it('goes on with the other sections when one cannot be drawn', async () => {
  // React logs the caught error, which would clutter the output.
  vi.spyOn(console, 'error').mockReturnValue();
  startFakeCore(PAGE_ANSWERS);
  await renderTab(<Settings />);
  expect(screen.getByRole('tabpanel').textContent).toContain('这里出错了');
  act(() => useStore.getState().setSettingsTabValue(1));
  expect(screen.getByRole('tabpanel').textContent).toBe('the next section');
});
