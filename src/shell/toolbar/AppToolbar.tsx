/*
 * Lays out a row of up to three groups, whose contents findViewTools picks for the current view.
 * Each group gets all the props of the toolbar and takes what it needs; the row itself uses only
 * the view's name and the two props of the sidebar. useCentring hands out the refs for measuring
 * and says whether the middle group stands in the middle of the bar or flows between the others.
 * The look depends on the theme, with a separate set of rules over a wallpaper.
 */
import Box from '@mui/material/Box';
import type { CSSObject, Theme } from '@mui/material/styles';
import { strongControlsSx, TOOLBAR_TEXT, toolbarGlassSx } from '../../theme/panes';
import { usePaneOpacity } from '../../theme/usePaneOpacity';
import { TOP_CENTRE } from '../../ui/notify/toasts';
import type { AppToolbarProps } from './appToolbarProps';
import { SidebarToggle } from './SidebarToggle';
import { useCentring } from './useCentring';
import { findViewTools } from './viewTools';

/** The controls above the sidebar and the content. */
export function AppToolbar(props: AppToolbarProps) {
  // Each view has a row of its own, because its groups are measured when they appear.
  return <ToolbarRow key={props.currentView} {...props} />;
}

function ToolbarRow(props: AppToolbarProps) {
  // A view that says nothing about the sidebar gets its toggle. The outer boxes are drawn even
  // when a view has nothing for them, so their refs have an element in any case.
  const { hasSidebar = true, Left, Center, Right } = findViewTools(props.currentView);
  const { isCentred, bar, left, center, right } = useCentring();
  const hasBackground = usePaneOpacity() < 1;
  return (
    <Box ref={bar} sx={[barSx, hasBackground && strongControlsSx]}>
      <Box ref={left} sx={groupSx}>
        {hasSidebar && <SidebarToggle isOpen={props.sidebarOpen} onToggle={props.onToggleSidebar} />}
        {Left && <Left {...props} />}
      </Box>
      {Center && (
        <Box ref={center} sx={[{ anchorName: TOP_CENTRE }, isCentred ? centredSx : flowingSx]}>
          <Center {...props} />
        </Box>
      )}
      <Box ref={right} sx={[groupSx, { marginLeft: 'auto' }]}>
        {Right && <Right {...props} />}
      </Box>
    </Box>
  );
}

/**
 * The groups don't shrink: where the width doesn't suffice, the bar wraps them.
 */
const groupSx = { flex: 'none', display: 'flex', alignItems: 'center', gap: '8px' } as const;
/** The groups on both sides keep the same distance. */
const flowingSx = { flex: 'none', marginLeft: 'auto' } as const;
/**
 * Taken out of the flow, the group is centred on the whole bar, not on the space that the sides
 * leave. It then no longer pushes them away, so this fits only while there is room.
 */
const centredSx = {
  position: 'absolute',
  left: '50%',
  top: '50%',
  transform: 'translate(-50%, -50%)',
  zIndex: 1,
} as const;

/**
 * Sizes the buttons by their MUI classes, so the tools of the views needn't do it themselves. The
 * last spread is shallow: a selector written exactly like one above would replace its whole block.
 */
function barSx(theme: Theme): CSSObject {
  return {
    position: 'relative',
    flex: 'none',
    display: 'flex',
    flexWrap: 'wrap', // In the narrowest window long words need a second row.
    alignItems: 'center',
    gap: '6px 12px',
    minHeight: '32px',
    margin: '2px 0 8px',
    padding: '0 4px',
    '& .MuiButton-root': { height: '32px', minWidth: 0, padding: '0 12px', whiteSpace: 'nowrap' },
    '& .MuiIconButton-root': { width: '32px', height: '32px', padding: 0, borderRadius: '8px' },
    ...(theme.custom.onWallpaper ? onWallpaper(theme) : plainSx),
  };
}

/**
 * Only toggles carry aria-pressed. Plain icon buttons lack it and so fall under the first rule.
 */
const plainSx = {
  '& .MuiIconButton-root:not([aria-pressed=true])': { color: 'text.secondary' },
  '& .MuiIconButton-root[aria-pressed=true]': { backgroundColor: 'action.selected' },
};

/** Over a photograph controls and texts bring a ground of their own. */
function onWallpaper(theme: Theme): CSSObject {
  // Used for two rules below: the glass ground, and the removal of the outline that would
  // otherwise be drawn around it.
  const buttons = '& .MuiButton-text, & .MuiButton-outlined';
  return {
    [`& .MuiIconButton-root, ${buttons}, & .zezar-segmented, & .${TOOLBAR_TEXT}`]: toolbarGlassSx(theme),
    [`& .${TOOLBAR_TEXT}`]: { padding: '0 10px', borderRadius: '8px', lineHeight: '32px' },
    '& .MuiIconButton-root:hover, & .MuiButton-text:hover, & .MuiButton-outlined:hover': {
      backgroundColor: theme.palette.mode === 'dark' ? 'rgba(58,58,64,0.6)' : 'rgba(255,255,255,0.76)',
    },
    [buttons]: { border: 'none' },
  };
}
