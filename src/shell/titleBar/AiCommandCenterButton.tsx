/*
 * Draws the button of the floating assistant from two fields of the main store: one decides
 * whether it exists, the other whether it looks pressed. A click writes the opposite open state
 * back to the store, and the subscription then draws the button anew, so it keeps no state of its
 * own. The tooltip's text is a component too, which looks up the shortcut when it is drawn.
 */
import ButtonBase from '@mui/material/ButtonBase';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { PANEL_COMMANDS } from '../../../common/commands';
import { ZezarSparkleIcon } from '../../icons/appIcons';
import { useStore } from '../../store/useStore';
import { onFirstClick } from '../../utils/dom/onFirstClick';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import { formatShortcutHint } from './formatShortcutHint';

/** Opens and closes the floating assistant. Gone while the user has switched it off. */
export function AiCommandCenterButton() {
  const isEnabled = useStore((state) => state.aiCommandCenterEnabled);
  const isOpen = useStore((state) => state.aiCommandCenterOpen);
  const setOpen = useStore((state) => state.setAiCommandCenterOpen);
  // Has to stay below the store hooks: React needs the same hooks in the same order at each
  // drawing, also when nothing is shown.
  if (!isEnabled) return null;

  const label = `${isOpen ? '关闭' : '打开'} ZezarAI`;
  return (
    <Tooltip title={<LabelWithKey label={label} />}>
      <ButtonBase
        disableRipple
        aria-label={label}
        aria-pressed={isOpen}
        data-tour="ai-quick"
        onClick={onFirstClick(() => setOpen(!isOpen))}
        sx={(theme) => buttonSx(theme, isOpen)}
      >
        <ZezarSparkleIcon />
      </ButtonBase>
    </Tooltip>
  );
}

/** Drawn when the tooltip opens, so it names the key that the user has by then. */
function LabelWithKey({ label }: { readonly label: string }) {
  // No subscription here: the key is read once per drawing. A missing or empty current key gives
  // way to the default one.
  const { id, defaultKey } = PANEL_COMMANDS.aiCommandCenter;
  const key = shortcutManager.getShortcut(id)?.currentKey || defaultKey;
  return `${label}（${formatShortcutHint(key)}）`;
}

/**
 * The ring of the open state is an inset shadow rather than a border, so it takes no room and the
 * icon doesn't shift.
 */
function buttonSx({ palette }: Theme, isOpen: boolean): CSSObject {
  const { main } = palette.primary;
  return {
    width: '28px',
    height: '28px',
    borderRadius: '7px',
    color: isOpen ? palette.iconAccent : palette.text.secondary,
    backgroundColor: isOpen ? alpha(main, 0.12) : 'transparent',
    boxShadow: isOpen ? `inset 0 0 0 1px ${alpha(main, 0.28)}` : 'none',
    transition: 'color 160ms ease, background-color 160ms ease, box-shadow 160ms ease',
    '& svg': { fontSize: '17px', transition: 'transform 160ms ease, filter 160ms ease' },
    '&:hover': { color: palette.iconAccent },
    '&:hover svg': {
      transform: 'rotate(-12deg) scale(1.08)',
      filter: `drop-shadow(0 0 4px ${alpha(main, 0.45)})`,
    },
  };
}
