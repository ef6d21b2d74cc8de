/*
 * Checks the hover card from pointer event to shown text, and the arithmetic of its place. The
 * list of notes is mocked and the timers are fake, so the delays for opening and closing can be
 * stepped through exactly.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../../common/testRecords';
import { readAllNotes } from '../../../store/main/notes/AllNotes';
import { toPageNote } from '../../../store/main/notes/noteList';
import { renderInPage } from '../../../theme/renderInPage';
import { placeHoverCard } from './placeHoverCard';
import { WikiLinkHoverCard } from './WikiLinkHoverCard';

vi.mock('../../../store/main/notes/AllNotes');

/**
 * The async form also lets promises settle, which opening needs: it awaits the notes after its
 * delay.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const card = () => screen.queryByRole('tooltip');

beforeEach(() => {
  vi.useFakeTimers();
  // The two titles differ only in case, and the test below expects the one updated last.
  vi.mocked(readAllNotes).mockResolvedValue(
    [
      noteRecord({ id: 1, title: 'plan', content: 'older', updated_at: '2025-01-01 00:00:00' }),
      noteRecord({
        id: 2,
        title: 'Plan',
        content: 'a\n## Goal\n**newer**',
        updated_at: '2026-01-01 00:00:00',
      }),
    ].map(toPageNote),
  );
  renderInPage(
    <>
      <a href="#plan" data-wiki-target="plan" data-wiki-section="goal">
        known
      </a>
      <a href="#none" data-wiki-target="None">
        missing
      </a>
      <WikiLinkHoverCard />
    </>,
  );
});
afterEach(() => vi.useRealTimers());

it('shows the note that a click would open, while the pointer is on the link or the card', async () => {
  fireEvent.mouseOver(screen.getByText('known'));
  // 10 ms short of the opening delay of 280; the next 20 pass it.
  await wait(270);
  expect(card()).toBeNull();
  await wait(20);
  // Title, section as the link writes it, heading and line, joined without separators. The line
  // "a" is outside the section.
  expect(card()?.textContent).toBe('Plan#goalGoalnewer');
  // Moving onto the card starts no closing, so it outlasts the 500 ms. Leaving the card does,
  // after 180 ms.
  fireEvent.mouseOut(screen.getByText('known'), { relatedTarget: card() });
  await wait(500);
  fireEvent.mouseLeave(screen.getByRole('tooltip'));
  await wait(190);
  expect(card()).toBeNull();
});

it('gives way to a context menu', async () => {
  fireEvent.mouseOver(screen.getByText('missing'));
  await wait(300);
  expect(card()?.textContent).toContain('笔记不存在 · 点击此双链将创建');
  fireEvent.contextMenu(document.body);
  expect(card()).toBeNull();
  // An element with this attribute counts as an open menu, which keeps the opening timer from
  // starting.
  screen.getByText('known').setAttribute('data-editor-context-menu', '');
  fireEvent.mouseOver(screen.getByText('missing'));
  await wait(300);
  expect(card()).toBeNull();
});

// The first link centres the card at (0 + 20 - 360) / 2 = -170, which is raised to the edge of 8.
// The second has no room below, as 726 exceeds 800 - 220 - 8 = 572, so it hangs by its bottom at
// 800 - 700 + 6 = 106. The third fits neither way and takes the lowest top, 300 - 220 - 8 = 72.
it.each([
  [0, 100, 800, { left: 8, top: 126 }],
  [980, 700, 800, { left: 632, bottom: 106 }],
  [490, 150, 300, { left: 320, top: 72 }],
])('stays in the window for a link at %i, %i of %i', (left, top, innerHeight, place) => {
  const link = { left, top, right: left + 20, bottom: top + 20 };
  expect(placeHoverCard(link, { innerWidth: 1000, innerHeight })).toEqual(place);
});
