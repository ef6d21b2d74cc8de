/*
 * Supplies the rows, captions and dividers of the editor's menus and the buttons of the bar at a
 * block. Rows and bar buttons share toneSx, which derives text colour and backgrounds from the
 * active and danger flags, so both look alike in either theme.
 */
import ButtonBase, { type ButtonBaseProps } from '@mui/material/ButtonBase';
import Divider from '@mui/material/Divider';
import { alpha, type CSSObject, styled, type Theme } from '@mui/material/styles';
import { accentTextColor } from '../../theme/accentTextColor';
import { MenuRowButton } from '../../ui/menus/MenuRowButton';

interface Tone {
  readonly active?: boolean;
  readonly danger?: boolean;
}

interface EditorMenuItemProps extends Tone, Omit<ButtonBaseProps, 'sx'> {
  /** Stands at the right, dimmed. */
  readonly shortcut?: string;
}

/**
 * The caller's props come after role and tabIndex and can replace them, but not the shortcut or
 * the styles, which follow. With a tabIndex of -1 the Tab key passes over the rows.
 */
export function EditorMenuItem({ active, danger, shortcut, ...props }: EditorMenuItemProps) {
  return (
    <MenuRowButton
      role="menuitem"
      tabIndex={-1}
      {...props}
      endIcon={shortcut && <Shortcut>{shortcut}</Shortcut>}
      sx={(theme) => ({ ...toneSx(theme, { active, danger }), display: 'flex' })}
    />
  );
}

export const EditorMenuCaption = styled('div')(({ theme }) => ({
  padding: '5px 10px 3px',
  fontSize: '11px',
  fontWeight: 700,
  color: theme.palette.text.secondary,
}));

export function EditorMenuDivider() {
  return <Divider sx={{ margin: '4px 6px' }} />;
}

export function BlockBarButton({ danger, ...props }: Pick<Tone, 'danger'> & Omit<ButtonBaseProps, 'sx'>) {
  return (
    <ButtonBase
      {...props}
      sx={(theme) => ({
        ...toneSx(theme, { danger }),
        padding: '0 9px',
        borderRadius: '8px',
        font: 'inherit',
        fontSize: '13px',
        whiteSpace: 'nowrap',
      })}
    />
  );
}

const Shortcut = styled('span')({ fontSize: '11px', whiteSpace: 'nowrap' });

/**
 * Danger wins over active for the colour, and the background is a tint of that same colour. An
 * active row has 12% of it and 16% under the pointer, a calm one none and 7%.
 */
function toneSx(theme: Theme, { active, danger }: Tone): CSSObject {
  const { error, text } = theme.palette;
  const calm = active ? accentTextColor(theme) : text.primary;
  const color = danger ? error.main : calm;
  return {
    height: '30px',
    color,
    backgroundColor: active ? alpha(color, 0.12) : 'transparent',
    transition: 'none',
    '&:hover': { backgroundColor: alpha(color, active ? 0.16 : 0.07) },
    '&:active': { backgroundColor: alpha(color, 0.2) },
    '&.Mui-disabled': { opacity: 0.4 },
  };
}
