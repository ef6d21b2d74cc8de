/*
 * Draws the card that presents the assistant: a status pill and the main switch on top, then a
 * text with counts beside an orb, then the example player. The card keeps no state of its own; the
 * values come in as props and clicks go out through the two callbacks. The pill turns the same
 * props into one of three state names, which reach the styles as a data attribute.
 */
import Box from '@mui/material/Box';
import Switch from '@mui/material/Switch';
import { alpha, type CSSObject, keyframes, type Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { AiOrb } from '../../../ai/motion/AiOrb';
import { stillForm } from '../../../ui/styles/stillForm';
import { ActionButton } from '../../shared/ActionButton';
import { SettingsCard } from '../../shared/SettingsCard';
import { Caption } from '../../shared/texts';
import { AiExamplePlayer } from './AiExamplePlayer';
import { MaterialCounts } from './MaterialCounts';

interface AiAgentHeroProps {
  readonly enabled: boolean;
  /** A model can be asked. */
  readonly ready: boolean;
  /**
   * May be missing, for instance while the provider list hasn't arrived; the pill then shows a
   * general word in its place.
   */
  readonly providerName?: string;
  /**
   * An empty string is allowed and shown as "no model chosen".
   */
  readonly model: string;
  readonly onToggle: (isOn: boolean) => void;
  readonly onConfigure: () => void;
}

/** Introduces the assistant, tells whether it can work, and switches it on and off. */
export function AiAgentHero(props: AiAgentHeroProps) {
  // The configure button needs enabled without ready. A switched-off assistant therefore shows no
  // such button, as the switch is the first step there.
  const { enabled, ready, onToggle, onConfigure } = props;
  return (
    <SettingsCard sx={cardSx}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
        <StatusPill {...props} />
        {enabled && !ready && (
          <ActionButton variant="contained" onClick={onConfigure} sx={{ flex: 'none' }}>
            配置模型
          </ActionButton>
        )}
        <Caption sx={{ flex: 'none', marginLeft: 'auto' }}>启用</Caption>
        <Switch
          checked={enabled}
          onChange={(_event, isOn) => onToggle(isOn)}
          slotProps={{ input: { role: 'switch', 'aria-label': '启用 AI' } }}
        />
      </Box>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '16px' }}>
        <Box sx={{ flex: 1, minWidth: 0, paddingTop: '16px' }}>
          <Typography
            color="textSecondary"
            sx={{ fontSize: '11px', fontWeight: 600, letterSpacing: '0.12em' }}
          >
            ZEZAR AGENT
          </Typography>
          <Typography component="h2" sx={{ fontSize: '26px', fontWeight: 700, letterSpacing: '-0.02em' }}>
            ZezarAI
          </Typography>
          <Typography color="textSecondary" sx={{ margin: '4px 0 14px', fontSize: '14px' }}>
            住在你笔记里的 Agent。会读、会写、会画，还会给自己做工具——每一处改动都先问过你。
          </Typography>
          <MaterialCounts />
        </Box>
        <Box sx={orbAreaSx}>
          <AiOrb sx={{ margin: '-30px', scale: '0.78' }} />
        </Box>
      </Box>
      <AiExamplePlayer />
    </SettingsCard>
  );
}

/**
 * Tests ready first, then enabled, so the first match decides: ready gives provider and model,
 * enabled alone gives 'incomplete', neither gives 'off'. With providerName undefined and model ''
 * the ready text is "模型 · 未选择模型"; the model needs || because ?? would let the empty string
 * through.
 */
function StatusPill({ enabled, ready, providerName, model }: AiAgentHeroProps) {
  const { state, text } = ready
    ? { state: 'ready', text: `${providerName ?? '模型'} · ${model || '未选择模型'}` }
    : enabled
      ? { state: 'incomplete', text: '还没配置模型' }
      : { state: 'off', text: '已关闭' };
  return (
    <Box data-state={state} sx={pillSx}>
      <Typography noWrap variant="caption">
        {text}
      </Typography>
    </Box>
  );
}

/**
 * With just the middle given, the browser takes start and end from the element's own style. The
 * glow drifts out and back, and the endless loop has no jump.
 */
const drift = keyframes({ '50%': { transform: 'translate(-18%, 8%)' } });

/**
 * The pieces depend on one another. The relative position anchors the glow, isolate keeps its
 * zIndex of -1 above the card's background rather than behind the whole card, and clip cuts off
 * what hangs over the edges. The container type is what the orb's width query measures. stillForm
 * comes after the animation so that its entries win over those before it.
 */
function cardSx({ palette }: Theme): CSSObject {
  return {
    position: 'relative',
    isolation: 'isolate',
    overflow: 'clip',
    containerType: 'inline-size',
    padding: '16px 20px 20px',
    '&::before': {
      content: '""',
      position: 'absolute',
      zIndex: -1,
      inset: '-40% -15% 10% 45%',
      background: `radial-gradient(closest-side, ${alpha(palette.primary.main, 0.14)}, transparent)`,
      animation: `${drift} 16s ease-in-out infinite`,
      ...stillForm(),
    },
  };
}

/**
 * Goes by the width of the card, not of the window: at 520px or less the orb disappears and the
 * text gets the whole row.
 */
const orbAreaSx: CSSObject = {
  flex: 'none',
  width: '180px',
  height: '180px',
  '@container (max-width: 520px)': { display: 'none' },
};

/**
 * The dot is grey by default, and 'off' relies on that, having no rule of its own. A new state
 * name from StatusPill would stay grey too until it gets a selector here. The zero minWidth lets
 * the pill shrink in its row, so that a long model name is cut short instead of pushing the switch
 * out.
 */
function pillSx({ palette }: Theme): CSSObject {
  return {
    display: 'flex',
    alignItems: 'center',
    gap: '8px',
    minWidth: 0,
    padding: '4px 10px',
    border: `1px solid ${palette.divider}`,
    borderRadius: '999px',
    '&::before': {
      content: '""',
      flex: 'none',
      width: '7px',
      height: '7px',
      borderRadius: '50%',
      backgroundColor: palette.text.disabled,
    },
    '&[data-state="incomplete"]::before': { backgroundColor: palette.warning.main },
    '&[data-state="ready"]::before': {
      backgroundColor: palette.success.main,
      boxShadow: `0 0 0 3px ${alpha(palette.success.main, 0.2)}`,
    },
  };
}
