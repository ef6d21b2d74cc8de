/*
 * Sends tool calls through a real MCPServer and compares what a client would read. Each call
 * builds a new server around the same widget service, so only the widgets, instances and records
 * in that service carry over from one step to the next.
 */
import { expect, it } from 'vitest';
import { readToolResult } from '../../../../tests/support/peers/mcpClient';
import { createStandIn } from '../../testStandIn';
import { useWidgets } from '../../widgets/testWidgets';
import { MCPServer } from '../MCPServer';
import type { McpServices } from '../types';

const world = useWidgets();

async function call(name: string, args?: Record<string, unknown>) {
  const server = new MCPServer(createStandIn<McpServices>({ widgetService: world.service }));
  return readToolResult(await server.handleToolCall({ params: { name, arguments: args } }));
}

it('lists the widgets and reads their records, also those of a deleted instance', async () => {
  const { widgetId, instanceId } = world.add({ name: 'Bills' });
  world.service.addRecordsFromAI(instanceId, 'rows', [{ n: 1 }, { n: 2 }]);
  expect(await call('list_widgets')).toMatchObject([
    { id: widgetId, instances: [{ id: instanceId, collections: [{ collection: 'rows', count: 2 }] }] },
  ]);

  world.service.createInstance(widgetId, 'June');
  world.service.deleteInstance(instanceId);
  // The limit cuts the records and not the count: of the two rows one comes back, while count
  // stays 2. The instance was deleted just before, so this also shows that its rows can still be
  // read.
  const query = { instance_id: instanceId, collection: 'rows', limit: 1 };
  expect(await call('query_widget_data', query)).toMatchObject({
    widget: 'Bills',
    count: 2,
    records: [{ n: 1 }],
  });
  expect(await call('query_widget_data', { instance_id: 'none' })).toEqual({
    isError: true,
    error: '实例不存在',
  });
});
