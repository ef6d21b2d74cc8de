/*
 * Tests the details panel of a note together with the creation time form inside it, and the
 * reading of a clip's source. The panel is rendered for real against a fake core, which records
 * what it was asked, so the tests check both the text on screen and the arguments sent. Notices
 * are mocked and checked as calls.
 */
import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { toPageNote } from '../../store/main/notes/noteList';
import { renderInPage } from '../../theme/renderInPage';
import { notifyError, notifyFailure } from '../../ui/notify/notify';
import { NoteInfoPanel } from './NoteInfoPanel';
import { clipSourceOf } from './noteInfo';

vi.mock('../../ui/notify/notify');

afterEach(() => {
  // The time zone is stubbed through the environment, and left in place it would shift the times
  // of later tests.
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

it.each([
  ['{', undefined],
  [{ source: { type: 'file', url: 'https://a.example' } }, undefined],
  ['{"source":{"type":"clip","url":"https://www.a.example/b"}}', 'a.example'],
  [{ source: { type: 'clip', url: 'https://a.example', site: 'A' } }, 'A'],
  [{ source: { type: 'clip', url: 'no address' } }, 'no address'],
])('finds in %j the site %s', (meta, site) => {
  expect(clipSourceOf({ meta })?.site).toBe(site);
});

/**
 * Opens the form and saves it without touching a field, so whatever is sent comes from reading the
 * stored time, showing it locally and turning it back.
 */
async function saveCreationTime(created_at: string) {
  const note = noteRecord({ id: 1, created_at });
  const core = startFakeCore({ 'note:update': () => ({ success: true, data: note }) });
  renderInPage(
    <NoteInfoPanel note={toPageNote(note)} noteType="markdown" wordCount={1} tags={[]} onClose={() => {}} />,
  );
  const user = userEvent.setup();
  await user.click(screen.getByRole('button', { name: '修改创建时间' }));
  await user.click(screen.getByRole('button', { name: '保存' }));
  return core.asked('note:update');
}

// The stored 01:07 is UTC. Shanghai is 8 hours ahead, which gives 09:07 on the same day; New York
// is 5 hours behind in early March, which gives 20:07 on the day before.
it.each([
  ['Asia/Shanghai', '2025年3月5日 周三 09:07'],
  ['America/New_York', '2025年3月4日 周二 20:07'],
])('shows the creation time as it is in %s, and stores it in UTC', async (zone, shown) => {
  // The zone must be set before the panel renders, since the form formats its fields on mounting.
  vi.stubEnv('TZ', zone);
  expect(await saveCreationTime('2025-03-05 01:07:00')).toEqual([
    [1, { created_at: '2025-03-05T01:07:00.000Z' }],
  ]);
  expect(screen.getByText(shown)).toBeDefined();
});

it('refuses a creation time in the future', async () => {
  // An empty list means the core was never asked: the form refuses before it sends.
  expect(await saveCreationTime('2999-01-01 00:00:00')).toEqual([]);
  expect(notifyError).toHaveBeenCalledWith('创建时间不能晚于现在');
});

it('opens the source of a clip in the browser, and tells when that is refused', async () => {
  const url = 'https://a.example/b';
  const note = noteRecord({ id: 1, meta: JSON.stringify({ source: { type: 'clip', url } }) });
  const core = startFakeCore({ 'system:open-external': () => ({ success: false, error: '没有浏览器' }) });
  renderInPage(
    <NoteInfoPanel note={toPageNote(note)} noteType="markdown" wordCount={1} tags={[]} onClose={() => {}} />,
  );
  await userEvent.click(screen.getByRole('button', { name: 'a.example' }));
  expect(core.asked('system:open-external')).toEqual([[url]]);
  // The core answers with a failure instead of throwing, and its message must still reach the
  // notice as an error.
  expect(notifyFailure).toHaveBeenCalledWith(new Error('没有浏览器'), '打开失败');
});
