import { takeDrop } from '../../utils/dom/takeDrop';
import { notifyWarning } from './notify';

const WAY_IN =
  '文件夹不能直接拖进来。其中的 Markdown 笔记可以在「设置 → 数据管理」里用「选择 Vault 文件夹导入」导入';

/** Whoever takes dropped files would fail to read a folder. */
export function refuseFolders(): void {
  const refuse = (event: DragEvent) => {
    const items = [...(event.dataTransfer?.items ?? [])];
    if (!items.some((item) => item.webkitGetAsEntry()?.isDirectory)) return;
    takeDrop(event);
    notifyWarning(WAY_IN);
  };
  window.addEventListener('drop', refuse, true);
}
