import type { PendingAction } from '../../../common/types/ai/conversation';

/** A waiting card of a tool, whose name is also its id. */
export function testCard(name: string, fields: Partial<PendingAction> = {}): PendingAction {
  return { actionId: name, name, label: '', summary: '', args: {}, context: null, ...fields };
}
