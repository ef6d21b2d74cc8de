import type { CSSObject } from '@mui/material/styles';
import { roundCorners } from '../../theme/glass';
import { LAYERS } from '../../theme/layers';
import { appearLateSx } from '../../ui/styles/appearLateSx';
import { letThroughSx } from '../../ui/styles/letThroughSx';
import { PARTS } from './componentParts';
import { type GlassTokens, type WhiteboardLook, whiteboardGlassTokens } from './whiteboardGlassTokens';

const HIDDEN = { display: 'none !important' };

/** For the box around the drawing component: gives it the program's look, and room for the editor's own controls. */
export function whiteboardThemeOverrides(look: WhiteboardLook): CSSObject {
  const tokens = whiteboardGlassTokens(look);
  return {
    position: 'absolute',
    inset: 0,
    // Twice, to weigh more than the component's rules for its dark theme.
    '&& .excalidraw': { ...colours(tokens), ...surfaces(tokens), ...TOP_BAR, ...PROPERTIES_PANEL },
    [`&&[data-properties-collapsed] :is(${PARTS.properties})`]: HIDDEN,
    '&[data-view-only]': VIEW_ONLY,
    // It cuts fonts down with code that the pages' policy refuses.
    '[data-testid="copyAsSvg"]': HIDDEN,
    // A board mostly stands before anybody has read this, and the first one has no words in the user's language yet.
    '.LoadingMessage': appearLateSx,
    '.LoadingMessage-text': HIDDEN,
  };
}

/** For a box around a board that keeps the component's own tools. */
export function plainBoardOverrides(look: WhiteboardLook): CSSObject {
  const tokens = whiteboardGlassTokens(look);
  return { display: 'contents', '&& .excalidraw': { ...colours(tokens), ...surfaces(tokens) } };
}

/** The component's dialogs stand outside the box. */
export function whiteboardDialogOverrides(look: WhiteboardLook): CSSObject {
  const tokens = whiteboardGlassTokens(look);
  return {
    // As the editor's own tooltips, which show right beside them.
    'body .excalidraw-tooltip': {
      padding: '4px 8px',
      background: '#616161',
      fontFamily: 'inherit',
      fontSize: '0.6875rem',
      fontWeight: 500,
      lineHeight: 1.6,
    },
    'body .excalidraw.excalidraw-modal-container': {
      ...colours(tokens),
      zIndex: LAYERS.whiteboardPanel,
      '.Modal__content': { ...tokens.glass, ...roundCorners(16) },
      '.Modal__content .Island': { background: 'none', boxShadow: 'none', border: 0 },
      '.ChartPreview svg': { filter: 'var(--theme-filter)' }, // drawn for the light theme, as all else on the board
      // On the accent, which is no paler in the dark.
      '.ttd-dialog-panel-button': { color: '#ffffff !important' },
      // Its links lead to the makers of the component.
      '.HelpDialog__header': HIDDEN,
    },
  };
}

function colours({
  accent,
  iconAccent,
  text,
  muted,
  hover,
  pressed,
  selected,
  selectedBorder,
}: GlassTokens): CSSObject {
  return {
    '--board-text': text,
    '--board-hover': hover,
    '--board-pressed': pressed,
    '--board-selected': selected,
    '--board-selected-border': selectedBorder,
    '--ui-font': getComputedStyle(document.body).fontFamily,
    '--color-primary': accent,
    '--color-primary-darker': accent,
    '--color-primary-darkest': accent,
    '--color-primary-hover': accent,
    '--color-primary-light': selected,
    '--color-primary-light-darker': selectedBorder,
    '--color-brand-hover': accent,
    '--color-brand-active': accent,
    '--color-selection': accent,
    '--color-icon-white': '#ffffff', // on the accent, which is no paler in the dark
    '--color-surface-primary-container': selected,
    '--color-on-primary-container': iconAccent,
    '--color-slider-track': selectedBorder,
    '--color-slider-thumb': text,
    '--color-surface-high': pressed,
    '--select-highlight-color': accent,
    '--button-bg': hover,
    '--button-hover-bg': pressed,
    '--keybinding-color': muted,
  };
}

