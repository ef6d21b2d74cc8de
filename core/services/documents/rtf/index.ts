/*
 * Checks how the source begins, lets one RtfReader go through it, and only then asks for comments,
 * margins and notes, which the reader gathers on the way.
 */
import { asBuffer } from '../containers/bytes';
import { labelComments, showSigns, textWithNotes, withMargins } from '../textUtils';
import type { Converted, WithBudget } from '../types';
import { RtfReader } from './RtfReader';

/** Only the text: formatting, lists and tables keep no structure. */
export function rtfToMarkdown(bytes: Uint8Array, { budget }: WithBudget): Converted {
  // Latin-1 gives one character for each byte, so the reader can skip binary data by its length in
  // bytes.
  const source = asBuffer(bytes).toString('latin1');
  if (!source.startsWith('{\\rtf')) throw new Error('不是有效的 RTF 文件');
  const reader = new RtfReader(source, () => budget.leaveOut());
  const body = reader.read();
  const { comments, ...margins } = reader.readAsides();
  const text = textWithNotes(`${body}\n${labelComments(comments)}`, reader.readNotes());
  const markdown = showSigns(withMargins(text, margins));
  if (!markdown) throw new Error('没有读到文字内容');
  return { markdown: reader.isCutOff ? `${markdown}\n\n> 文件不完整，结尾可能缺失` : markdown };
}
