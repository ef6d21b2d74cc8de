/*
 * Draws one capability as a card: icon, title, optional switch, description, labels and a row of
 * buttons. What the card says comes from the capability, while readiness and switch positions come
 * from the state shared by the list. Trying it hands the example prompt to askAi; a link either
 * scrolls to a section or changes the settings tab. No state is kept here, so a switch moves when
 * its owner passes new toggles.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Switch from '@mui/material/Switch';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { Fragment } from 'react';
import { ChevronRightIcon } from '../../../icons/controlIcons';
import { useStore } from '../../../store/useStore';
import { askAi } from '../../../store/widgets/askAi';
import { accentTextColor } from '../../../theme/accentTextColor';
import { SettingsCard } from '../../shared/SettingsCard';
import { Caption, CardTitle } from '../../shared/texts';
import { goToSection } from '../sections';
import type { Capability, CapabilityLink, CapabilitySwitch } from './capabilities';

export interface CapabilityState {
  /** A model can be asked. */
  readonly ready: boolean;
  /**
   * Has an entry for every CapabilitySwitch, so the lookup by a capability's toggle can't come out
   * undefined.
   */
  readonly toggles: Readonly<Record<CapabilitySwitch, boolean>>;
  /**
   * Gets the field name along with the new position, which lets one callback serve all cards.
   */
  readonly onToggle: (field: CapabilitySwitch, isOn: boolean) => void;
}

/** One thing that the assistant can do, with an example to try. */
export function AiCapabilityCard(props: CapabilityState & { readonly capability: Capability }) {
  const { capability, ready, toggles, onToggle } = props;
  const { icon: Icon, title, toggle, link } = capability;
  // A capability without a toggle counts as on. So 'notes' is on whatever the toggles say, while
  // 'web' with webSearchEnabled false is off: its tile turns grey and its try button is disabled.
  const isOn = !toggle || toggles[toggle];
  return (
    <SettingsCard
      role="group"
      aria-label={title}
      // The search leads to the others in their own sections.
      data-setting-label={toggle && !link ? title : undefined}
      sx={[cardSx, capability.wide ? wideSx : {}]}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '10px' }}>
        <Box sx={[tileSx, isOn ? tintedSx : greySx]}>
          <Icon sx={{ fontSize: '18px' }} />
        </Box>
        <CardTitle sx={{ flex: 1 }}>{title}</CardTitle>
        {toggle && (
          <Switch
            size="small"
            checked={isOn}
            onChange={(_event, next) => onToggle(toggle, next)}
            slotProps={{ input: { role: 'switch', 'aria-label': `启用${title}` } }}
          />
        )}
      </Box>
      <Caption>{capability.desc}</Caption>
      <Labels capability={capability} />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '4px', margin: 'auto -5px -6px' }}>
        <Tooltip describeChild title={tryHint(ready, isOn)}>
          <span data-part="try">
            <Button
              size="small"
              disabled={!ready || !isOn}
              endIcon={<ChevronRightIcon />}
              onClick={() => askAi(capability.prompt)}
            >
              试一试
            </Button>
          </span>
        </Tooltip>
        {link && (
          <Button size="small" onClick={() => follow(link)} sx={{ color: 'text.secondary' }}>
            {link.label}
          </Button>
        )}
      </Box>
    </SettingsCard>
  );
}

/**
 * Draws the stages first, with an arrow before each but the first, so four stages get three
 * arrows. The chips follow without arrows, as their order means nothing. The texts serve as React
 * keys and must not repeat within one list; a capability with neither list draws nothing here.
 */
function Labels({ capability: { pipeline, chips } }: { readonly capability: Capability }) {
  return (
    <>
      {pipeline && (
        <Box sx={labelRowSx}>
          {pipeline.map((stage, index) => (
            <Fragment key={stage}>
              {index > 0 && <ChevronRightIcon sx={{ fontSize: '12px', color: 'text.disabled' }} />}
              <Box sx={[labelSx, tintedSx]}>{stage}</Box>
            </Fragment>
          ))}
        </Box>
      )}
      {chips && (
        <Box sx={labelRowSx}>
          {chips.map((chip) => (
            <Box key={chip} sx={[labelSx, greySx]}>
              {chip}
            </Box>
          ))}
        </Box>
      )}
    </>
  );
}

/**
 * Names the first obstacle: without a model the hint speaks of that, even if the switch is off
 * too. The conditions match those that disable the button. The tooltip hangs on a span around the
 * button, since a disabled button fires no pointer events and the hint would be missing just when
 * it explains something.
 */
function tryHint(ready: boolean, isOn: boolean): string {
  if (!ready) return '先配置模型';
  return isOn ? '把示例问题填进 AI 小窗，你可以先改一改再发送' : '先打开右上角的开关';
}

/**
 * The `in` test narrows the union, so each branch sees the field it needs. The store is read
 * through getState because a click handler needs no subscription.
 */
function follow(link: CapabilityLink): void {
  if ('anchor' in link) goToSection(link.anchor);
  else useStore.getState().setSettingsTabValue(link.settingsTab);
}

/**
 * From the md breakpoint up, the try button is slightly faded until the card is hovered or holds
 * the focus; focus-within gives keyboard users the same effect. The selector depends on the
 * data-part attribute of the span. As the card is a flex column, the auto top margin of the button
 * row pushes it to the bottom, which lines up the buttons of cards of equal height.
 */
function cardSx({ breakpoints, palette }: Theme): CSSObject {
  return {
    display: 'flex',
    flexDirection: 'column',
    gap: '10px',
    transition: 'background-color 160ms ease',
    '&:hover': { backgroundColor: alpha(palette.common.white, palette.mode === 'dark' ? 0.06 : 0.7) },
    [breakpoints.up('md')]: { '&:not(:hover, :focus-within) [data-part="try"]': { opacity: 0.72 } },
  };
}

/** The list's own width decides: beside the sidebar, even a wide window may have room for one column only. */
const wideSx: CSSObject = { '@container (min-width: 492px)': { gridColumn: 'span 2' } };

/**
 * In sx a plain 30 means 30px, but a plain number for borderRadius would be multiplied by the
 * theme's radius; hence the string with its unit.
 */
const tileSx: CSSObject = {
  display: 'grid',
  placeItems: 'center',
  width: 30,
  height: 30,
  borderRadius: '8px',
};
const labelRowSx: CSSObject = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '4px' };
const labelSx: CSSObject = { padding: '2px 7px', borderRadius: '6px', fontSize: '11px' };
/**
 * Palette paths suffice here, as sx resolves them. tintedSx must be a function because alpha needs
 * the actual colour.
 */
const greySx: CSSObject = { color: 'text.secondary', backgroundColor: 'action.selected' };

function tintedSx(theme: Theme): CSSObject {
  return { color: accentTextColor(theme), backgroundColor: alpha(theme.palette.primary.main, 0.12) };
}
