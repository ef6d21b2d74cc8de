import TurndownService from 'turndown';
import { BLOCK_RULES } from './blockRules';
import { isElement } from './dom';
import { createInlineRules } from './inlineRules';
import { createTableRules } from './tableRules';

/**
 * HTML as the Markdown of a note. With the page's address, links and pictures become absolute. A megabyte takes
 * seconds, so whoever may get that much calls it on a thread.
 */
export function htmlToMarkdown(html: string, pageUrl?: string): string {
  const converter = new TurndownService({ headingStyle: 'atx', emDelimiter: '*', hr: '---' });
  const escapeCommonMarks = converter.escape.bind(converter);
  converter.escape = (text) => escapeOtherMarks(escapeCommonMarks(text));
  for (const { tags, write } of [...BLOCK_RULES, ...createInlineRules(pageUrl), ...createTableRules()]) {
    converter.addRule(tags.join(), {
      filter: (element) => isElement(element) && tags.includes(element.nodeName.toLowerCase()),
      replacement: (content, element) => (isElement(element) ? write(content, element) : content),
    });
  }
  return converter
    .turndown(html)
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

/** The library lets through what a note reads as a tag, an entity, a formula, struck or marked text. */
function escapeOtherMarks(text: string): string {
  return text.replace(/[<$]|&(?=#?\w+;)|(?<!\\)(?:~(?=~)|=(?==))/g, '\\$&');
}
