/*
 * Runs cards through runPendingAction against a fake core and looks at both the outcome and the
 * requests that the core received. The cases cover unsaved editors, stops before and after the
 * core is done, settings that can't be stored, and widget drafts with and without a preview check.
 * The page's stores are real, so they are put back after each test.
 */
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import type { ActionExecution } from '../../../common/types/ai/actionExecution';
import { startFakeCore } from '../../api/fakeCore';
import { registerEditorFlush } from '../../store/saving/saveBarrier';
import { usePrefsStore } from '../../store/usePrefsStore';
import { useStore } from '../../store/useStore';
import { testCard } from '../cards/testCard';
import { actionTaskPhase, cancelActionTask } from './actionTasks';
import { currentAppSettings } from './aiSettings';
import { runPendingAction } from './runPendingAction';

afterEach(() => {
  useStore.setState(useStore.getInitialState());
  usePrefsStore.setState(usePrefsStore.getInitialState());
});

it.each([
  testCard('edit_note'),
  testCard('update_whiteboard'),
  testCard('create_todos', { args: { embed_in_note: true } }),
])('leaves a note that cannot be saved alone: $name', async (action) => {
  const core = startFakeCore();
  // The failing flush is taken away again when the test ends, or it would hold up later cards.
  onTestFinished(registerEditorFlush(() => Promise.reject(new Error('磁盘已满'))));
  expect(await runPendingAction({ action })).toMatchObject({
    success: false,
    error: '当前笔记有未保存的修改且保存失败，已暂停 AI 修改：磁盘已满',
  });
  // The run must end before the core hears of the card at all.
  expect(core.requests).toEqual([]);
});

const document = testCard('save_document');

// In both rows the stop arrives while the core is at work, and the core's answer decides. A
// success stays a success with note 7, while a failure is told as a stop and reloads nothing.
it.each<[string, ActionExecution, object]>([
  [
    'too late',
    { success: true, action: document, result: { noteId: 7 } },
    { success: true, resultNoteId: 7 },
  ],
  ['in time', { success: false, error: '' }, { cancelled: true, error: '已停止', reloadNotes: false }],
])('tells what became of a card that was stopped %s', async (_when, answer, outcome) => {
  const core = startFakeCore({
    'ai:execute-pending-action': (actionId) => {
      // The first call moves the task to cancelling, so the second finds nothing left to stop.
      expect([cancelActionTask(actionId), cancelActionTask(actionId)]).toEqual([true, false]);
      return answer;
    },
    'ai:cancel-pending-action': () => ({ success: true }),
  });
  expect(await runPendingAction({ action: document })).toMatchObject(outcome);
  // Two clicks on stop send one request to the core.
  expect(core.asked('ai:cancel-pending-action')).toEqual([[document.actionId]]);
  // The task must be gone after either ending, so that the card can be run again.
  expect(actionTaskPhase(document.actionId)).toBeNull();
});

it.each([true, false])('changes the settings of the page only once they are stored: %s', async (isStored) => {
  const action = testCard('update_settings');
  const stored = { theme: 'dark', noteHistoryLimit: 9 };
  const settingsChanges = Object.entries({ todoSortBy: 'dueDate', ...stored }).map(([key, value]) => ({
    key,
    value,
  }));
  const core = startFakeCore({
    'ai:execute-pending-action': () => ({ success: true, action, result: { settingsChanges } }),
    'setting:set-multiple': () => (isStored ? { success: true } : { success: false, error: '' }),
  });
  const before = currentAppSettings();
  const { error } = await runPendingAction({ action });
  expect(error).toBe(isStored ? undefined : '保存设置失败');
  // Asked in both cases, as the failure comes from the core's answer and not from a missing
  // request.
  expect(core.asked('setting:set-multiple')).toEqual([[stored]]);
  expect(currentAppSettings()).toEqual(
    isStored ? { ...before, theme: 'dark', todoSortBy: 'dueDate' } : before,
  );
  // Guards the catalog against the stores: a key that its store doesn't have reads as undefined
  // and would lower the count.
  expect(Object.values(before).filter((value) => value !== undefined)).toHaveLength(17);
});

describe('a widget card', () => {
  const action = testCard('update_widget', {
    args: { id: 'w', code: '<p>', draft_id: 'd', summary: '加搜索' },
  });

  // A core that goes along with every step of an update. The reused flag alone decides whether the
  // preview check runs.
  function startWidgetCore(reused: boolean) {
    const widget = { id: 'w', name: '打卡' };
    const saveDraft = vi.fn().mockImplementation(() => {
      // Asked in the middle of the save, when the task is already committing and a stop must be
      // refused.
      expect(cancelActionTask(action.actionId)).toBe(false);
      return { success: true, data: { widget, version: 3, previousVersion: 2 } };
    });
    return startFakeCore({
      'ai:consume-pending-action': () => ({ success: true, action }),
      'widget:instances': vi.fn().mockReturnValue({ success: true, data: [{ id: 'i' }, { id: 'j' }] }),
      'widget:draft-ensure': () => ({ success: true, data: { draftId: 'd', reused, sizes: ['full'] } }),
      'widget:draft-discard': () => ({ success: true }),
      'widget:save-draft': saveDraft,
    });
  }

  it('saves a draft that was checked, and can no longer be stopped then', async () => {
    const core = startWidgetCore(true);
    expect(await runPendingAction({ action })).toMatchObject({
      message: '已修改组件「打卡」，2 个实例都已生效',
      resultData: { mode: 'update', widgetId: 'w', instanceId: 'i', previousVersion: 2 },
    });
    // The instance name is passed as undefined, which toEqual treats as absent.
    expect(core.asked('widget:save-draft')).toEqual([['d', { versionNote: 'AI 修改：加搜索' }]]);
  });

  // With reused false the preview check runs, and it reports here that it is unavailable. That
  // counts as a problem like any other.
  it('never saves a draft that could not be run', async () => {
    const core = startWidgetCore(false);
    const { error } = await runPendingAction({ action });
    expect(error).toMatch(/^预览检查未通过，原组件未修改：.*预览检查不可用/);
    // The draft is thrown away once and no save is asked for.
    expect([core.asked('widget:draft-discard'), core.asked('widget:save-draft')]).toEqual([[['d']], []]);
  });
});
