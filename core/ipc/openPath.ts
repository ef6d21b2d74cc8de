import { getShell } from '../shell';

/** Opens a file or folder with its program. Fails with what the system says when it can't. */
export async function openPath(target: string): Promise<void> {
  const error = await getShell().system.openPath(target);
  if (error) throw new Error(error);
}