function surfaces({ glass, text, hover, accent, selectedBorder }: GlassTokens): CSSObject {
  const bare = { background: 'none', border: 0, boxShadow: 'none' };
  return {
    '.Island, .context-menu, .App-mobile-menu, .excalidraw-hyperlinkContainer, .Toast': {
      ...glass,
      ...roundCorners(12),
    },
    '.zoom-actions': { gridAutoFlow: 'column' },
    '.sidebar': { borderRadius: 0 },
    '.zoom-actions, .undo-redo-buttons, .App-menu .main-menu-trigger, .App-menu .sidebar-trigger, .help-icon':
      {
        ...glass,
        borderRadius: '10px',
      },
    '.main-menu-trigger:hover, .App-menu .sidebar-trigger:hover, .help-icon:hover': {
      backgroundImage: `linear-gradient(${hover}, ${hover}) !important`,
    },
    // In low or narrow places. As one bar, they would hide what is drawn below them.
    '.App-bottom-bar .App-toolbar-content': {
      justifyContent: 'flex-start',
      flexWrap: 'wrap', // else undo and redo go one below the other
      gap: '6px',
      '--default-button-size': '36px', // as high as the editor's own button there
    },
    '.App-bottom-bar .main-menu-trigger': { boxSizing: 'content-box' },
    '.App-bottom-bar [data-board-zoom]': { marginInlineStart: 'auto' },
    '.App-bottom-bar .App-toolbar-content > :not(:empty, .dropdown-menu)': {
      ...glass,
      borderRadius: '10px',
      pointerEvents: 'auto',
    },
    '.App-mobile-menu': { bottom: '100%' },
    // Glass inside glass blurs nothing, and the narrow layout has its panel inside this bar.
    '.App-bottom-bar > .Island': {
      overflow: 'visible',
      background: 'none',
      backdropFilter: 'none',
      border: 0,
      boxShadow: 'none',
      pointerEvents: 'none',
      '& .App-mobile-menu, & .dropdown-menu, & .scroll-back-to-content': { pointerEvents: 'auto' },
    },
    '.zoom-actions button:not([data-board-zoom] *), .undo-redo-buttons button': {
      ...bare,
      borderRadius: '9px !important',
      backgroundColor: 'transparent !important',
      '&:hover': { backgroundColor: `${hover} !important` },
      '& .ToolIcon__icon': { background: 'none !important' },
    },
    '.buttonList :is(label, button).active': { borderColor: selectedBorder },
    // The row of colours needs more room than the few entries above it.
    '.App-menu_top__left .dropdown-menu-container': { minWidth: '220px' },
    '[data-testid="canvas-background-label"]': { paddingInline: '0.625rem' },
    '.context-menu': { maxHeight: '100%', overflowY: 'auto', padding: '6px', margin: 0 },
    '.context-menu-item': { borderRadius: '7px', '&:hover': { color: text, backgroundColor: hover } },
    '.context-menu-item-separator': { borderColor: 'var(--board-pressed)' },
    '[data-board-menu-host]:not(:empty)': {
      marginBottom: '6px',
      paddingBottom: '6px',
      borderBottom: '1px solid var(--board-pressed)',
    },
    // The heading in it stands in line with the entries' pictures.
    '.App-toolbar__extra-tools-dropdown [style*="font-weight"]': { paddingInlineStart: '10px' },
    '.excalidraw-hyperlinkContainer': { zIndex: 4 }, // below the sidebar
    // After a shape with a link, the component also shows it for one that is pasted and has none.
    '.excalidraw-hyperlinkContainer:has(> div.excalidraw-hyperlinkContainer-link)': HIDDEN,
    '.excalidraw-hyperlinkContainer-link': { maxWidth: 'none' }, // up to the buttons
    '.excalidraw-hyperlinkContainer-input': { minWidth: 0 },
    '.exc-stats .Island': { maxHeight: 'calc(100cqh - 140px)', overflowY: 'auto' }, // above the help button
    '.popover': { boxShadow: 'none' },
    '.picker': { position: 'static' }, // else the list of arrow ends has no height for whoever places it
    // A long menu scrolls inside its own corners, not in the box around it.
    '.popover:has(> .context-menu)': { overflow: 'visible !important' },
    '.Toast__message': { fontSize: '14px' }, // so that a line in Chinese has room for its last word
    // The component counts letters, and Chinese ones are wider. The pixels are the cursor's.
    '[id*="-frame-name-"] input': {
      fieldSizing: 'content',
      width: 'calc-size(max-content, size + 2px)',
    },
    '.excalidraw-eye-dropper-trigger': { display: 'flex' }, // else the page's line height moves its picture down
    // Their colours are all there is to see, and the system's contrast themes would take them away.
    '.color-picker__button, .range-input': { forcedColorAdjust: 'none' },
    // The component marks the focus by a shadow, whose place the glass has taken.
    'button:focus-visible:not(.color-picker__button)': {
      outline: `2px solid ${accent}`,
      outlineOffset: '-2px',
    },
    '.HintViewer': HIDDEN,
    // A file of shapes comes from anybody, and the catalogue lies outside: the library holds only the user's own.
    '.library-menu-control-buttons, [data-testid="lib-dropdown--load"]': HIDDEN,
    '[data-testid="lib-dropdown--remove"]': HIDDEN, // named so, it publishes the chosen shapes
    '.library-menu-items__no-items__hint, .library-menu-items-container__header--excal': HIDDEN,
    '.library-menu-items-container__header--excal ~ *': HIDDEN,
    // The marks on a full accent take the pale one, which is see-through here.
    '.library-unit__adder svg, .library-unit .is-checked svg, .library-actions-counter': { color: '#ffffff' },
    '.library-menu-dropdown-container--in-heading': { top: '20px' }, // in line with the heading
    // Without a shape in it the menu would be empty.
    '.library-menu-items-container:not(:has(.library-unit__dragger:not(.library-unit__pulse))) .library-menu-dropdown-container':
      HIDDEN,
  };
}

