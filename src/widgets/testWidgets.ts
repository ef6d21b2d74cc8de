/*
 * Builds widget and instance summaries and success envelopes for tests, with defaults that a test
 * overrides where it matters.
 */
import type { InstanceSummary, ListedWidget } from '../../common/types/widgets/widgetSummary';

const TIMES = { createdAt: 1, updatedAt: 1, isDeleted: false, deletedAt: null };

export function listedWidget(id: string, name: string, fields: Partial<ListedWidget> = {}): ListedWidget {
  // The given fields come last and replace whole values: a manifest passed in has to be complete.
  return {
    ...TIMES,
    id,
    name,
    source: 'ai',
    storeId: null,
    pinned: false,
    instanceCount: 1,
    manifest: {
      name,
      description: '',
      help: '',
      icon: '',
      sdkVersion: 1,
      sizes: ['medium'],
      libs: [],
      data: {},
      imports: [],
      permissions: [],
      network: [],
    },
    manifestError: null,
    pendingApproval: false,
    network: { hosts: [], pending: [], declined: false },
    ...fields,
  };
}

export function instanceOf(widget: ListedWidget, name: string): InstanceSummary {
  // Widget 'w' and name 'a' give the id 'w-a', so a name used twice on one widget repeats the id.
  return { ...TIMES, id: `${widget.id}-${name}`, widgetId: widget.id, name, recordCount: 0, notes: [] };
}

export function success<Data>(data: Data) {
  return { success: true, data } as const;
}
