import { HOW_TO_CLEAR, withoutBlankTexts } from '../../aichat/tools/withoutBlanks';

/**
 * The fields that a client means to change. Models write null for what they mean to leave out, which takes away only a date,
 * and some fill in every field of a tool with "". Who hands back a whole record knows what it holds.
 */
export function readChanges(given: object) {
  const fields = Object.entries(given).filter(([name, value]) => value !== null || name.endsWith('_date'));
  const changes = 'sync_id' in given ? fields : withoutBlankTexts(fields);
  if (fields.length > 0 && changes.length === 0) throw new Error(`没有要修改的内容：${HOW_TO_CLEAR}`);
  return Object.fromEntries(changes);
}
