import { isRecord } from '../../common/isRecord';
import { jsonOrNothing } from './jsonOrNothing';

/** What is drawn on the whiteboard whose text it is. Nothing for the text of any other note. */
export function sceneElements(text: string): readonly unknown[] | undefined {
  const scene = jsonOrNothing(text);
  return isRecord(scene) && Array.isArray(scene.elements) ? scene.elements : undefined;
}
