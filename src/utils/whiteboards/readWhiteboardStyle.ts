/*
 * Reads the user's drawing style from the settings. Without a bridge or an answer, and for any
 * value other than `sketchy`, the style is `neat`.
 */
import type { WhiteboardStyle } from '../../../common/types/notes/whiteboard';
import { findBridge } from '../../api/bridge';
import { dataOf } from '../../api/requireData';

export async function readWhiteboardStyle(): Promise<WhiteboardStyle> {
  const answer = await findBridge()?.settings?.get('whiteboardStyle');
  return answer && dataOf(answer) === 'sketchy' ? 'sketchy' : 'neat';
}
