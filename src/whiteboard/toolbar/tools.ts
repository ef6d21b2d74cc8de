/*
 * Lists the whiteboard's tools as plain data, in two groups. An entry ties a tool type of the
 * drawing component to a label, an icon and, where there is one, the text of its shortcut.
 */
import type { ToolType } from '@excalidraw/excalidraw/types';
import type { AppIcon } from '../../icons/createAppIcon';
import * as icons from './toolIcons';

export interface Tool {
  /**
   * Checked against the component's own union, so a name that it doesn't know fails to compile.
   */
  readonly type: ToolType;
  readonly label: string;
  /** Only shown: the keys belong to the drawing component. */
  readonly shortcut?: string;
  readonly icon: AppIcon;
}

/**
 * From `selection` on, the digits run from 1 to 9 and then 0 in list order; moving an entry breaks
 * that row.
 */
export const MAIN_TOOLS: readonly Tool[] = [
  { type: 'hand', label: '抓手', shortcut: 'H', icon: icons.HandIcon },
  { type: 'selection', label: '选择', shortcut: 'V / 1', icon: icons.SelectionIcon },
  { type: 'rectangle', label: '矩形', shortcut: 'R / 2', icon: icons.RectangleIcon },
  { type: 'diamond', label: '菱形', shortcut: 'D / 3', icon: icons.DiamondIcon },
  { type: 'ellipse', label: '椭圆', shortcut: 'O / 4', icon: icons.EllipseIcon },
  { type: 'arrow', label: '箭头', shortcut: 'A / 5', icon: icons.ArrowIcon },
  { type: 'line', label: '直线', shortcut: 'L / 6', icon: icons.LineIcon },
  { type: 'freedraw', label: '画笔', shortcut: 'P / 7', icon: icons.PenIcon },
  { type: 'text', label: '文本', shortcut: 'T / 8', icon: icons.TextIcon },
  { type: 'image', label: '图片', shortcut: 'I / 9', icon: icons.PictureIcon },
  { type: 'eraser', label: '橡皮擦', shortcut: 'E / 0', icon: icons.EraserIcon },
];

export const EXTRA_TOOLS: readonly Tool[] = [
  { type: 'frame', label: '画框', shortcut: 'F', icon: icons.FrameIcon },
  { type: 'embeddable', label: '嵌入网页', icon: icons.WebPageIcon },
  { type: 'laser', label: '激光笔', shortcut: 'K', icon: icons.LaserIcon },
];
