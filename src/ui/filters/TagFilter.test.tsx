/*
 * Tests the tag filter against a fake core that answers its requests: which tags are offered and
 * under what names, when the search field appears and how it matches, and what is left when
 * loading fails.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { renderInPage } from '../../theme/renderInPage';
import { TagFilter } from './TagFilter';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * Keeps the selection as a parent would, so that each click builds on the one before.
 */
function Fixture({ onChange }: { readonly onChange?: (names: readonly string[]) => void }) {
  const [tags, setTags] = useState<readonly string[]>([]);
  return (
    <TagFilter
      selectedTags={tags}
      onTagsChange={(names) => {
        setTags(names);
        onChange?.(names);
      }}
    />
  );
}

function startCoreWith(counts: Readonly<Record<string, number>>) {
  const tags = Object.entries(counts).map(([name, usage_count], id) => ({
    id,
    name,
    usage_count,
    color: '',
    created_at: '',
    updated_at: '',
  }));
  return startFakeCore({
    'tag:recalculate-usage': () => ({ success: true, data: { updatedCount: 0 } }),
    'tag:get-all': () => ({ success: true, data: tags }),
  });
}

it('offers the tags in use, counted afresh, by their full names', async () => {
  const core = startCoreWith({ 'life/b': 3, work: 2, unused: 0 });
  const onChange = vi.fn();
  renderInPage(<Fixture onChange={onChange} />);
  // A chip's accessible name is its label followed by its count, hence the patterns that match
  // just the beginning.
  fireEvent.click(await screen.findByRole('button', { name: /^\/b/ }));
  fireEvent.click(screen.getByRole('button', { name: /^work/ }));
  fireEvent.click(screen.getByRole('button', { name: /^\/b/ }));
  fireEvent.click(screen.getByRole('button', { name: '清除「标签」的筛选' }));
  // Labels are shortened but full names are reported: "life/b" is added, "work" is added, "life/b"
  // is taken away, then all is cleared.
  expect(onChange.mock.calls).toEqual([[['life/b']], [['life/b', 'work']], [['work']], [[]]]);
  // No tag is named "life", so it stands as plain text that can't be chosen.
  expect(screen.getByText('life/').closest('button')).toBeNull();
  expect(screen.queryByText('unused')).toBeNull();
  // The order matters: the counts must be recalculated before they are read.
  expect(core.requests.map(({ channel }) => channel)).toEqual(['tag:recalculate-usage', 'tag:get-all']);
});

it('can be searched from the thirteenth entry on', async () => {
  const twelve = Object.fromEntries(Array.from({ length: 12 }, (_, at) => [`Tag${at}`, 1]));
  startCoreWith(twelve);
  const { unmount } = renderInPage(<Fixture />);
  await screen.findByText('Tag11');
  expect(screen.queryByLabelText('搜索标签')).toBeNull();
  unmount();

  startCoreWith({ ...twelve, last: 1 });
  renderInPage(<Fixture />);
  fireEvent.change(await screen.findByLabelText('搜索标签'), { target: { value: ' tAG1 ' } });
  // The search ignores case and outer spaces and finds Tag1, Tag10 and Tag11. The text of each
  // chip ends with its count of 1, so Tag1 reads "Tag11".
  expect(screen.getAllByRole('button', { name: /^Tag/ }).map((chip) => chip.textContent)).toEqual([
    'Tag11',
    'Tag101',
    'Tag111',
  ]);
  fireEvent.change(screen.getByLabelText('搜索标签'), { target: { value: 'x' } });
  expect(screen.getByText('没有匹配的标签')).toBeTruthy();
});

it('is left out when the tags cannot be loaded', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  startFakeCore();
  const { container } = renderInPage(<Fixture />);
  // The section is there with placeholders at first and goes once loading has failed.
  await waitFor(() => expect(container.querySelector('section')).toBeNull());
});
