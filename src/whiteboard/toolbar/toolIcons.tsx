/*
 * Builds the icons of the whiteboard's toolbar from SVG path strings. Each goes through
 * `lineIcon`, which hands `outlined` the same 1.7, so a change there reaches the whole set.
 * Outlines shared by several icons stand in `BOX` and `LOCK`, and an icon's own strokes are
 * appended to that string.
 */
import { type AppIcon, outlined } from '../../icons/createAppIcon';

/** Drawn in lines, like those of the drawing component beside them. */
function lineIcon(name: string, path: string): AppIcon {
  return outlined(name, path, 1.7);
}

/**
 * A closed square from 4.5 to 19.5 on both axes. Appended strokes start with an absolute `M`, as a
 * relative move would count from the square's starting point. `PanelIcon` adds `M10 4.5v15`, which
 * runs from edge to edge because 4.5 + 15 = 19.5.
 */
const BOX = 'M6.5 4.5h11a2 2 0 0 1 2 2v11a2 2 0 0 1-2 2h-11a2 2 0 0 1-2-2v-11a2 2 0 0 1 2-2z';
const LOCK =
  'M7 11h10a1.5 1.5 0 0 1 1.5 1.5v6A1.5 1.5 0 0 1 17 20H7a1.5 1.5 0 0 1-1.5-1.5v-6A1.5 1.5 0 0 1 7 11z';

export const LockedIcon = lineIcon('LockedIcon', `${LOCK}M8.5 11V7.5a3.5 3.5 0 0 1 7 0V11`);
/**
 * The arc ends at 15.3, 5.8, well above the body's top edge at 11, which leaves the shackle open.
 */
export const UnlockedIcon = lineIcon('UnlockedIcon', `${LOCK}M8.5 11V7a3.5 3.5 0 0 1 6.8-1.2`);
export const HandIcon = lineIcon(
  'HandIcon',
  'M8 14V6.5a1.5 1.5 0 0 1 3 0V11V5a1.5 1.5 0 0 1 3 0v6V6.5a1.5 1.5 0 0 1 3 0V12V9.5a1.4 1.4 0 0 1 2.8 0V15a5.8 5.8 0 0 1-5.8 5.8h-1.5a5.5 5.5 0 0 1-4.6-2.5L4.6 13.3a1.4 1.4 0 0 1 2.2-1.7L8 13',
);
export const SelectionIcon = lineIcon('SelectionIcon', 'M5.5 4.5l5 15 2.4-6.6 6.6-2.4z');
export const RectangleIcon = lineIcon('RectangleIcon', BOX);
export const DiamondIcon = lineIcon('DiamondIcon', 'M12 3.5l8.5 8.5-8.5 8.5L3.5 12z');
/**
 * Two half arcs, since SVG draws nothing for an arc that ends where it starts.
 */
export const EllipseIcon = lineIcon('EllipseIcon', 'M4 12a8 8 0 1 0 16 0 8 8 0 1 0-16 0');
export const ArrowIcon = lineIcon('ArrowIcon', 'M4.5 12h15M14.5 7l5 5-5 5');
export const LineIcon = lineIcon('LineIcon', 'M4.5 12h15');
export const PenIcon = lineIcon(
  'PenIcon',
  'M4.5 19.5l1-4.5L15.8 4.7a2.4 2.4 0 0 1 3.5 3.5L9 18.5zM14 6.5l3.5 3.5',
);
export const TextIcon = lineIcon('TextIcon', 'M5.5 7.5V5h13v2.5M12 5v14M9.5 19h5');
export const PictureIcon = lineIcon(
  'PictureIcon',
  `${BOX}M4.5 16.5l4.5-4.5 7 7.5M13.5 16l2.5-2.5 3.5 3.5M15 9h.1`,
);
export const EraserIcon = lineIcon('EraserIcon', 'M19.5 19.5H8.5L4 15l10-10.5 6 6-9 9M9 10l6 6');
export const FrameIcon = lineIcon('FrameIcon', 'M4 7.5h16M4 16.5h16M7.5 4v16M16.5 4v16');
export const WebPageIcon = lineIcon('WebPageIcon', `${BOX}M4.5 9h15M7.5 6.8h.1`);
export const LaserIcon = lineIcon(
  'LaserIcon',
  'M4.5 19.5l8-8M16 3.5v2M20.5 8h-2M19.5 4.5l-1 1M11.5 6l1.2.8M18 12.5l-.8-1.2',
);
export const MoreToolsIcon = lineIcon(
  'MoreToolsIcon',
  'M4.5 4.5h6v6h-6zM13.5 4.5h6v6h-6zM4.5 13.5h6v6h-6zM13.5 16.5h6M16.5 13.5v6',
);
export const DiagramIcon = lineIcon(
  'DiagramIcon',
  'M9 4h6v5H9zM3.5 15h6v5h-6zM14.5 15h6v5h-6zM12 9v3M6.5 15v-3h11v3',
);
export const CodeIcon = lineIcon('CodeIcon', 'M8 8l-4 4 4 4M16 8l4 4-4 4M13.5 5.5l-3 13');
export const NoteCardIcon = lineIcon('NoteCardIcon', `${BOX}M8.5 9h7M8.5 12h7M8.5 15h4`);
export const FitIcon = lineIcon(
  'FitIcon',
  'M4.5 9V4.5H9M15 4.5h4.5V9M19.5 15v4.5H15M9 19.5H4.5V15M9.5 9.5h5v5h-5z',
);
export const PanelIcon = lineIcon('PanelIcon', `${BOX}M10 4.5v15`);
