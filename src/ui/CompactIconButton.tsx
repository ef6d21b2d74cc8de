/*
 * Draws a square icon button in one of two sizes and two tones, with a tooltip where it has a
 * title. Other props go on to the Material button, and the caller's styles come after the built-in
 * ones, so they win.
 */
import IconButton, { type IconButtonProps } from '@mui/material/IconButton';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import type { MouseEvent, ReactNode } from 'react';
import { sxList } from './styles/sxList';

const SIZES = { md: { box: 26, icon: 16 }, sm: { box: 22, icon: 15 } } as const;

export interface CompactIconButtonProps extends Omit<IconButtonProps, 'size' | 'title'> {
  readonly title?: ReactNode;
  readonly size?: keyof typeof SIZES;
  readonly tone?: 'default' | 'danger';
  /** Keeps a press from dragging the panel on which the button lies. */
  readonly stopDrag?: boolean;
}

/** A small square button for toolbars and panel headers. */
export function CompactIconButton({
  title,
  size = 'md',
  tone = 'default',
  stopDrag = true,
  onMouseDown,
  sx,
  children,
  ...props
}: CompactIconButtonProps) {
  // Only the way up to the parents is stopped: the caller's own handler still runs, and the button
  // takes focus as usual.
  const press = (event: MouseEvent<HTMLButtonElement>) => {
    if (stopDrag) event.stopPropagation();
    onMouseDown?.(event);
  };
  // The order of the props matters. An aria-label from the caller replaces the one taken from the
  // title, but the press handler comes after the spread and can't be replaced. A title that isn't
  // a string gives no name, so such a button needs its own aria-label.
  const button = (
    <IconButton
      aria-label={typeof title === 'string' ? title : undefined}
      {...props}
      onMouseDown={press}
      sx={[(theme) => buttonSx(theme, SIZES[size] ?? SIZES.md, tone), ...sxList(sx)]}
    >
      {children}
    </IconButton>
  );
  if (!title) return button;
  // A disabled button tells nobody that the pointer is there; what stands around it does.
  return <Tooltip title={title}>{props.disabled ? <span>{button}</span> : button}</Tooltip>;
}

function buttonSx(
  { palette }: Theme,
  { box, icon }: (typeof SIZES)[keyof typeof SIZES],
  tone: 'default' | 'danger',
): CSSObject {
  // The tone shows only under the pointer; at rest both tones have the same secondary colour.
  const isDanger = tone === 'danger';
  const color = isDanger ? palette.error.main : palette.text.primary;
  return {
    flexShrink: 0,
    width: `${box}px`,
    height: `${box}px`,
    padding: 0,
    overflow: 'hidden',
    borderRadius: '8px',
    color: palette.text.secondary,
    transition: 'color 160ms ease, background-color 160ms ease, opacity 160ms ease',
    '& .MuiSvgIcon-root': { fontSize: `${icon}px` },
    '&:hover': { color, backgroundColor: alpha(color, isDanger ? 0.08 : 0.06) },
  };
}
