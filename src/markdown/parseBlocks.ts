/*
 * Gives the shared block parser one markdown-it instance with default options.
 */
import MarkdownIt from 'markdown-it';
import { createBlockParser } from '../../common/markdown/createBlockParser';

export const parseBlocks = createBlockParser(new MarkdownIt());
