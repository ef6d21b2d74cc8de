import ButtonBase from '@mui/material/ButtonBase';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { type DragEvent, type MouseEvent, memo, type ReactNode } from 'react';

interface NavRailButtonProps {
  /** The view that it opens. The tour finds the button by it. */
  readonly tourId: string;
  readonly tooltip: string;
  /** The icon. */
  readonly children: ReactNode;
  readonly active: boolean;
  readonly onClick: (id: string) => void;
  readonly onContextMenu?: (id: string, event: MouseEvent) => void;
  /** Of buttons that can be put into another order. */
  readonly drag?: RailDragHandlers;
  readonly isDragging?: boolean;
  /** Where a button that is dragged over this one would go. */
  readonly dropSide?: DropSide | null;
}

export type DropSide = 'before' | 'after';

/** They stay the same, so that a button is drawn anew only when it looks different. */
export interface RailDragHandlers {
  onDragStart(id: string, event: DragEvent): void;
  onDragOver(id: string, event: DragEvent): void;
  onDragLeave(id: string, event: DragEvent): void;
  onDrop(id: string, event: DragEvent): void;
  onDragEnd(): void;
}

export const NavRailButton = memo(function NavRailButton({
  tourId,
  tooltip,
  children,
  active,
  onClick,
  onContextMenu,
  drag,
  isDragging = false,
  dropSide = null,
}: NavRailButtonProps) {
  return (
    // While it is dragged no pointer event would take the tooltip away.
    <Tooltip title={isDragging ? '' : tooltip} placement="right" enterDelay={400} enterNextDelay={200}>
      <ButtonBase
        aria-label={tooltip}
        data-tour={tourId}
        aria-current={active ? 'page' : undefined}
        onClick={() => onClick(tourId)}
        onContextMenu={onContextMenu && ((event) => onContextMenu(tourId, event))}
        draggable={drag !== undefined}
        onDragStart={drag && ((event) => drag.onDragStart(tourId, event))}
        onDragOver={drag && ((event) => drag.onDragOver(tourId, event))}
        onDragLeave={drag && ((event) => drag.onDragLeave(tourId, event))}
        onDrop={drag && ((event) => drag.onDrop(tourId, event))}
        onDragEnd={drag?.onDragEnd}
        sx={[
          (theme) => railButtonSx(theme, active),
          { opacity: isDragging ? 0.4 : 1 },
          dropSide && dropLineSx(dropSide),
        ]}
      >
        {children}
      </ButtonBase>
    </Tooltip>
  );
});

/** The square of everything that can be pressed in the rail. */
export function railButtonSx({ palette }: Theme, active: boolean): CSSObject {
  const { main } = palette.primary;
  const fill = palette.mode === 'dark' ? 0.2 : 0.12;
  return {
    position: 'relative',
    flex: 'none',
    width: '36px',
    height: '36px',
    borderRadius: '10px',
    color: active ? palette.iconAccent : palette.text.secondary,
    backgroundColor: active ? alpha(main, fill) : 'transparent',
    transition: 'color 160ms ease, background-color 160ms ease, opacity 160ms ease',
    '&:hover': active ? {} : { color: palette.text.primary, backgroundColor: palette.action.hover },
    '& .MuiSvgIcon-root': { fontSize: '20px' },
  };
}

function dropLineSx(side: DropSide): CSSObject {
  return {
    '&::after': {
      content: '""',
      position: 'absolute',
      left: '4px',
      right: '4px',
      height: '2px',
      borderRadius: '1px',
      [side === 'after' ? 'bottom' : 'top']: '-2px',
      backgroundColor: 'var(--zezar-primary)',
    },
  };
}
