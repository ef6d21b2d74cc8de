/*
 * Checks where a section begins and ends, including names that run across markup and headings
 * underlined with dashes.
 */
import { expect, it } from 'vitest';
import { findSection } from './findSection';

/**
 * The fenced `# Goals` is no heading, so "goals and" finds the later one and "plan" reaches to the
 * end.
 */
const NOTE = '# Plan\n```\n# Goals\n```\n## My **Goals** and risks\na\n### More\nb\n\nEnd\n---\nc';

it.each([
  ['goals and', '## My **Goals** and risks\na\n### More\nb\n'],
  ['More', '### More\nb\n'],
  ['end', 'End\n---\nc'],
  ['plan', NOTE],
  ['Nope', undefined],
])('finds the section "%s"', (name, section) => {
  expect(findSection(NOTE, name)).toBe(section);
});
