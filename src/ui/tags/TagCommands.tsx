/*
 * Draws the commands that `useTagCommands` finds as icon buttons and runs one when it is clicked.
 * Names that a command yields go to the field through `onTags`.
 */
import CircularProgress from '@mui/material/CircularProgress';
import { CompactIconButton } from '../CompactIconButton';
import { renderPluginCommandIcon } from '../renderPluginCommandIcon';
import { type TagCommandContext, useTagCommands } from './useTagCommands';

interface TagCommandsProps {
  readonly context: TagCommandContext;
  readonly disabled: boolean;
  readonly onTags: (names: readonly string[]) => void;
}

/** A button for each command that plugins offer at a tag field. */
export function TagCommands({ context, disabled, onTags }: TagCommandsProps) {
  // `running` is the command object itself: it picks the button that shows the spinner, while any
  // value but undefined disables all of them.
  const { commands, running, run } = useTagCommands(context, onTags);
  return commands.map((command) => (
    <CompactIconButton
      key={`${command.pluginId} ${command.commandId}`}
      title={command.description || command.title}
      size="sm"
      disabled={disabled || running !== undefined}
      onClick={() => run(command)}
    >
      {command === running ? <CircularProgress size={13} /> : renderPluginCommandIcon(command, { size: 15 })}
    </CompactIconButton>
  ));
}
