/*
 * Fills an empty conversation with the orb, a title, an optional line, the ticker of examples and
 * the quick prompts. The scope chooses the title, the default prompts and whether the ticker
 * shows, while the look sets the sizes for the place it stands in. Both the ticker and the prompts
 * answer through the same onSelect.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { CANVAS_EXAMPLES } from '../canvasExamples';
import { AiOrb } from '../motion/AiOrb';
import { CapabilityTicker } from './CapabilityTicker';
import { QuickPromptsEditor } from './QuickPromptsEditor';
import { GENERAL_QUICK_PROMPTS, NOTE_QUICK_PROMPTS, PLANNING_QUICK_PROMPTS } from './quickPrompts';
import type { PromptScope } from './useQuickPrompts';

interface WelcomeProps {
  readonly scope: PromptScope;
  /** Stands under the title where there are no examples. */
  readonly line?: string;
  /**
   * The height and the title's size are in pixels; orbScale is a plain factor. Scaling doesn't
   * change the room that an element takes in the layout, so the height has to be chosen to fit the
   * scale.
   */
  readonly look: {
    readonly orbHeight: number;
    readonly orbScale: number;
    readonly titleSize: number;
    readonly tickerWidth: number;
  };
  readonly paused?: boolean;
  readonly onSelect: (prompt: string) => void;
}

const GREETING = '你好！我是 ZezarAI';

/**
 * Needs an entry for each PromptScope, since Welcome takes one apart without a check. Defaults may
 * come without an id, in which case useQuickPrompts makes one from their position.
 */
const SCOPES = {
  general: { title: GREETING, defaults: GENERAL_QUICK_PROMPTS, hasExamples: true },
  note: { title: GREETING, defaults: NOTE_QUICK_PROMPTS, hasExamples: true },
  planning: { title: 'AI 任务规划', defaults: PLANNING_QUICK_PROMPTS, hasExamples: false },
  canvas: { title: '想把什么画出来？', defaults: CANVAS_EXAMPLES, hasExamples: false },
} as const;

/** Fills a conversation in which nothing has been said yet. */
export function Welcome({ scope, line, look, paused, onSelect }: WelcomeProps) {
  const { title, defaults, hasExamples } = SCOPES[scope];
  // The key on the editor gives each scope its own. Without it, a form left open in one scope
  // would stay open in the next and save its entry into that scope's list.
  return (
    <Box sx={columnSx}>
      <Box sx={orbPlaceSx} style={{ height: look.orbHeight }}>
        <AiOrb sx={{ scale: String(look.orbScale) }} />
      </Box>
      <Typography component="h2" sx={{ fontSize: `${look.titleSize}px`, fontWeight: 600 }}>
        {title}
      </Typography>
      {line && (
        <Typography sx={{ paddingY: '5px', fontSize: '13px', color: 'text.secondary' }}>{line}</Typography>
      )}
      {hasExamples && (
        <CapabilityTicker paused={paused} onSelect={onSelect} sx={{ maxWidth: look.tickerWidth }} />
      )}
      <Box sx={{ height: '4px' }} />
      <QuickPromptsEditor key={scope} scope={scope} defaults={defaults} onSelect={onSelect} />
    </Box>
  );
}

const columnSx = {
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  gap: '4px',
  marginY: 'auto',
  textAlign: 'center',
} as const;

const orbPlaceSx = {
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
  width: '150px',
} as const;
