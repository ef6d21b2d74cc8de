import { asBuffer } from '../containers/bytes';
import { showBoxes, textWithNotes } from '../textUtils';
import type { Converted, WithBudget } from '../types';
import { RtfReader } from './RtfReader';

/** Only the text: formatting, lists and tables keep no structure. */
export function rtfToMarkdown(bytes: Uint8Array, { budget }: WithBudget): Converted {
  const source = asBuffer(bytes).toString('latin1');
  if (!source.startsWith('{\\rtf')) throw new Error('不是有效的 RTF 文件');
  const reader = new RtfReader(source, () => budget.leaveOut());
  const text = reader.read();
  if (!text.trim()) throw new Error('没有读到文字内容');
  const markdown = showBoxes(textWithNotes(text, reader.readNotes()));
  return { markdown: reader.isCutOff ? `${markdown}\n\n> 文件不完整，结尾可能缺失` : markdown };
}
