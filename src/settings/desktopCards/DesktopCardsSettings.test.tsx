/*
 * Renders the desktop card settings against a fake core. One test checks the list after a removal
 * that works and one that does not, the other what the rows say where the system lacks abilities.
 * Both build their scene with open, so a change to its answers affects both.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { DEFAULT_APPEARANCE } from '../../../common/desktopCardLook';
import { startFakeCore } from '../../api/fakeCore';
import { PAGE_ANSWERS, renderTab } from '../shared/renderTab';
import { DesktopCardsSettings } from './DesktopCardsSettings';

const PLACE = { size: 'compact', bounds: null, pinnedAt: 1 } as const;

/**
 * Two cards are pinned, and only the one with the key 'gone' can be removed; for the other the
 * core answers 'disk full'.
 */
async function open(platform: string) {
  startFakeCore({
    ...PAGE_ANSWERS,
    'system:get-platform': () => platform,
    'system:get-abilities': () => ({
      frameless: true,
      opacity: false,
      clickThrough: false,
      contentProtection: false,
    }),
    'widget:desktop-restore-get': () => ({ success: true, data: true }),
    'widget:desktop-appearance-get': () => ({
      success: true,
      data: { ...DEFAULT_APPEARANCE, blur: false, blurSupported: false, clickThrough: true },
    }),
    'widget:desktop-list': () => ({
      success: true,
      data: [
        { ...PLACE, key: 'home:quick-note', cardId: 'quick-note', layer: 'top' },
        { ...PLACE, key: 'gone', instanceId: 'gone', layer: 'desktop' },
      ],
    }),
    'widget:desktop-unpin': (key) =>
      key === 'gone' ? { success: true, data: true } : { success: false, error: 'disk full' },
  });
  await renderTab(<DesktopCardsSettings />);
}

it('keeps a card in the list that could not be removed', async () => {
  await open('linux');
  // The buttons are collected once, before the first click, so both cards get theirs although the
  // list shrinks in between.
  for (const button of screen.getAllByText('移除')) await act(async () => fireEvent.click(button));
  for (const text of ['快速记录', '首页卡片 · 置顶', 'disk full']) screen.getByText(text);
  // A key without the 'home:' prefix is described with this word, so its absence shows that the
  // other card has left the list.
  expect(screen.queryByText('组件')).toBeNull();
});

it.each([
  ['linux', true],
  ['win32', false],
])('says on %s what the desktop cannot do', async (platform, hasGlassRow) => {
  await open(platform);
  // One is the opacity slider, the other the click-through switch. The glass row on Linux is
  // merely disabled and adds no third.
  expect(screen.getAllByText('当前系统不支持')).toHaveLength(2);
  // The stored clickThrough is true in this scene, yet the switch has to show off.
  expect(screen.getByLabelText('点击穿透')).toMatchObject({ checked: false, disabled: true });
  expect(screen.queryByText('需要 macOS 或 Windows 11') !== null).toBe(hasGlassRow);
});
