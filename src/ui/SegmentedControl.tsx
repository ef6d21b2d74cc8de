/*
 * Draws a row of buttons of which the one whose value equals the given value is pressed. The
 * choice belongs to the caller: a click only reports the option's value, and the row changes when
 * the new value comes back as a prop. Sizes of the track and its segments derive from the same few
 * constants, so that they fit into each other.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import { alpha, type CSSObject, type SxProps, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import {
  type ComponentType,
  cloneElement,
  type HTMLAttributes,
  isValidElement,
  type ReactElement,
  type Ref,
} from 'react';
import { backdropFilter, RADII } from '../theme/glass';
import { sxList } from './styles/sxList';

interface IconProps {
  readonly fontSize?: 'inherit' | 'small' | 'medium' | 'large';
}

export interface SegmentOption<Value> {
  readonly value: Value;
  /**
   * Serves as the React key too, so labels must differ within one control. With icons only, it
   * becomes the button's name and its default tooltip.
   */
  readonly label: string;
  /**
   * Either a drawn element or a component that is still to be drawn.
   */
  readonly icon?: ReactElement<IconProps> | ComponentType<IconProps>;
  readonly disabled?: boolean;
  /**
   * An empty string isn't the same as none: it keeps an icon-only segment from showing its label
   * as a tooltip.
   */
  readonly tooltip?: string;
}

interface SegmentedControlProps<Value> extends Omit<HTMLAttributes<HTMLDivElement>, 'onChange' | 'children'> {
  readonly options: readonly SegmentOption<Value>[];
  /**
   * Compared by identity, so objects must be the same instances as in the options. A value that
   * matches none leaves all segments unpressed.
   */
  readonly value: Value;
  readonly onChange: (value: Value) => void;
  readonly size?: SegmentSize;
  readonly fullWidth?: boolean;
  readonly iconOnly?: boolean;
  readonly ariaLabel?: string;
  readonly sx?: SxProps<Theme>;
  readonly ref?: Ref<HTMLDivElement>;
}

type SegmentSize = 'medium' | 'small';

const SIZES = {
  medium: { height: 32, fontSize: '0.78rem', sideSpacing: 12, iconSize: 15 },
  small: { height: 28, fontSize: '0.75rem', sideSpacing: 8.8, iconSize: 14 },
} as const;

/**
 * Pixels between the segments and around them, inside the border of the track. The height and the
 * outer radius are both computed from it.
 */
const INNER_SPACING = 2;
const SEGMENT_RADIUS = RADII.sm - 1;
const BORDER = 1;

/** A row of toggles of which one is chosen. */
export function SegmentedControl<Value>({
  options,
  value,
  onChange,
  size = 'medium',
  fullWidth = false,
  iconOnly = false,
  ariaLabel,
  className,
  sx,
  ...rootProps
}: SegmentedControlProps<Value>) {
  // The role and the name come after the spread, so the other props can't change them: a name has
  // to come as ariaLabel. The class from the caller is added to the fixed one, and its styles come
  // last.
  return (
    <Box
      {...rootProps}
      role="group"
      aria-label={ariaLabel}
      className={className ? `zezar-segmented ${className}` : 'zezar-segmented'}
      sx={[(theme) => trackSx(theme, size, fullWidth), ...sxList(sx)]}
    >
      {options.map((option) => (
        <Segment
          key={option.label}
          option={option}
          isSelected={option.value === value}
          onChoose={() => onChange(option.value)}
          size={size}
          fullWidth={fullWidth}
          iconOnly={iconOnly}
        />
      ))}
    </Box>
  );
}

interface SegmentProps<Value> {
  readonly option: SegmentOption<Value>;
  readonly isSelected: boolean;
  readonly onChoose: () => void;
  readonly size: SegmentSize;
  readonly fullWidth: boolean;
  readonly iconOnly: boolean;
}

/**
 * The chosen segment has no click handler but isn't disabled, so the keyboard still reaches it and
 * it keeps its full colour.
 */
function Segment<Value>({ option, isSelected, onChoose, size, fullWidth, iconOnly }: SegmentProps<Value>) {
  const tooltip = option.tooltip ?? (iconOnly ? option.label : undefined);
  const button = (
    <ButtonBase
      aria-pressed={isSelected}
      aria-label={iconOnly ? option.label : undefined}
      disabled={option.disabled}
      onClick={isSelected ? undefined : onChoose}
      sx={(theme) => segmentSx(theme, { size, isSelected, fullWidth, iconOnly })}
    >
      {option.icon && (
        <Box component="span" sx={{ display: 'inline-flex', fontSize: `${SIZES[size].iconSize}px` }}>
          {drawIcon(option.icon)}
        </Box>
      )}
      {!iconOnly && option.label}
    </ButtonBase>
  );
  // Tested against undefined, not for emptiness: an empty tooltip still gets the wrapper, in which
  // Material shows nothing.
  if (tooltip === undefined) return button;

  // The wrapper shows the tooltip of a disabled segment too. Its name stays with the button.
  return (
    <Tooltip title={tooltip}>
      <Box
        component="span"
        aria-label={undefined}
        sx={{ display: 'inline-flex', flex: fullWidth ? 1 : 'none' }}
      >
        {button}
      </Box>
    </Tooltip>
  );
}

