/*
 * Lists the file types reported by `useFileTypes` as switches, in the order received, and passes
 * each change back to it by id.
 */
import { SwitchRow } from '../shared/SwitchRow';
import { useFileTypes } from './useFileTypes';

/**
 * Looked up by type id; a type missing here still gets its switch, just without a description.
 */
const FILE_TYPE_DESCRIPTIONS: Readonly<Record<string, string>> = {
  markdown: '双击或「打开方式」时在独立窗口里预览和编辑，改动写回原文件',
  text: '纯文本和日志，同样在独立窗口里打开',
  whiteboard: '在独立窗口里打开 Excalidraw 画布',
  html: '提取正文转换为排版预览，可导入为笔记；含单文件网页 .mht',
  word: '转换为排版预览，保留标题、表格和图片，可导入为笔记',
  spreadsheet: '每个工作表转换为表格预览，可导入为笔记',
  presentation: '按页提取标题、文字、图片和演讲者备注，可导入为笔记',
  pdf: '提取文字和标题结构；扫描件没有文字层，无法提取',
  ebook: '按章节转换为排版预览，可导入为笔记',
};

/** A switch for each kind of file that the program can open or take from a drop. */
export function FileTypeAssociations() {
  // A switch is on when its id is in `enabled`. A type named PDF with the extension `pdf` is
  // titled "PDF（.pdf）".
  const { types, enabled, switchType } = useFileTypes();
  return types.map(({ id, name, extensions }) => (
    <SwitchRow
      key={id}
      primary={`${name}（${extensions.map((extension) => `.${extension}`).join(' ')}）`}
      secondary={FILE_TYPE_DESCRIPTIONS[id]}
      label={`用 Zezar 打开${name}`}
      checked={enabled.includes(id)}
      onChange={(isOn) => switchType(id, isOn)}
    />
  ));
}
