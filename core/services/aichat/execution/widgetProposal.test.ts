/*
 * Runs widget updates through proposeWidget with a hand-made widget service and a chosen check
 * result, and looks at what comes back. The helper returns the answer together with the drafts
 * still in its map, so a test sees both the card and whether the trial draft was kept or
 * discarded. The pending action store is the real one.
 */
import { expect, it } from 'vitest';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import type { WidgetProblem } from '../../../../common/types/widgets/widget';
import { PendingActionStore } from './PendingActionStore';
import { proposeWidget, type Widgets } from './widgetProposal';

/**
 * Names the second of the two instances, so that falling back to the first would show in
 * cloneDataFrom.
 */
const EDIT = { id: 'w', instance_id: 'second', edits: [{ search: '旧', replace: '新' }] };

async function proposeUpdate(args: ToolArguments, problems: readonly WidgetProblem[] | null) {
  const drafts = new Map<string, object>();
  const widgets: Widgets = {
    dao: { listInstances: () => [{ id: 'first' }, { id: 'second' }] },
    getWidget: (id) => ({ id, code: '<p>旧</p>' }),
    applyPatches: (code, patches) =>
      patches.reduce((text, edit) => text.replace(edit.search, edit.replace), code),
    parseManifest: () => ({
      manifest: { name: '记账', sizes: ['compact', 'full'], permissions: ['notes:write'] },
    }),
    // The options are stored beside the code, which lets a test compare which widget and which
    // instance the draft was made for.
    createDraft: (code, options) => {
      drafts.set('draft', { code, ...options });
      return 'draft';
    },
    discardDraft: (id) => drafts.delete(id),
  };
  // An empty list means that the trial passed, a filled one that it failed, and null that there
  // was no verdict.
  const engine = { hooks: { checkWidget: async () => problems }, logger: console };
  const action = { name: 'update_widget', args, context: null };
  return {
    answer: await proposeWidget(action, widgets, engine, new PendingActionStore()),
    drafts: [...drafts.values()],
  };
}

it('puts the whole code, its tried draft and its own permissions on the card', async () => {
  // The empty permissions come from the model. The card must show those of the manifest instead.
  const { answer, drafts } = await proposeUpdate({ ...EDIT, permissions: [] }, []);
  const code = '<p>新</p>';
  expect(answer).toHaveProperty('args', {
    id: 'w',
    instance_id: 'second',
    code,
    draft_id: 'draft',
    widget_name: '记账',
    permissions: ['notes:write'],
  });
  expect(answer).toHaveProperty('checked', '已在沙箱里按 compact / full 尺寸预跑，没有发现问题');
  expect(drafts).toEqual([{ code, widgetId: 'w', cloneDataFrom: 'second' }]);
});

it('names no draft that was not tried, not even one that the model brings', async () => {
  const { answer, drafts } = await proposeUpdate({ ...EDIT, draft_id: 'earlier' }, null);
  expect(answer).toHaveProperty('requiresConfirmation');
  expect(answer).not.toHaveProperty('args.draft_id');
  expect(drafts).toEqual([]);
});

it('gives the first problems back to the model instead of a card', async () => {
  // Ten problems with four stack lines each exceed both limits, so the text has to end with the
  // eighth problem and its third line, "c".
  const problems = Array.from({ length: 10 }, () => ({ message: '出错', stack: 'a\nb\nc\nd' }));
  const { answer, drafts } = await proposeUpdate(EDIT, problems);
  expect(answer).toEqual({ success: false, error: expect.stringMatching(/\n8\. 出错\na\nb\nc$/) });
  expect(drafts).toEqual([]);
});
