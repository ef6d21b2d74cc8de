/*
 * Offers the toolbar's actions for notes in two groups that both follow `showDeleted`. Outside the
 * trash the user can make a note in two ways and run plugin commands; inside it the trash's own
 * actions and settings take their place. The toggle between the two states stays in both, or there
 * would be no way back from here.
 */
import Button from '@mui/material/Button';
import Tooltip from '@mui/material/Tooltip';
import { useI18n } from '../../i18n/translate';
import { onFirstClick } from '../../utils/dom/onFirstClick';
import { createAndShowNote } from '../startup/openNotes';
import { TrashActions } from '../trash/TrashActions';
import { TrashSettingsButton } from '../trash/TrashSettingsButton';
import { TrashToggle } from '../trash/TrashToggle';
import type { AppToolbarProps } from './appToolbarProps';
import { CreateButton } from './CreateButton';
import { jotNote } from './jotNote';
import { PluginCommandButtons } from './PluginCommandButtons';
import { RightGroup } from './RightGroup';
import { JotIcon } from './toolbarIcons';

export function NoteActions({ showDeleted }: AppToolbarProps) {
  const { t } = useI18n();
  // Stands after the hook, so that the order of hooks stays the same when the trash opens or
  // closes.
  if (showDeleted) return <TrashActions />;
  return (
    <>
      <CreateButton label={t('common.new')} onClick={createAndShowNote} />
      <Tooltip title={t('toolbar.newNote')}>
        <Button variant="outlined" color="inherit" startIcon={<JotIcon />} onClick={onFirstClick(jotNote)}>
          {t('toolbar.newNote')}
        </Button>
      </Tooltip>
    </>
  );
}

export function NoteExtras({ showDeleted, onToggleDeleted }: AppToolbarProps) {
  return (
    <RightGroup>
      {!showDeleted && <PluginCommandButtons surface="toolbar:notes" />}
      {showDeleted && <TrashSettingsButton />}
      <TrashToggle isOpen={showDeleted} onToggle={onToggleDeleted} />
    </RightGroup>
  );
}

/** For views that plugins add. */
export function NewNoteButton() {
  const { t } = useI18n();
  return <CreateButton label={t('common.newNote')} onClick={createAndShowNote} />;
}
