/*
 * Runs `useReadingPlace` in a small editor under fake timers, which also drive the animation
 * frames. The heights are faked: the text shows 100 of `height`, so it scrolls over `height -
 * 100`. Rendering another `noteId` stands for a change of note, and `places` reads what the store
 * has remembered.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { useRef } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { useRecentNotesStore } from '../../store/useRecentNotesStore';
import { useReadingPlace } from './useReadingPlace';

interface EditorProps {
  readonly noteId: number;
  readonly headings?: readonly string[];
}

const scrollIntoView = vi.fn();
/**
 * Set anew by each render of `Editor`, so a test must render before it calls this.
 */
let jumpToSection: ReturnType<typeof useReadingPlace>;
/** Of the text in the editor, which shows 100 of it. */
let height = 500;

function Editor({ noteId, headings = [] }: EditorProps) {
  const root = useRef<HTMLDivElement>(null);
  jumpToSection = useReadingPlace(root, { id: noteId, note_type: 'markdown' });
  return (
    <div ref={root}>
      <div className="markdown-preview" data-zezar-scroll-source data-testid="text">
        {headings.map((heading) => (
          <h2 key={heading}>{heading}</h2>
        ))}
      </div>
    </div>
  );
}

beforeEach(() => {
  vi.useFakeTimers();
  // Must come before the spies below, or it would undo them.
  vi.restoreAllMocks();
  height = 500;
  vi.spyOn(Element.prototype, 'scrollHeight', 'get').mockImplementation(() => height);
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(100);
  scrollIntoView.mockClear();
  // `this` is the block that is scrolled to. Recording its text shows which heading was chosen.
  Element.prototype.scrollIntoView = function () {
    scrollIntoView(this.textContent);
  };
  useRecentNotesStore.setState({ recents: [] });
  // A note that isn't among the recent ones has no last place, and would start at 0.
  for (const id of [1, 2]) useRecentNotesStore.getState().visit(id);
});

const text = () => screen.getByTestId('text');
const places = () => useRecentNotesStore.getState().recents.map((note) => note.scrollPercent);

function scrollTo(position: number) {
  text().scrollTop = position;
  fireEvent.scroll(text());
}

it('brings each note back to where it was left', () => {
  const { rerender } = render(<Editor noteId={1} />);
  // The range is 500 - 100 = 400, so 300 is remembered as 0.75. The 20 ms let the one frame pass
  // in which the place is told.
  scrollTo(300);
  vi.advanceTimersByTime(20);
  expect(places()).toEqual([0.75, 0]);

  rerender(<Editor noteId={2} />);
  expect(text().scrollTop).toBe(0);

  // The text of the first note isn't drawn yet, and the browser reports the change.
  height = 100;
  // At a height of 100 nothing can scroll, so restoring tries again frame by frame, and the
  // reported 0 is ignored meanwhile. Once the height is 900, the place is 0.75 * 800 = 600.
  rerender(<Editor noteId={1} />);
  scrollTo(0);
  vi.advanceTimersByTime(1000);
  expect(places()).toEqual([0.75, 0]);
  height = 900;
  vi.advanceTimersByTime(100);
  expect(text().scrollTop).toBe(600);
});

it('gives a scroll to the note in which it happened', () => {
  const { rerender } = render(<Editor noteId={1} />);
  scrollTo(300);
  vi.advanceTimersByTime(20);
  // The frame that would tell 350 is still waiting when the note changes. Stopping the follower
  // cancels it, so 0.875 reaches neither note.
  scrollTo(350);
  rerender(<Editor noteId={2} />);
  vi.advanceTimersByTime(100);
  expect(places()).toEqual([0.75, 0]);
});

it('jumps to a section as soon as it is drawn, and stays there', () => {
  useRecentNotesStore.getState().setScrollPercent(2, 0.5);
  const { rerender } = render(<Editor noteId={1} headings={['Goals']} />);
  jumpToSection('Nowhere');
  // This wish replaces the one for "Nowhere". Because another note is to follow, the "Goals"
  // already on show is passed over for the first 250 ms.
  jumpToSection(' goal', true);
  vi.advanceTimersByTime(40);
  expect(scrollIntoView).not.toHaveBeenCalled();

  rerender(<Editor noteId={2} headings={['Start', 'My GOALS and risks', 'Goal']} />);
  vi.advanceTimersByTime(40);
  // Spaces and case don't count, and the first heading that contains "goal" is taken, even before
  // an exact "Goal".
  expect(scrollIntoView.mock.calls).toEqual([['My GOALS and risks']]);
  expect(text().querySelector('.wiki-section-flash')).not.toBeNull();
  vi.advanceTimersByTime(2000);
  // Restoring 0.5 would have scrolled to 200. The jump has called that off.
  expect(text().scrollTop).toBe(0);
  expect(text().querySelector('.wiki-section-flash')).toBeNull();
});

it('finds a section that both notes have, and gives up after a while', () => {
  const { rerender } = render(<Editor noteId={1} headings={['Goals']} />);
  jumpToSection('Goals', true);
  // The heading never changes, so it counts as a leftover only until 250 ms have passed.
  vi.advanceTimersByTime(300);
  expect(scrollIntoView).toHaveBeenCalledTimes(1);

  jumpToSection('Late');
  // The search ends after 1500 ms, so a heading drawn later is no longer jumped to.
  vi.advanceTimersByTime(1600);
  rerender(<Editor noteId={1} headings={['Late']} />);
  vi.advanceTimersByTime(100);
  expect(scrollIntoView).toHaveBeenCalledTimes(1);
});
