import IconButton, { type IconButtonProps } from '@mui/material/IconButton';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { DoneTodoIcon, OpenTodoIcon } from '../../icons/todoIcons';
import { backdropFilter } from '../../theme/glass';
import {
  animationCss,
  gentlePulseKeyframes,
  greenSweepKeyframes,
  TRANSITIONS,
  transitionCss,
} from '../../theme/motion';
import { stillForm } from '../../ui/styles/stillForm';
import { sxList } from '../../ui/styles/sxList';

type Mark = 'done' | 'armed' | 'celebrating' | 'open';

interface CompletionButtonProps extends Pick<IconButtonProps, 'className' | 'sx'> {
  readonly isDone: boolean;
  readonly isArmed: boolean;
  readonly isCelebrating: boolean;
  readonly onToggle: () => void;
  /** In px. */
  readonly size?: number;
}

/** The circle in front of a todo. Its clicks don't reach the row. */
export function CompletionButton({ onToggle, size = 28, className, sx, ...state }: CompletionButtonProps) {
  const mark = markOf(state);
  return (
    <IconButton
      aria-label="切换完成状态"
      aria-pressed={mark === 'armed' ? 'mixed' : state.isDone}
      data-mark={mark}
      className={className}
      onClick={(event) => {
        event.stopPropagation();
        onToggle();
      }}
      onDoubleClick={(event) => event.stopPropagation()}
      sx={[(theme) => buttonSx(theme, mark, size), ...sxList(sx)]}
    >
      {mark === 'done' || mark === 'celebrating' ? <DoneTodoIcon /> : <OpenTodoIcon />}
    </IconButton>
  );
}

/** For the row, card or chip of a todo while it is celebrated. It must be positioned. */
export const completionSweepSx: CSSObject = {
  ...greenSweepKeyframes,
  overflow: 'hidden',
  '&::after': {
    content: '""',
    position: 'absolute',
    inset: 0,
    backgroundColor: 'rgba(76, 175, 80, 0.4)',
    pointerEvents: 'none',
    animation: animationCss(TRANSITIONS.completion),
  },
};

function markOf(state: Pick<CompletionButtonProps, 'isDone' | 'isArmed' | 'isCelebrating'>): Mark {
  if (state.isDone) return 'done';
  if (state.isArmed) return 'armed';
  return state.isCelebrating ? 'celebrating' : 'open';
}

function buttonSx({ palette }: Theme, mark: Mark, size: number): CSSObject {
  const { success, warning } = palette;
  const looks: Record<Mark, CSSObject> = {
    open: {},
    done: { '& svg': { color: success.main } },
    celebrating: {
      '& svg': { color: success.main, filter: `drop-shadow(0 0 4px ${alpha(success.main, 0.6)})` },
    },
    // Stronger than the row's style for its actions, which clears their ground and hides them.
    armed: {
      ...gentlePulseKeyframes,
      '&&&': { color: warning.main, backgroundColor: alpha(warning.main, 0.16) },
      '&&& svg': { opacity: 1, animation: animationCss(TRANSITIONS.pulse), ...stillForm() },
      '&&&::before': { opacity: 1, ...backdropFilter('halo') },
      '&&&:hover': { color: warning.main, backgroundColor: alpha(warning.main, 0.28) },
    },
  };
  // The icon takes about two thirds of the button, but no less than 14px: a size of 28 gives
  // 18.48, rounded to 18, and a size of 20 gives 13, raised to 14.
  return {
    flex: 'none',
    width: `${size}px`,
    height: `${size}px`,
    padding: 0,
    borderRadius: '50%',
    color: palette.text.secondary,
    transition: transitionCss(TRANSITIONS.stateChange),
    '& .MuiSvgIcon-root': { fontSize: `${Math.max(14, Math.round(size * 0.66))}px` },
    ...looks[mark],
  };
}
