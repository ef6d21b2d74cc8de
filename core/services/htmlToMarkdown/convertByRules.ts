import type TurndownService from 'turndown';
import { isElement, type Rule } from './dom';

/** The library is handed in, so that a caller can load it when it is needed. */
export function convertByRules(
  Library: typeof TurndownService,
  rules: readonly Rule[],
  html: string,
): string {
  const converter = new Library({ headingStyle: 'atx', emDelimiter: '*', hr: '---' });
  const escapeCommonMarks = converter.escape.bind(converter);
  converter.escape = (text) => escapeOtherMarks(escapeCommonMarks(text));
  for (const { tags, write } of rules) {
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