const TOP_BAR: CSSObject = {
  '.App-menu_top': { gridTemplateColumns: '1fr auto 1fr', columnGap: '8px' },
  [PARTS.tools]: {
    display: 'flex',
    justifyContent: 'center',
    '& > :not([data-board-toolbar])': HIDDEN,
  },
  '.sidebar-trigger__label': HIDDEN,
  // The host may have a button of its own there.
  '.layer-ui__wrapper__top-right, .sidebar__header__buttons': { marginInlineEnd: 'var(--board-corner)' },
  '.App-top-bar': { paddingInlineEnd: 'var(--board-corner)' },
};

const PROPERTIES_PANEL: CSSObject = {
  [PARTS.properties]: {
    position: 'absolute',
    width: 220,
    // The component sets its own on the element.
    maxHeight: 'var(--board-panel-height, calc(100cqh - 140px)) !important',
    display: 'flex',
    flexDirection: 'column',
    margin: 0,
    padding: '44px 0 0',
    overflow: 'clip', // not 'hidden', which would scroll when a list in it takes the focus
    // It comes with the first half of a double click, and the second is meant for the text that it may cover.
    ...letThroughSx(500),
    '& > .panelColumn': {
      position: 'relative', // else its hidden radio buttons scroll the whole panel when they take the focus
      padding: '6px 12px 12px',
      overflowX: 'hidden',
      overflowY: 'auto',
    },
  },
};

const VIEW_ONLY: CSSObject = {
  'canvas.interactive': { cursor: 'grab !important', '&:active': { cursor: 'grabbing !important' } },
  '.App-menu, .App-bottom-bar, .App-mobile-menu, footer, .layer-ui__wrapper__top-right, .selected-shape-actions':
    HIDDEN,
};
