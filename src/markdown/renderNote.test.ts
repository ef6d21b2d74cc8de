// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { createMarkdownRenderer } from './createMarkdownRenderer';
import { renderNote } from './renderNote';

/**
 * Joins runs of white space, so that line breaks between blocks count as one space.
 */
const words = (markdown: string) => {
  const page = document.createElement('template');
  page.innerHTML = renderNote(createMarkdownRenderer({ html: true }), markdown);
  return page.content.textContent?.trim().replace(/\s+/g, ' ');
};

// Covers nested lists, a comment that looks like a heading, Windows line ends, a space after the
// divider and three dots as the end.
it.each([
  '---\n标签:\n  - 日记\n天气: 晴\n\n# 说明\n---\n正文',
  '---\r\ntitle: 甲\r\n---\r\n\r\n正文',
  '--- \ntitle: 甲\n...\n正文',
])('leaves out the fields of %j', (markdown) => expect(words(markdown)).toBe('正文'));

// Not fields: text without a key, a blank line after the opening, nothing between the dividers, a
// later place, no end.
it.each([
  ['---\n甲\n---\n乙', '甲 乙'],
  ['---\n\ntitle: 甲\n\n---\n乙', 'title: 甲 乙'],
  ['---\n---\n甲\n---', '甲'],
  ['甲\n\n---\ntitle: 乙\n---', '甲 title: 乙'],
  ['---\ntitle: 甲', 'title: 甲'],
])('keeps the text between the dividers of %j', (markdown, shown) => expect(words(markdown)).toBe(shown));
