/*
 * Lays out the actions of a note in one row and folds those without room into a menu. Both parts
 * split the same list at visibleCount, so each action is either a visible button or a menu entry.
 */
import Box from '@mui/material/Box';
import type { CSSObject } from '@mui/material/styles';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { FoldedActions } from './FoldedActions';
import type { NoteAction } from './noteActions';

interface ActionRowProps {
  readonly actions: readonly NoteAction[];
  /**
   * With five actions and a count of three, indexes 0 to 2 are buttons, while 3 and 4 follow
   * menuActions in the menu.
   */
  readonly visibleCount: number;
  /** These are in the menu however much room there is. */
  readonly menuActions: readonly NoteAction[];
}

/** The first actions as buttons, the others in a menu. */
export function ActionRow({ actions, visibleCount, menuActions }: ActionRowProps) {
  // Folded buttons stay mounted in slots without width, so that they can slide in and out.
  return (
    <>
      {actions.map(({ key, label, icon: Icon, isActive, run }, index) => (
        <Box key={key} sx={slotSx(index < visibleCount)}>
          <CompactIconButton
            title={label}
            aria-pressed={isActive}
            onClick={({ currentTarget, shiftKey }) => run({ anchor: currentTarget, isShiftHeld: shiftKey })}
            sx={{ width: 28, height: 28, ...(isActive && { color: 'iconAccent' }) }}
          >
            <Icon />
          </CompactIconButton>
        </Box>
      ))}
      {/* Another width is another menu: an open one closes. */}
      <FoldedActions key={visibleCount} actions={[...menuActions, ...actions.slice(visibleCount)]} />
    </>
  );
}

function slotSx(isShown: boolean): CSSObject {
  // Width and opacity alone would leave a folded button within reach of the Tab key; visibility
  // takes it out.
  return {
    flexShrink: 0,
    display: 'grid',
    placeItems: 'center',
    width: isShown ? 36 : 0,
    opacity: isShown ? 1 : 0,
    visibility: isShown ? 'visible' : 'hidden',
    overflow: 'hidden',
    '@media (prefers-reduced-motion: no-preference)': {
      transition: 'width 160ms ease, opacity 160ms ease, visibility 160ms',
    },
  };
}
