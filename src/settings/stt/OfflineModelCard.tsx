/*
 * Shows how far the offline model is, offers the choice of language, and lets the user prepare the
 * model and try it on a recording. Whether the model is ready comes from the stored config, while
 * running work and its report come from the model hook. The try button appears only with a ready
 * model and passes the chosen file to the recognition test.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import LinearProgress from '@mui/material/LinearProgress';
import Typography from '@mui/material/Typography';
import { useRef } from 'react';
import { CheckIcon } from '../../icons/actionIcons';
import { ArrowDownIcon } from '../../icons/assistantIcons';
import { ActionButton } from '../shared/ActionButton';
import { SelectRow } from '../shared/choiceRows';
import { SettingRow } from '../shared/SettingRow';
import { SettingsCard } from '../shared/SettingsCard';
import { Caption } from '../shared/texts';
import type { OfflineModel } from './useOfflineModel';
import type { RecognitionTest } from './useRecognitionTest';
import type { SttSettingsForm } from './useSttSettings';

/**
 * Each value goes into config.language unchanged, so it must be one that the speech config knows.
 * 'auto' is also the default there.
 */
const LANGUAGES = [
  { value: 'auto', label: '自动识别' },
  { value: 'chinese', label: '中文' },
  { value: 'english', label: 'English' },
];

interface OfflineModelCardProps {
  readonly settings: SttSettingsForm;
  readonly model: OfflineModel;
  readonly test: RecognitionTest;
}

/**
 * A ready model turns the filled download button into a plain check button, but both call
 * model.prepare. Preparing is possible while speech to text is switched off; trying a file is not.
 */
export function OfflineModelCard({ settings: { form, config }, model, test }: OfflineModelCardProps) {
  const { isPreparing, report } = model;
  const { ready } = config.offline;
  // Shown only while speech to text is on. When it is off, the caption points to the switch
  // instead, whatever the state of the model.
  const nextStep = ready ? '一切就绪，选一段录音试试' : '下载完成后即可离线使用';
  return (
    <SettingsCard sx={{ paddingTop: '2px' }}>
      <SettingRow
        primary="Whisper"
        secondary="轻量离线语音模型"
        action={<StatusChip isPreparing={isPreparing} isReady={ready} />}
      >
        <Typography sx={{ fontSize: '13px' }}>
          支持中文、英文等语言。首次从 Hugging Face 下载模型，之后即可断网识别。
        </Typography>
        <Caption>录音不上传，也不会自动切换到云端。</Caption>
      </SettingRow>
      <SelectRow
        primary="识别语言"
        secondary="选择录音中使用的语言"
        options={LANGUAGES}
        value={config.language}
        onChange={(language) => form.change({ language })}
      />
      {/* It takes no room, or the buttons below would move as it comes and goes. */}
      {isPreparing && <LinearProgress aria-label="正在准备" sx={{ height: '3px', marginBottom: '-3px' }} />}
      {report && (
        <Alert role="status" severity={report.severity} sx={{ marginTop: '14px', overflowWrap: 'anywhere' }}>
          {report.text}
        </Alert>
      )}
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '8px', marginTop: '14px' }}>
        <Caption sx={{ flexGrow: 1 }}>{config.enabled ? nextStep : '开启上方开关后即可转写'}</Caption>
        <ActionButton
          variant={ready ? 'text' : 'contained'}
          startIcon={ready ? undefined : <ArrowDownIcon />}
          busy={isPreparing}
          onClick={model.prepare}
        >
          {isPreparing ? '准备中…' : ready ? '检查模型' : '下载离线模型'}
        </ActionButton>
        {ready && <TryButton test={test} disabled={!config.enabled || isPreparing} />}
      </Box>
    </SettingsCard>
  );
}

/**
 * The order matters: a ready model that is being checked has both flags set, and the chip then
 * tells of the work, not of the readiness.
 */
function StatusChip({ isPreparing, isReady }: { readonly isPreparing: boolean; readonly isReady: boolean }) {
  if (isPreparing) return <Chip size="small" label="正在准备" />;
  if (isReady) return <Chip size="small" color="success" icon={<CheckIcon />} label="模型已就绪" />;
  return <Chip size="small" icon={<ArrowDownIcon />} label="等待下载" />;
}

/**
 * The visible button passes its click on to a hidden file input, which opens the browser's
 * chooser. The file then arrives through the input's change event.
 */
function TryButton({ test, disabled }: { readonly test: RecognitionTest; readonly disabled: boolean }) {
  const picker = useRef<HTMLInputElement>(null);
  return (
    <>
      <ActionButton
        variant="contained"
        disabled={disabled}
        busy={test.isRecognising}
        onClick={() => picker.current?.click()}
      >
        {test.isRecognising ? '识别中…' : '选择音频试一试'}
      </ActionButton>
      <input
        ref={picker}
        hidden
        type="file"
        accept="audio/*"
        onChange={({ target }) => {
          // Taken out before the value is cleared, because clearing also empties the input's file
          // list.
          const file = target.files?.[0];
          target.value = ''; // or the same file could not be chosen again
          // An empty choice does nothing. tryOffline turns its failures into notices, so its
          // promise need not be awaited here.
          if (file) void test.tryOffline(file);
        }}
      />
    </>
  );
}
