/*
 * Renders the page, its toolbar and the data dialog against a fake core and checks the visible
 * text. One test follows an open instance through a deletion that happens outside the page, the
 * other reads a table built from unlike records.
 */
import { act, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { useWidgetStore } from '../../store/widgets';
import { renderInPage } from '../../theme/renderInPage';
import { instanceOf, listedWidget, success } from '../testWidgets';
import { WidgetDataDialog } from './WidgetDataDialog';
import { WidgetPage } from './WidgetPage';
import { WidgetToolbarControls } from './WidgetToolbarControls';

// The frame is replaced by a fixed text, which marks in the page's text that an instance is open.
vi.mock('../frame/WidgetFrame', () => ({ WidgetFrame: () => '运行中' }));

const widget = listedWidget('h', '习惯');

afterEach(() => {
  vi.unstubAllGlobals();
});

it('returns to the overview when the open instance is deleted elsewhere', async () => {
  // The handlers read this variable when they are called, so assigning to it changes what the core
  // answers next.
  let instance = instanceOf(widget, '早晨');
  const core = startFakeCore({
    'widget:list': () => success([widget]),
    'widget:instance-get': () => success({ widget, instance }),
    'widget:instances': (_id, options) =>
      success(instance.isDeleted === Boolean(options?.deleted) ? [instance] : []),
  });
  // Set before the first render, so the page starts with the open instance and not with the
  // overview.
  useWidgetStore.getState().setActiveInstance(widget.id, instance.id);
  await act(async () =>
    renderInPage(
      <>
        <WidgetToolbarControls widgetId={widget.id} />
        <WidgetPage widgetId={widget.id} />
      </>,
    ),
  );
  // In order: the back button, the instance's name, which differs from the widget's, and the
  // mocked frame.
  expect(document.body.textContent).toBe('全部实例早晨运行中');

  instance = { ...instance, isDeleted: true, deletedAt: 5 };
  // The new value goes unnoticed until this event makes the page ask again.
  await act(async () => core.push('widget:list-changed', { at: 5, reason: 'sync' }));
  // No card is left, since a card would add two buttons of its own.
  expect(screen.getAllByRole('button').map((button) => button.textContent)).toEqual([
    '新建实例',
    '最近删除（1）',
  ]);
});

it('shows records with different fields in one table', async () => {
  const own = { _collection: 'days', _sortKey: '', _createdAt: 0, _updatedAt: 0 };
  const records = [
    { ...own, _id: '1', name: '跑步', done: false },
    { ...own, _id: '2', name: null, days: [1, 2] },
  ];
  // The count is larger than the number of records, which shows that the tab uses the reported
  // count.
  startFakeCore({ 'widget:data-overview': () => success([{ collection: 'days', count: 700, records }]) });
  await act(async () =>
    renderInPage(<WidgetDataDialog open instance={instanceOf(widget, '早晨')} onClose={() => {}} />),
  );
  expect(screen.getByRole('tab').textContent).toBe('days（700）');
  // False is printed, null and missing fields stay blank, and an array appears as JSON. The time
  // of 0 counts as no time, so the last column is blank.
  expect(screen.getAllByRole('row').map((row) => [...row.children].map((cell) => cell.textContent))).toEqual([
    ['name', 'done', 'days', '更新时间'],
    ['跑步', 'false', '', ''],
    ['', '', '[1,2]', ''],
  ]);
});
