/*
 * Leads through three steps: fill in the account, test the connection, start the sync. The wizard
 * itself holds just the current step and the kind of service; the draft, the test result and the
 * running states belong to the parent, which also does the work behind `onTest` and `onFinish`. A
 * successful test moves from step 1 to step 2, and an error result moves back again. Every step
 * sits in a `StepForm`, which supplies the back and submit buttons.
 */
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Step from '@mui/material/Step';
import StepLabel from '@mui/material/StepLabel';
import Stepper from '@mui/material/Stepper';
import Typography from '@mui/material/Typography';
import { type ReactNode, useState } from 'react';
import { ActionButton } from '../../../shared/ActionButton';
import { SettingsCard } from '../../../shared/SettingsCard';
import type { PanelMessage } from '../../PanelAlert';
import { DEFAULT_WEBDAV_URL, isPresetProviderUrl } from '../../webDavProvider';
import { canProceed, type WebDavDraft } from '../draft';
import { AccountFields, type ServiceKind } from './AccountFields';
import { ConnectionCheck } from './ConnectionCheck';

interface WebDavSetupWizardProps {
  readonly draft: WebDavDraft;
  readonly setDraft: (changes: Partial<WebDavDraft>) => void;
  readonly testing: boolean;
  readonly saving: boolean;
  readonly testResult: PanelMessage | undefined;
  /** Another account takes the place of the stored one. */
  readonly switching: boolean;
  /**
   * Has to resolve to true for a working connection, as the wizard moves on for that; after false
   * it stays, and the reason is expected in `testResult`.
   */
  readonly onTest: () => Promise<boolean>;
  readonly onFinish: () => void;
  readonly onCancel: () => void;
}

const STEPS = ['填写账户信息', '验证连接', '启用同步'];

const FINISH_TEXTS = {
  setup: {
    text: '一切就绪！点击下方按钮启用同步，Zezar 会立即执行一次首轮同步，随后保持自动同步。',
    hint: '首轮同步可能需要较长时间，具体取决于你的笔记和图片数量。',
    action: '启用同步',
    running: '启用中…',
  },
  switch: {
    text: '切换后会立即做一次完整同步。',
    hint: '首轮同步可能需要较长时间。',
    action: '切换并同步',
    running: '切换中…',
  },
} as const;

/** From an empty form to a running sync. Nothing is stored before its last button. */
export function WebDavSetupWizard(props: WebDavSetupWizardProps) {
  const { draft, setDraft, testing, saving, testResult } = props;
  const [step, setStep] = useState(0);
  // The address decides the kind at the first render alone. Later edits of the address don't
  // change it; `chooseKind` does.
  const [kind, setKind] = useState<ServiceKind>(isPresetProviderUrl(draft.baseUrl) ? 'nutstore' : 'custom');
  const hasFailed = testResult?.type === 'error';
  // An error that turns up at the last step, such as from finishing, is shown by the check at step
  // 1, so the wizard returns there. Setting state while rendering is fine here: React renders
  // again at once, and with `step` at 1 the condition no longer holds, so there is no loop.
  if (step === 2 && hasFailed) setStep(1);

  // Choosing the preset service fills in its address. Choosing a custom server clears the address
  // if it is the preset one, so an address the user typed survives a second click on the same
  // kind.
  const chooseKind = (chosen: ServiceKind) => {
    setKind(chosen);
    if (chosen === 'nutstore') setDraft({ baseUrl: DEFAULT_WEBDAV_URL });
    else if (isPresetProviderUrl(draft.baseUrl)) setDraft({ baseUrl: '' });
  };
  // The updater gets the step as it is when the answer arrives, not as it was when the test began:
  // 1 becomes 2, while 0 stays 0.
  const test = async () => {
    // Whoever has gone back to the form meanwhile stays there.
    if (await props.onTest()) setStep((shown) => (shown === 1 ? 2 : shown));
  };
  const finish = FINISH_TEXTS[props.switching ? 'switch' : 'setup'];
  const testLabel = hasFailed ? '重新测试连接' : '测试连接并继续';
  return (
    <SettingsCard sx={{ paddingTop: '24px' }}>
      <Stepper activeStep={step} alternativeLabel sx={{ marginBottom: '20px' }}>
        {STEPS.map((label) => (
          <Step key={label}>
            <StepLabel>{label}</StepLabel>
          </Step>
        ))}
      </Stepper>
      {step === 0 && (
        <StepForm
          isFirst
          onBack={props.onCancel}
          next="下一步"
          onNext={() => setStep(1)}
          disabled={!canProceed(draft)}
        >
          <AccountFields kind={kind} onKindChange={chooseKind} draft={draft} setDraft={setDraft} />
        </StepForm>
      )}
      {step === 1 && (
        <StepForm
          onBack={() => setStep(0)}
          next={testing ? '测试中…' : testLabel}
          onNext={test}
          busy={testing}
          disabled={!canProceed(draft)}
        >
          <ConnectionCheck kind={kind} draft={draft} testing={testing} testResult={testResult} />
        </StepForm>
      )}
      {step === 2 && (
        <StepForm
          onBack={() => setStep(1)}
          next={saving ? finish.running : finish.action}
          onNext={props.onFinish}
          busy={saving}
        >
          <Typography variant="body2">{finish.text}</Typography>
          <Alert severity="info">{finish.hint}</Alert>
        </StepForm>
      )}
    </SettingsCard>
  );
}

interface StepFormProps {
  /** The step with the fields: they take the focus, and going back leaves the wizard. */
  readonly isFirst?: boolean;
  readonly onBack: () => void;
  readonly next: string;
  readonly onNext: () => void;
  readonly busy?: boolean;
  readonly disabled?: boolean;
  readonly children: ReactNode;
}

/**
 * A real form, so Enter submits just as the button does. Each step renders its own instance, so
 * `autoFocus` takes effect anew when a later step appears and puts the focus on its submit button.
 */
function StepForm({
  isFirst,
  onBack,
  next,
  onNext,
  busy = false,
  disabled = false,
  children,
}: StepFormProps) {
  return (
    <Stack
      component="form"
      spacing="20px"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        onNext();
      }}
    >
      {children}
      <Stack direction="row" spacing="8px" sx={{ justifyContent: 'flex-end' }}>
        <Button size="small" color="inherit" onClick={onBack}>
          {isFirst ? '取消' : '上一步'}
        </Button>
        <ActionButton type="submit" variant="contained" autoFocus={!isFirst} busy={busy} disabled={disabled}>
          {next}
        </ActionButton>
      </Stack>
    </Stack>
  );
}
