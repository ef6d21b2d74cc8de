/*
 * Renders the Markdown made from plain text with markdown-it and compares what a reader sees with
 * the original lines.
 */
import MarkdownIt from 'markdown-it';
import { expect, it } from 'vitest';
import { plainTextToMarkdown } from './plainText';

const parser = new MarkdownIt({ html: true, breaks: true, linkify: false });

it('writes a text file so that it reads the same', () => {
  const lines = [
    'wifi: a*b_c*d_e',
    '__init__ <b>x</b> &amp; `code` $x$',
    '# not a heading',
    '    four blanks',
    '\tx',
    '> quoted',
    '- item',
    '1. one',
    'a | b',
    '--- | ---',
    'title',
    '=====',
    'title',
    '---',
    '::: note',
    '* * *',
  ];
  const html = parser.render(plainTextToMarkdown(lines.join('\r\n')));
  // With breaks on, lines of one paragraph are parted by br tags; a line taken for a block would
  // leave other tags behind.
  const shown = html.replace(/<br>\n/g, '\n').replace(/^<p>|<\/p>\n$/g, '');
  const expected = lines.map((line) => parser.utils.escapeHtml(line.replace('\t', '    ')));
  // Indents are written as nbsp entities, which render as U+00A0.
  expect(shown.replaceAll('\u00a0', ' ')).toBe(expected.join('\n'));
});

it('keeps paragraphs apart', () => {
  expect(plainTextToMarkdown('a\n\nb\n')).toBe('a\n\nb\n');
});
