/*
 * Draws assistant icons mostly as single open lines with round ends, each one path string handed
 * to the outlining helper. The stop square is the exception and is a filled shape.
 */
import { createAppIcon, outlined } from './createAppIcon';

export const MemoryIcon = outlined(
  'MemoryIcon',
  'M9.5 20.5h5M9 17v-1.2c0-.9-.5-1.6-1.1-2.3a6 6 0 1 1 8.2 0c-.6.7-1.1 1.4-1.1 2.3V17z',
);
export const NewNoteIcon = outlined(
  'NewNoteIcon',
  'M13.5 3.5H7a2 2 0 0 0-2 2v13a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2V9zM12 10.5v6M9 13.5h6',
);
export const TodoListIcon = outlined(
  'TodoListIcon',
  'M3.5 7.5l2 2L9 5.5M3.5 16.5l2 2 3.5-4M12.5 8h8M12.5 17h8',
);

export const RegenerateIcon = outlined('RegenerateIcon', 'M19 14.4A7.4 7.4 0 1 1 18.6 8.6M19.4 4.6V9H15');

export const StopIcon = createAppIcon('StopIcon', <rect x={6.5} y={6.5} width={11} height={11} rx={2.4} />);

/**
 * The head is two half circles, because an SVG arc that ends at its own starting point draws
 * nothing. The slider knobs below are made the same way.
 */
export const PersonIcon = outlined(
  'PersonIcon',
  'M8.4 8.2A3.6 3.6 0 0 0 15.6 8.2A3.6 3.6 0 0 0 8.4 8.2M5.2 19.4C5.8 13.6 18.2 13.6 18.8 19.4',
);

export const ArrowDownIcon = outlined('ArrowDownIcon', 'M12 5V18.5M6.2 13L12 18.8L17.8 13', 2);

export const SlidersIcon = outlined(
  'SlidersIcon',
  'M4.5 8H12.6M17.4 8H19.5M4.5 16H6.6M11.4 16H19.5M12.8 8A2.2 2.2 0 0 0 17.2 8A2.2 2.2 0 0 0 12.8 8M6.8 16A2.2 2.2 0 0 0 11.2 16A2.2 2.2 0 0 0 6.8 16',
);
