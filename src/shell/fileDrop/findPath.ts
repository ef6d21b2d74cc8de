import { requireBridge } from '../../api/bridge';
import { pause } from '../../utils/time/pause';

const LONGEST_WAIT_MS = 3000;

/** Where a file lies that was handed to the page. The desktop looks it up meanwhile. Without a desktop it is "". */
export async function findPath(file: File): Promise<string> {
  const { system } = requireBridge();
  const end = performance.now() + LONGEST_WAIT_MS;
  let path = system.getPathForFile(file);
  while (!path && performance.now() < end) {
    await pause(50);
    path = system.getPathForFile(file);
  }
  return path;
}
