/*
 * Draws an icon button for each plugin command in the store whose `surfaces` include the given
 * one. A click goes through `run`, which remembers the command and so disables its button until
 * `runPluginCommand` resolves. The tooltip joins the command's name with the key that
 * `findShortcut` picks.
 */
import IconButton from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import { useState } from 'react';
import type { OfferedCommand } from '../../store/main/pluginStore';
import { useStore } from '../../store/useStore';
import { renderPluginCommandIcon } from '../../ui/renderPluginCommandIcon';
import { runPluginCommand } from '../runPluginCommand';

/** The commands that plugins add to the toolbar of a view. */
export function PluginCommandButtons({ surface }: { readonly surface: string }) {
  const commands = useStore((state) => state.pluginCommands);
  // The buttons compare the two ids, not this object, so a command that the store replaces
  // meanwhile by an equal one still counts as running. Both ids are needed, as two plugins may use
  // the same `commandId`.
  const [running, setRunning] = useState<OfferedCommand | null>(null);

  const run = async (command: OfferedCommand) => {
    setRunning(command);
    await runPluginCommand(command);
    setRunning(null);
  };

  return commands
    .filter((command) => command.surfaces.includes(surface))
    .map((command) => (
      <PluginCommandButton
        key={`${command.pluginId}:${command.commandId}`}
        command={command}
        isRunning={running?.pluginId === command.pluginId && running.commandId === command.commandId}
        onRun={() => run(command)}
      />
    ));
}

interface PluginCommandButtonProps {
  readonly command: OfferedCommand;
  readonly isRunning: boolean;
  readonly onRun: () => void;
}

function PluginCommandButton({ command, isRunning, onRun }: PluginCommandButtonProps) {
  // `||` passes over empty texts too, so an empty description gives way to the title, and that to
  // the id.
  const name = command.description || command.title || command.commandId;
  const key = findShortcut(command);
  return (
    <Tooltip title={key ? `${name} (${key})` : name}>
      {/* A disabled button tells nobody that the pointer is there. The name stays with the button. */}
      <span aria-label={undefined}>
        <IconButton
          aria-label={command.title}
          disabled={isRunning}
          onClick={onRun}
          sx={{ '&.Mui-disabled': { color: 'text.primary', opacity: 0.35 } }}
        >
          {renderPluginCommandIcon(command)}
        </IconButton>
      </span>
    </Tooltip>
  );
}

/**
 * If there is a binding, it alone decides, and the command's own `shortcut` isn't looked at. `??`
 * keeps an empty `currentKey`, and the tooltip then shows the name without brackets.
 */
function findShortcut({ shortcutBinding, shortcut }: OfferedCommand): string | undefined {
  // A binding without a key: the user has taken it away.
  if (shortcutBinding) return shortcutBinding.currentKey ?? shortcutBinding.defaultKey;
  // `shortcut` is the key itself or an object with a `default`; without either the result is
  // undefined.
  return typeof shortcut === 'string' ? shortcut : shortcut?.default;
}
