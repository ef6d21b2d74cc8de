import { readTasks } from '../../../common/markdown/taskLines';
import { cutFiles, listFiles } from '../../markdown/paste/ownFiles';
import { followTodoLines } from '../../store/todos/cutTodos';

/** For each change of the source by its `inputType`. */
export function followCutLines(before: string, after: string, inputType: string): void {
  // A single letter. Reading the tasks of a long text for each would hold up who types.
  if (Math.abs(after.length - before.length) === 1) return;
  const isCut = inputType === 'deleteByCut';
  followTodoLines([...readTasks(before).keys()], [...readTasks(after).keys()], isCut);
  cutFiles.follow(listFiles(before), listFiles(after), isCut);
}