/** Icons take the size of the segment unless they bring one along. */
function drawIcon(icon: ReactElement<IconProps> | ComponentType<IconProps>): ReactElement {
  // Asks whether it is an element, not whether it is a function, because components wrapped in
  // memo or forwardRef are objects.
  if (!isValidElement(icon)) {
    const Icon = icon;
    return <Icon fontSize="inherit" />;
  }
  // A plain tag such as svg or span would get fontSize as an attribute, so it is left as it is.
  // Component icons inherit the size set on the span around them, unless they have their own.
  const isPlainHtml = typeof icon.type === 'string';
  return isPlainHtml ? icon : cloneElement(icon, { fontSize: icon.props.fontSize ?? 'inherit' });
}

/**
 * With border-box, the given height includes padding and border; segmentSx subtracts both again to
 * find the room for a segment.
 */
function trackSx(theme: Theme, size: SegmentSize, fullWidth: boolean): CSSObject {
  const isDark = theme.palette.mode === 'dark';
  return {
    display: fullWidth ? 'flex' : 'inline-flex',
    width: fullWidth ? '100%' : 'auto',
    flexShrink: 0,
    alignItems: 'center',
    gap: `${INNER_SPACING}px`,
    padding: `${INNER_SPACING}px`,
    height: `${SIZES[size].height}px`,
    boxSizing: 'border-box',
    border: `${BORDER}px solid ${isDark ? 'rgba(255,255,255,0.09)' : 'rgba(22,22,24,0.07)'}`,
    // Segments nest in the track with the same centre of curvature.
    borderRadius: `${SEGMENT_RADIUS + INNER_SPACING + BORDER}px`,
    backgroundColor: isDark ? 'rgba(255,255,255,0.06)' : 'rgba(22,22,24,0.035)',
    ...backdropFilter('medium'),
  };
}

interface SegmentLook {
  readonly size: SegmentSize;
  readonly isSelected: boolean;
  readonly fullWidth: boolean;
  readonly iconOnly: boolean;
}

function segmentSx(theme: Theme, { size, isSelected, fullWidth, iconOnly }: SegmentLook): CSSObject {
  const { height: trackHeight, fontSize, sideSpacing } = SIZES[size];
  // What the track leaves inside: 32 - 4 - 2 = 26 pixels for medium, 28 - 4 - 2 = 22 for small. A
  // change to the spacing or border carries over by itself.
  const height = trackHeight - 2 * INNER_SPACING - 2 * BORDER;
  const isDark = theme.palette.mode === 'dark';
  const { primary, secondary, disabled } = theme.palette.text;
  const selectedShadow = isDark
    ? '0 1px 2px rgba(0,0,0,0.25), inset 0 1px 0 rgba(255,255,255,0.05)'
    : '0 1px 3px rgba(22,22,24,0.10)';

  // Without a label there is no side padding, and the minimum width of height + 4 keeps the
  // segment slightly wider than high: 30 by 26 pixels for medium. In full width, flex 1 gives the
  // segments equal shares; where a tooltip wrapper stands between, it takes the share and the
  // button fills it. The hover colours are set for unchosen segments only, so the chosen one
  // doesn't react to the pointer.
  return {
    flex: fullWidth ? 1 : 'none',
    gap: '4px',
    height: `${height}px`,
    minWidth: iconOnly ? `${height + 4}px` : 0,
    padding: iconOnly ? 0 : `0 ${sideSpacing}px`,
    borderRadius: `${SEGMENT_RADIUS}px`,
    fontSize,
    fontWeight: 600,
    lineHeight: 1,
    letterSpacing: '0.01em',
    whiteSpace: 'nowrap',
    transition: 'background-color 160ms ease, color 160ms ease, box-shadow 160ms ease',
    ...(isSelected
      ? {
          color: primary,
          backgroundColor: isDark ? 'rgba(255,255,255,0.12)' : '#ffffff',
          boxShadow: selectedShadow,
        }
      : {
          color: secondary,
          backgroundColor: 'transparent',
          boxShadow: 'none',
          '&:hover': {
            color: primary,
            backgroundColor: isDark ? 'rgba(255,255,255,0.06)' : 'rgba(22,22,24,0.05)',
          },
        }),
    '&.Mui-focusVisible': {
      outline: `2px solid ${alpha(theme.palette.primary.main, 0.6)}`,
      outlineOffset: '1px',
    },
    '&.Mui-disabled': { color: disabled },
  };
}
