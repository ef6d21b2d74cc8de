/*
 * Registers the underline look with markdown-it through `addLookRule`, as a `u` element without
 * attributes.
 */
import type { MarkdownIt } from 'markdown-it';
import { LOOKS } from '../../../common/markdown/looks';
import { addLookRule } from './addLookRule';

/** `++text++` */
export function underlinePlugin(md: MarkdownIt): void {
  addLookRule(md, 'underline', LOOKS.underline, () => ({ tag: 'u', attributes: {} }));
}
