import { inOneLine } from '../../../common/cutText';
import { copiedFiles } from '../../markdown/paste/copiedFiles';
import { notifyWarning } from './notify';

const WAY_IN = '可以放进笔记、时间轴、首页的「快速记录」，或 AI 对话的输入框';

/** Says where files can go that nobody has taken. Without that a paste would do nothing, and a drop could leave the program's page. */
export function refuseFiles(): void {
  // The browser also offers a file for a picture of the page that is let go of beside its place.
  let isOwnDrag = false;
  for (const type of ['dragstart', 'dragend'])
    window.addEventListener(
      type,
      () => {
        isOwnDrag = type === 'dragstart';
      },
      true,
    );
  window.addEventListener('paste', (event) => {
    if (!event.defaultPrevented && event.clipboardData) refuse(event, copiedFiles(event.clipboardData));
  });
  // Before the window, which takes each drop from the browser that nobody has answered.
  document.addEventListener('dragover', (event) => {
    if (event.dataTransfer?.types.includes('Files') && !isOwnDrag) event.preventDefault();
  });
  document.addEventListener('drop', (event) => {
    if (!event.defaultPrevented && !isOwnDrag) refuse(event, [...(event.dataTransfer?.files ?? [])]);
  });
}

function refuse(event: Event, files: readonly File[]): void {
  if (files.length === 0) return;
  event.preventDefault();
  notifyWarning(`这里放不了文件：${inOneLine(files.map(({ name }) => name).join('、'))}。${WAY_IN}`);
}
