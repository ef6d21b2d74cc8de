import TurndownService from 'turndown';
import { BLOCK_RULES } from './blockRules';
import { convertByRules } from './convertByRules';
import { createInlineRules } from './inlineRules';
import { MATH_RULE } from './mathRule';
import { createTableRules } from './tableRules';

/**
 * Plain HTML as the Markdown of a note. With the page's address, links and pictures become absolute. A megabyte takes
 * seconds, so whoever may get that much calls it on a thread.
 */
export function htmlToMarkdown(html: string, pageUrl?: string): string {
  const rules = [...BLOCK_RULES, MATH_RULE, ...createInlineRules(pageUrl), ...createTableRules()];
  return convertByRules(TurndownService, rules, html);
}
