/*
 * Offers two optional limits on the model's answers, temperature and output length, in a card that
 * can be folded. Each pairs a switch with a slider: the switch writes a flag, the slider a number,
 * both through the form's updateAiField. The component holds no values itself and shows what the
 * form's config says.
 */
import Box from '@mui/material/Box';
import { useI18n } from '../../i18n/translate';
import { FoldedCard } from '../shared/FoldedCard';
import { SwitchRow } from '../shared/SwitchRow';
import { NumberSlider, numberMarks } from './NumberSlider';
import { AI_DEFAULTS, type AiSettingsForm } from './useAiSettings';

/**
 * Takes the place of the usual slider caption while the length limit is off, so that the greyed
 * number is not read as a limit in force.
 */
const UNLIMITED =
  '当前关闭：不限制回复总长度；按服务商默认单次长度生成并自动续写，可随时停止。仍受模型上下文容量限制。';

/** What few people need, folded away. */
export function AdvancedSection({ form: { config, updateAiField } }: { readonly form: AiSettingsForm }) {
  const { t } = useI18n();
  // A switch changes its flag and leaves the number alone, so a temperature of 0.7 survives being
  // switched off and is offered again later. The sliders are disabled by the same flags, which
  // keeps a number from being changed while it has no effect. The fallbacks come from AI_DEFAULTS
  // and are used for display when the stored value is not a finite number.
  return (
    <Box sx={{ marginTop: '24px' }}>
      <FoldedCard title="高级设置">
        <SwitchRow
          primary="自定义温度"
          secondary="默认关闭，由模型使用自己的默认值。部分模型只接受默认温度，开启后可能报错。"
          checked={config.temperatureEnabled}
          onChange={(isOn) => updateAiField('temperatureEnabled', isOn)}
        >
          <NumberSlider
            label={t('ai.temperature')}
            colon=": "
            caption={t('ai.temperatureDesc')}
            min={0}
            max={2}
            step={0.1}
            marks={numberMarks(0, 1, 2)}
            disabled={!config.temperatureEnabled}
            value={config.temperature}
            fallback={AI_DEFAULTS.temperature}
            onChange={(value) => updateAiField('temperature', value)}
          />
        </SwitchRow>
        <SwitchRow
          primary="限制最大输出长度"
          secondary="默认关闭；开启后使用下面的自定义值，关闭时遇到单次输出上限会自动续写。"
          checked={config.limitMaxTokens}
          onChange={(isOn) => updateAiField('limitMaxTokens', isOn)}
        >
          <NumberSlider
            label={t('ai.maxTokens')}
            colon=": "
            caption={config.limitMaxTokens ? t('ai.maxTokensDesc') : UNLIMITED}
            min={100}
            max={128_000}
            step={1000}
            marks={numberMarks(100, 32_000, 128_000)}
            disabled={!config.limitMaxTokens}
            value={config.maxTokens}
            fallback={AI_DEFAULTS.maxTokens}
            onChange={(value) => updateAiField('maxTokens', value)}
          />
        </SwitchRow>
      </FoldedCard>
    </Box>
  );
}
