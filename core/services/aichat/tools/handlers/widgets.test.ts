import { beforeEach, expect, test } from 'vitest';
import { WIDGET_TOOL_NAMES } from '../../../../../common/chat/toolNames';
import type { ListedWidget, WidgetWithCode } from '../../../../../common/types/widgets/widgetSummary';
import { WidgetDAO } from '../../../../dao/WidgetDAO';
import { createStandIn } from '../../../testStandIn';
import type { WidgetService } from '../../../widgets/WidgetService';
import { useToolServices } from '../testTools';

const { call, manager } = useToolServices();
const dao = new WidgetDAO(manager);
/**
 * The code is one character longer than the tool hands out, so that the cut can be seen.
 */
const widget: ListedWidget & WidgetWithCode = {
  ...{ id: 'w', name: '闪卡', code: 'x'.repeat(60_001), source: 'ai', storeId: null, pinned: true },
  ...{ createdAt: 0, updatedAt: 0, isDeleted: false, deletedAt: null, instanceCount: 1 },
  manifest: {
    ...{ name: '闪卡', description: '背单词', help: '', icon: '', sdkVersion: 1, data: {} },
    ...{ sizes: [], libs: [], imports: [], permissions: [], network: [] },
  },
  manifestError: null,
  pendingApproval: false,
  network: { hosts: [], pending: [], declined: false },
};
const widgetService = createStandIn<WidgetService>({
  dao,
  listWidgets: () => [widget],
  getWidget: (id) => (id === 'w' ? widget : Promise.reject(new Error('组件不存在或已删除'))),
  createInstance: (widgetId, name) => dao.insertInstance({ widgetId, name }),
  // Only reports how many records it was given; none are stored.
  addRecordsFromAI: (id, _collection, records) =>
    id === 'i' ? records.length : Promise.reject(new Error('实例不存在')),
});

beforeEach(() => {
  dao.insertWidget({ id: 'w' });
  dao.insertInstance({ id: 'i', widgetId: 'w', name: '英语' });
  // 30 records are more than both the usual 5 samples and the most that can be asked for, 20.
  dao.insertRecords('i', 'cards', Array(30).fill({ word: 'tree' }));
});

test.each(WIDGET_TOOL_NAMES)('%s needs the service', async (name) => {
  // No widgetService is passed here, and each widget tool has to answer that before it looks at
  // its arguments.
  expect(await call(name)).toEqual({ error: '组件服务不可用' });
});

test('the list counts the records and shows none', async () => {
  // The count comes without samples, as the list asks for none.
  const instances = [{ id: 'i', name: '英语', collections: [{ collection: 'cards', count: 30 }] }];
  expect(await call('list_widgets', {}, { widgetService })).toEqual({
    count: 1,
    widgets: [{ id: 'w', name: '闪卡', description: '背单词', pinned: true, instances }],
  });
});

test('code and samples are limited', async () => {
  const usual = await call('get_widget', { id: 'w' }, { widgetService });
  expect(usual).toHaveProperty('code.length', 60_000);
  expect(usual).toHaveProperty('instances.0.collections.0.samples.length', 5);
  // A sample size of 50 is brought down to 20, and not refused.
  const dataOnly = await call(
    'get_widget',
    { id: 'w', include_code: false, sample_size: 50 },
    { widgetService },
  );
  expect(dataOnly).not.toHaveProperty('code');
  expect(dataOnly).toHaveProperty('instances.0.collections.0.samples.length', 20);
});

// Creating a widget is turned down although the service is there, because that is left to the
// page. The last case gives neither collection nor records, and still gets as far as the service's
// own refusal of the instance.
test.each([
  ['get_widget', { id: 'gone' }, { error: '组件不存在或已删除' }],
  ['create_widget', { code: '<p>' }, { error: '组件需要在 Zezar 界面中生成与预览，请在确认卡片上点击确认' }],
  [
    'create_widget_instance',
    { widget_id: 'w', name: '日语' },
    { success: true, instance_id: expect.any(String), name: '日语' },
  ],
  [
    'add_widget_records',
    { instance_id: 'i', collection: 'cards', records: [{}, {}] },
    { success: true, inserted: 2 },
  ],
  ['add_widget_records', { instance_id: 'gone' }, { success: false, error: '实例不存在' }],
])('%s with %j', async (name, args, answer) => {
  expect(await call(name, args, { widgetService })).toEqual(answer);
});
