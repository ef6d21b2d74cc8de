/*
 * Asks for files in the system dialog and names each by the last part of its path: "C:\a\b.png"
 * gives "b.png". A cancelled dialog gives an empty list.
 */
import { requireBridge } from '../../../api/bridge';
import { type ChosenFile, UNNAMED } from '../../../ui/attachments/storeFile';
import { attempt } from '../actions/outcomes';

export async function chooseFiles(): Promise<readonly ChosenFile[]> {
  const answer = await attempt('选择附件失败', () =>
    requireBridge().system.showOpenDialog({ properties: ['openFile', 'multiSelections'] }),
  );
  const paths = answer && !answer.canceled ? answer.filePaths : [];
  return paths.map((path) => ({ name: path.split(/[/\\]/).at(-1) || UNNAMED, type: '', path }));
}
