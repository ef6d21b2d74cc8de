/*
 * Draws one zone of commands with its heading, its tiles and separators, and the mark where a
 * dragged command would land. The zone writes `data-zone` and `data-index` into the page, and
 * `findGap` reads them back to turn a pointer position into a gap. That gap returns through
 * `moves.gap` and decides the highlight and the mark, so the attributes and the indexes have to
 * stay in step with `ids`.
 */
import Box from '@mui/material/Box';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { findCommand } from '../../../editor/toolbar/editorCommands';
import { SEPARATOR } from '../../../editor/toolbar/toolbarOrder';
import { TrashIcon } from '../../../icons/trashIcons';
import { CardsIcon, ListIcon } from '../../../icons/widgetIcons';
import { Caption } from '../../shared/texts';
import { CommandTile } from './CommandTile';
import { hasCommand, type Zone } from './commandLayout';
import type { CommandMoves } from './useCommandMoves';
import { ZoneHeading } from './ZoneHeading';

const FACES = {
  toolbar: { title: '工具栏', icon: ListIcon, empty: '拖拽项目到此处' },
  floating: { title: '浮动面板（选中文字时出现）', icon: CardsIcon, empty: '拖拽项目到此处' },
  hidden: { title: '回收站（隐藏的项目）', icon: TrashIcon, empty: '所有项目已启用' },
} as const;

interface CommandZoneProps {
  readonly zone: Zone;
  readonly ids: readonly string[];
  readonly moves: CommandMoves;
}

/** One of the places between which commands are dragged. */
export function CommandZone({ zone, ids, moves }: CommandZoneProps) {
  const { title, icon, empty } = FACES[zone];
  const isTarget = moves.gap?.zone === zone;
  // Hidden commands follow the order of the command table, so that zone gets neither a mark nor
  // `data-index`; `findGap` then answers index 0 for it.
  const isOrdered = zone !== 'hidden';
  // Ranges from 0 to `ids.length`. With 5 entries, index 2 is marked before the third one, and
  // index 5 by the extra entry behind the loop.
  const markedIndex = isTarget && isOrdered ? moves.gap?.index : undefined;
  const marker = <Box sx={markerSx} />;
  return (
    <>
      <ZoneHeading icon={icon}>{title}</ZoneHeading>
      <Box role="group" aria-label={title} data-zone={zone} sx={(theme) => zoneSx(theme, zone, isTarget)}>
        {ids.map((id, index) => {
          const command = findCommand(id);
          // An id without a command is skipped, but the others keep their index in the full list,
          // which is what `moveCommand` counts by.
          if (!command && id !== SEPARATOR) return null;
          // Separators all share one id, so they take their index as key.
          return (
            <Box key={command ? id : index} data-index={isOrdered ? index : undefined} sx={ENTRY_SX}>
              {index === markedIndex && marker}
              {command ? (
                <CommandTile place={{ id, zone }} command={command} moves={moves} />
              ) : (
                <Box sx={SEPARATOR_SX} />
              )}
            </Box>
          );
        })}
        {markedIndex !== undefined && markedIndex >= ids.length && (
          <Box sx={{ ...ENTRY_SX, marginLeft: '-6px', left: '6px' }}>{marker}</Box>
        )}
        {!hasCommand(ids) && <Caption sx={{ margin: 'auto' }}>{empty}</Caption>}
      </Box>
    </>
  );
}

/**
 * The relative position makes each entry the frame in which its marker is placed.
 */
const ENTRY_SX: CSSObject = { position: 'relative', display: 'flex', alignItems: 'center', height: '32px' };

const SEPARATOR_SX: CSSObject = {
  width: '1px',
  height: '20px',
  marginInline: '3px',
  backgroundColor: 'text.disabled',
};

/** It takes no room: tiles that gave way would move from under the pointer. */
function markerSx({ palette }: Theme): CSSObject {
  // Centred in the 6px space before the entry: the bar reaches from -4.5px to -1.5px, with its
  // middle at -3px.
  return {
    position: 'absolute',
    left: '-4.5px',
    width: '3px',
    height: '24px',
    borderRadius: '2px',
    backgroundColor: palette.primary.main,
  };
}

function zoneSx({ palette }: Theme, zone: Zone, isTarget: boolean): CSSObject {
  // Hovering over the hidden zone shows the error colour, since a drop there removes the command
  // from the menus. The border changes only its colour, so the tiles don't shift.
  const accent = palette[zone === 'hidden' ? 'error' : 'primary'].main;
  return {
    display: 'flex',
    flexWrap: 'wrap',
    gap: '6px',
    boxSizing: 'border-box',
    minHeight: '56px',
    padding: '10px',
    border: `2px dashed ${isTarget ? accent : palette.divider}`,
    borderRadius: '12px',
    backgroundColor: isTarget ? alpha(accent, 0.06) : undefined,
    userSelect: 'none',
  };
}
