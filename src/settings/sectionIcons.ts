/*
 * Builds the icons of the settings sections at import, as outlined shapes made of SVG path data.
 * Each icon is a name and some pieces of path, written out or made by the shape helpers, which
 * draw joins into one string. SettingsSection takes its icon type from the keys here, so a key
 * that is renamed has to be renamed in the sections too.
 */
import { outlined } from '../icons/createAppIcon';
import { circle, roundRect } from '../icons/shapes';

/**
 * The pieces are joined with nothing between them. That works for the written ones because each
 * begins with an absolute M, which starts afresh wherever the last piece ended.
 */
const draw = (name: string, ...lines: string[]) => outlined(`${name}SectionIcon`, lines.join(''));
/**
 * Only 0.7 across, so it reads as a point. In the icon for about, the one at y 7.8 stands above
 * the stroke from 11.5 to 16.5 and completes an "i".
 */
const dot = (x: number, y: number) => circle(x, y, 0.35);

export const SECTION_ICONS = {
  general: draw(
    'General',
    'M3.5 7.5H12.5M17.5 7.5H20.5M3.5 16.5H6.5M11.5 16.5H20.5',
    circle(15, 7.5, 2.5),
    circle(9, 16.5, 2.5),
  ),
  appearance: draw(
    'Appearance',
    'M12 3A9 9 0 0 0 12 21C14.4 21 14.2 19 13.6 17.8C13 16.4 13.8 15 15.4 15H17.6A3.4 3.4 0 0 0 21 11.6C21 6.8 17 3 12 3Z',
    dot(7.6, 12),
    dot(10, 7.8),
    dot(15, 8),
  ),
  desktopCards: draw(
    'DesktopCards',
    roundRect(3, 4, 18, 13, 2.5),
    roundRect(12.5, 7.5, 5, 4, 0.8),
    'M8 20.5H16M12 17V20.5',
  ),
  shortcuts: draw(
    'Shortcuts',
    roundRect(2.5, 5.5, 19, 13, 2.5),
    'M8 14.8H16',
    dot(7, 10),
    dot(12, 10),
    dot(17, 10),
  ),
  editor: draw('Editor', 'M4 20L5 15.5L16 4.5A2.5 2.5 0 0 1 19.5 8L8.5 19ZM14 6.5L17.5 10M14 20H20'),
  files: draw(
    'Files',
    'M3 7A2.5 2.5 0 0 1 5.5 4.5H9L11.5 7.5H18.5A2.5 2.5 0 0 1 21 10V17A2.5 2.5 0 0 1 18.5 19.5H5.5A2.5 2.5 0 0 1 3 17Z',
  ),
  todo: draw('Todo', roundRect(3.5, 3.5, 17, 17, 4.5), 'M8.2 12.2L11 15L16 9.4'),
  clipper: draw('Clipper', circle(6.5, 6.5, 2.8), circle(6.5, 17.5, 2.8), 'M8.7 8.3L20 18.5M8.7 15.7L20 5.5'),
  ai: draw(
    'Ai',
    'M10.5 5.5Q11.7 12.3 18 13.2Q11.7 14.2 10.5 21Q9.3 14.2 3 13.2Q9.3 12.3 10.5 5.5ZM18.5 3V8M16 5.5H21',
  ),
  stt: draw('Stt', roundRect(9, 3, 6, 11.5, 3), 'M5.5 11.5A6.5 6.5 0 0 0 18.5 11.5M12 18V21'),
  memory: draw(
    'Memory',
    roundRect(6, 6, 12, 12, 2.5),
    'M10 3V6M14 3V6M10 18V21M14 18V21M3 10H6M3 14H6M18 10H21M18 14H21',
    circle(12, 12, 1.6),
  ),
  phone: draw('Phone', roundRect(6.5, 2.5, 11, 19, 2.8), 'M11 18H13'),
  cloud: draw('Cloud', 'M7 18.5A4.5 4.5 0 0 1 6.3 9.6A6 6 0 0 1 17.8 10.5A4 4 0 0 1 17.5 18.5Z'),
  data: draw(
    'Data',
    'M4.5 6A7.5 3 0 0 0 19.5 6A7.5 3 0 0 0 4.5 6V18A7.5 3 0 0 0 19.5 18V6M4.5 12A7.5 3 0 0 0 19.5 12',
  ),
  proxy: draw('Proxy', circle(12, 12, 9), 'M3 12H21M12 3C7 8 7 16 12 21C17 16 17 8 12 3'),
  mcp: draw('Mcp', 'M9 3V7.5M15 3V7.5M6 7.5H18V11A6 6 0 0 1 6 11ZM12 17V21'),
  about: draw('About', circle(12, 12, 9), 'M12 11.5V16.5', dot(12, 7.8)),
} as const;
