/*
 * Runs the widget store against a fake core: loading the list, keeping it when a request fails,
 * and choosing the instance that a widget's page shows. Each test resets the module registry and
 * imports the store anew, so neither a loaded list nor the flag that lets loading begin once
 * carries over.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { ListedWidget } from '../../../common/types/widgets/widgetSummary';
import { startFakeCore } from '../../api/fakeCore';

beforeEach(() => vi.resetModules());

const widget: ListedWidget = {
  id: 'w',
  name: '习惯',
  source: 'ai',
  storeId: null,
  pinned: false,
  createdAt: 1,
  updatedAt: 1,
  isDeleted: false,
  deletedAt: null,
  manifest: {
    name: '习惯',
    description: '',
    help: '',
    icon: '',
    sdkVersion: 1,
    sizes: ['full'],
    libs: [],
    data: {},
    imports: [],
    permissions: [],
    network: [],
  },
  manifestError: null,
  pendingApproval: false,
  network: { hosts: [], pending: [], declined: false },
  instanceCount: 1,
};

it('loads the list once for the page and again when it has changed', async () => {
  const core = startFakeCore({ 'widget:list': () => ({ success: true, data: [widget] }) });
  const { ensureWidgetsLoaded, useWidgetStore } = await import('.');
  ensureWidgetsLoaded();
  ensureWidgetsLoaded();
  // The second call returns at the flag, so it neither asks again nor registers a second listener.
  expect(core.asked('widget:list')).toHaveLength(1);
  core.push('widget:list-changed', { at: 1, reason: 'widget-updated' });
  expect(core.asked('widget:list')).toHaveLength(2);
  // The request goes out during the push, but the store is set only after the awaited answer,
  // hence the poll.
  await expect.poll(() => useWidgetStore.getState()).toMatchObject({ loaded: true, widgets: [widget] });
});

it('keeps the list it has when the core gives none', async () => {
  startFakeCore({ 'widget:list': () => ({ success: true, data: [widget] }) });
  const { useWidgetStore } = await import('.');
  await useWidgetStore.getState().loadWidgets();
  startFakeCore({ 'widget:list': () => ({ success: false, error: 'x' }) });
  expect(await useWidgetStore.getState().loadWidgets()).toEqual([]);
  // A refusal and a core without handlers both give an empty answer before the store is set, so
  // the first list stays.
  startFakeCore();
  expect(await useWidgetStore.getState().loadWidgets()).toEqual([]);
  expect(useWidgetStore.getState().widgets).toEqual([widget]);
});

it("opens a widget's page on an instance", async () => {
  startFakeCore({ 'widget:instance-get': () => ({ success: false, error: '实例不存在' }) });
  const { openWidgetHome, openWidgetInstance, useWidgetStore } = await import('.');
  // Imported after the reset as well: a static import would be another copy than the one
  // openWidgetHome writes to.
  const { useStore } = await import('../useStore');
  expect(await openWidgetInstance('gone')).toBe(false);
  expect(useStore.getState().currentView).toBe('notes');
  openWidgetHome('w', 'i1');
  expect(useStore.getState().currentView).toBe('widget:w');
  expect(useWidgetStore.getState().activeInstance).toEqual({ w: 'i1' });
  // An instance left out is stored as null, which shows them all.
  openWidgetHome('w');
  expect(useWidgetStore.getState().activeInstance).toEqual({ w: null });
});
