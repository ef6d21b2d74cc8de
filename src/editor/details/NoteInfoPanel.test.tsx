import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { toPageNote } from '../../store/main/notes/noteList';
import { renderInPage } from '../../theme/renderInPage';
import { notifyError } from '../../ui/notify/notify';
import { NoteInfoPanel } from './NoteInfoPanel';
import { clipSourceOf } from './noteInfo';

vi.mock('../../ui/notify/notify');

afterEach(() => {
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

it.each([
  ['Asia/Shanghai', '2025年3月5日 周三 09:07'],
  ['America/New_York', '2025年3月4日 周二 20:07'],
])('shows the creation time as it is in %s, and stores it in UTC', async (zone, shown) => {
  vi.stubEnv('TZ', zone);
  expect(await saveCreationTime('2025-03-05 01:07:00')).toEqual([
    [1, { created_at: '2025-03-05T01:07:00.000Z' }],
  ]);
  expect(screen.getByText(shown)).toBeDefined();
});

it('refuses a creation time in the future', async () => {
  expect(await saveCreationTime('2999-01-01 00:00:00')).toEqual([]);
  expect(notifyError).toHaveBeenCalledWith('创建时间不能晚于现在');
});
