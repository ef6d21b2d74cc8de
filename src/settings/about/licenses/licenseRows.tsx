/*
 * Draws the two building blocks of the licence list: a header that folds a group, and the rows of
 * packages. Neither keeps state; whether a group is open and what a click means come from the
 * parent through props. The style objects stand outside the components, so they are built once and
 * shared by every render.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Chip from '@mui/material/Chip';
import { ChevronRightIcon } from '../../../icons/controlIcons';
import { Caption } from '../../shared/texts';
import type { LicensedPackage, LicenseGroup } from './licenseList';

interface GroupHeaderProps {
  readonly group: LicenseGroup;
  readonly isOpen: boolean;
  readonly onToggle: () => void;
}

/**
 * The count is that of the whole group, also while it is folded. The arrow points right when
 * closed and turns by 90 degrees to point down when open; aria-expanded tells screen readers the
 * same.
 */
export function GroupHeader({ group: { license, packages }, isOpen, onToggle }: GroupHeaderProps) {
  return (
    <ButtonBase aria-expanded={isOpen} onClick={onToggle} sx={headerSx}>
      <ChevronRightIcon sx={[arrowSx, isOpen && { transform: 'rotate(90deg)' }]} />
      <Chip
        component="span"
        size="small"
        variant="outlined"
        color="primary"
        label={license}
        sx={{ minWidth: 0 }}
      />
      <Caption sx={{ flex: 'none' }}>{`${packages.length} 个`}</Caption>
    </ButtonBase>
  );
}

interface PackageRowsProps {
  readonly packages: readonly LicensedPackage[];
  readonly onChoose: (chosen: LicensedPackage) => void;
}

/** Plain elements under one style: a group has several hundred rows. */
export function PackageRows({ packages, onChoose }: PackageRowsProps) {
  // The key joins name and version because a package can be present in several versions, and the
  // name alone would then give duplicate keys.
  return (
    <Box sx={rowsSx}>
      {packages.map((one) => (
        <button key={`${one.name}@${one.version}`} type="button" onClick={() => onChoose(one)}>
          {one.name} <small>{one.version}</small>
        </button>
      ))}
    </Box>
  );
}

/**
 * Keyboard focus gets the same shade as the pointer. It is spread into the header style and into
 * the row buttons so that both react alike.
 */
const shadeSx = { '&:hover, &:focus-visible': { backgroundColor: 'action.hover' } } as const;

const headerSx = {
  ...shadeSx,
  justifyContent: 'flex-start',
  gap: '8px',
  width: '100%',
  padding: '6px 8px',
  borderRadius: '8px',
} as const;

/**
 * The turn is animated only for users who have not asked their system for reduced motion; for the
 * others the arrow jumps to its new position.
 */
const arrowSx = {
  fontSize: '18px',
  color: 'text.secondary',
  transition: 'transform 160ms ease',
  '@media (prefers-reduced-motion: reduce)': { transition: 'none' },
} as const;

/**
 * The nested selectors style the bare button and small elements from the one wrapping Box, so a
 * row needs no styled component of its own. The button rules also undo the browser's default
 * border, background and font.
 */
const rowsSx = {
  '& button': {
    ...shadeSx,
    display: 'flex',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: '12px',
    width: '100%',
    padding: '8px',
    border: 0,
    borderBottom: 1,
    borderColor: 'divider',
    fontFamily: 'inherit',
    fontSize: '13px',
    fontWeight: 500,
    textAlign: 'left',
    overflowWrap: 'anywhere',
    color: 'text.primary',
    backgroundColor: 'transparent',
    cursor: 'pointer',
  },
  '& small': { flex: 'none', fontSize: '12px', fontWeight: 400, color: 'text.secondary' },
} as const;
