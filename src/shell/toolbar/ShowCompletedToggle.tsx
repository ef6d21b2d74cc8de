/*
 * Shows a button without state of its own: `isShown` picks its colour, icon and tooltip, and a
 * click reports the opposite value. The look changes only when the parent passes the new
 * `isShown`.
 */
import Button from '@mui/material/Button';
import Tooltip from '@mui/material/Tooltip';
import { useI18n } from '../../i18n/translate';
import { SuccessIcon } from '../../icons/controlIcons';
import { UndoneIcon } from './toolbarIcons';

interface ShowCompletedToggleProps {
  readonly isShown: boolean;
  /**
   * Gets the wanted state, not the present one: a click while `isShown` is true passes false.
   */
  readonly onChange: (isShown: boolean) => void;
}

export function ShowCompletedToggle({ isShown, onChange }: ShowCompletedToggleProps) {
  const { t } = useI18n();
  return (
    <Tooltip title={isShown ? '隐藏已完成事项' : '显示已完成事项'}>
      <Button
        // The tooltip says what a click does; the name stays the same in both states.
        aria-label={t('todos.showCompleted')}
        aria-pressed={isShown}
        color={isShown ? 'primary' : 'inherit'}
        startIcon={isShown ? <SuccessIcon /> : <UndoneIcon />}
        onClick={() => onChange(!isShown)}
      >
        {t('todos.showCompleted')}
      </Button>
    </Tooltip>
  );
}
