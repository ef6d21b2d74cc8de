import type { Locator, Page } from 'playwright-core';
import { type Program, runProgram } from '../program';
import { waitFor } from '../waitFor';

/** Hands a file to the running program as the system does, and answers the page of its window. */
export async function openOutsideFile({ page, userDataFolder }: Program, file: string): Promise<Page> {
  await runProgram({ userDataFolder, args: [file] }).exitCode;
  const showsFile = (candidate: Page) =>
    URL.canParse(candidate.url()) && new URL(candidate.url()).searchParams.get('path') === file;
  return waitFor('the window of the file', () => page.context().pages().find(showsFile));
}

/** Drags files from the desktop to the middle of an element. Answers how to let go of them. */
export async function dragFilesOver(target: Locator, files: readonly string[]): Promise<() => Promise<void>> {
  const box = await target.boundingBox();
  if (!box) throw new Error('The target is not shown');
  const session = await target.page().context().newCDPSession(target.page());
  const send = (type: 'dragEnter' | 'dragOver' | 'drop') =>
    session.send('Input.dispatchDragEvent', {
      type,
      x: box.x + box.width / 2,
      y: box.y + box.height / 2,
      data: { items: [], files: [...files], dragOperationsMask: 1 },
    });
  await send('dragEnter');
  await send('dragOver');
  return async () => {
    await send('drop');
    await session.detach();
  };
}

export async function dropFiles(target: Locator, files: readonly string[]): Promise<void> {
  await (await dragFilesOver(target, files))();
}
