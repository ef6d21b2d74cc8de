/*
 * Checks that the appearance tab goes back to the former values when the core refuses to save, and
 * that typed values are written when their field is left. Every test opens the tab through
 * openWithFullDisk, which sets the store, starts a fake core whose writes fail and renders the
 * tab. Results are read from the store and from the calls the fake core has recorded.
 */
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { useStore } from '../../store/useStore';
import { PAGE_ANSWERS, renderTab } from '../shared/renderTab';
import { AppearanceTab } from './AppearanceTab';

/**
 * A refusal arrives as an answer, not as a rejected promise, so these tests cover the path that
 * checks success.
 */
const FAILURE = { success: false, error: 'disk full' } as const;
/**
 * The async act lets the promises started by the click settle, so the next line sees the state
 * after the failed save.
 */
const click = (text: string) => act(async () => fireEvent.click(screen.getByText(text)));

/**
 * The store outlives a single test, so the fields compared later are set anew. Choosing a
 * wallpaper succeeds while saving fails, which puts the failure after the new image is known.
 */
async function openWithFullDisk(backgroundPattern: string, wallpaperPath = '') {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  useStore.setState({ backgroundPattern, wallpaperPath, primaryColor: '#1976d2', userName: '' });
  const core = startFakeCore({
    ...PAGE_ANSWERS,
    'setting:set': () => FAILURE,
    'setting:set-multiple': () => FAILURE,
    'setting:select-wallpaper': () => ({ success: true, data: 'app://wallpaper/current.png?t=2' }),
  });
  await renderTab(<AppearanceTab />);
  return core;
}

// Each row gives the pattern and wallpaper to start from, the button to press and the notice
// expected. The start values are also the expected end values.
it.each([
  ['dots', '', '自定义壁纸', '壁纸保存失败'],
  ['custom', 'app://wallpaper/current.jpg?t=1', '移除壁纸', '移除壁纸失败'],
  ['none', '', '材质纹理', '背景样式切换失败'],
])(
  'returns to %s when the background cannot be saved',
  async (backgroundPattern, wallpaperPath, button, notice) => {
    await openWithFullDisk(backgroundPattern, wallpaperPath);
    await click(button);
    screen.getByText(notice);
    expect(useStore.getState()).toMatchObject({ backgroundPattern, wallpaperPath });
  },
);

// The store holds 'dots', yet the button for cotton paper is the pressed one: an older name must
// still select a texture.
it('selects the texture that stands for an old pattern', async () => {
  await openWithFullDisk('dots');
  expect(screen.getByLabelText('使用棉质纸纹理').ariaPressed).toBe('true');
});

it.each([
  ['自定义主题颜色', '#aa3366', 'customThemeColor'],
  ['用户名', '小林', 'userName'],
])('saves %s only when it is left, and takes it back after a failure', async (label, value, key) => {
  // Typing alone must ask for nothing; leaving the field sends exactly one write. As that fails,
  // the store must hold the starting colour and the empty name again.
  const core = await openWithFullDisk('none');
  fireEvent.change(screen.getByLabelText(label), { target: { value } });
  expect(core.asked('setting:set')).toEqual([]);
  await act(async () => fireEvent.blur(screen.getByLabelText(label)));
  expect(core.asked('setting:set')).toEqual([[key, value]]);
  expect(useStore.getState()).toMatchObject({ primaryColor: '#1976d2', userName: '' });
});

// The colour field is changed but not left before a preset is clicked. Unmounting is the last
// moment at which the typed #aa3366 could still be written, over the preset, so cleanup runs
// before the check that a single write was made.
it('leaves the colour that was chosen after one of the user’s own', async () => {
  const core = await openWithFullDisk('none');
  fireEvent.change(screen.getByLabelText('自定义主题颜色'), { target: { value: '#aa3366' } });
  await act(async () => fireEvent.click(screen.getByLabelText('松烟')));
  cleanup();
  expect(core.asked('setting:set')).toEqual([['customThemeColor', '#5A8E72']]);
});
