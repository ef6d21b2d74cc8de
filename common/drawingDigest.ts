import { textDigest } from './textDigest';

/** Tells drawings apart, by the elements that can be seen. From where one last looked at a board doesn't count. */
export function drawingDigest(liveElements: readonly unknown[]): string {
  return textDigest(JSON.stringify(liveElements));
}
