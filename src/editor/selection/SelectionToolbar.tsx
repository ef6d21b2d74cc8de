/*
 * Offers commands for the selected text in a floating panel. `SelectionToolbar` turns the stored
 * settings into a list of commands and renders `Panel` only if some remain; `useSelectionPanel`
 * then decides when and where it is open. A click goes through `run`, which sends assistant
 * commands to `onOpenAI`, and the others to the rich-text editor or, in the source, to `onInsert`.
 */
import Box from '@mui/material/Box';
import { GripIcon } from '../../icons/commandIcons';
import { CloseIcon } from '../../icons/controlIcons';
import type { CommandOptions } from '../../store/main/assistantRequests';
import { useStore } from '../../store/useStore';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { FloatingPanel } from '../../ui/floatingPanel/FloatingPanel';
import { useFullScreenElement } from '../../utils/dom/useFullScreenElement';
import { AI_TOOLBAR_ITEMS, type AiCommand, type EditorCommand, findCommand } from '../toolbar/editorCommands';
import { runToolbarItem } from '../toolbar/runToolbarItem';
import { type SelectionSource, useSelectionPanel } from './useSelectionPanel';
import { type PanelMode, readSelection } from './watchSelection';

export type OpenAi = (text: string, options: CommandOptions) => void;

interface SelectionToolbarProps extends SelectionSource {
  /** Wraps the selection of the text area. */
  readonly onInsert?: (prefix: string, suffix: string, placeholder: string) => void;
  /** Without it the assistant's commands aren't offered. */
  readonly onOpenAI?: OpenAi;
}

const CHAT_PROMPT = '请围绕以下选中文本与我继续对话：\n\n';

/** A small panel with commands for the selected text, in the rich-text editor and in the source. */
export function SelectionToolbar(props: SelectionToolbarProps) {
  const mode = useStore((state) => state.aiPanelMode);
  const chosen = useStore((state) => state.floatingPanelItems);
  // Null settings mean the default commands, while an empty list means none and so no panel. The
  // set drops repeated entries, which would otherwise give two buttons with the same React key,
  // and names that `findCommand` doesn't know are left out.
  const commands = [...new Set(chosen ?? AI_TOOLBAR_ITEMS)]
    .map(findCommand)
    .filter((command) => command !== undefined)
    .filter((command) => props.onOpenAI || !('aiAction' in command));
  // Returning here unmounts `Panel` together with its hooks, so a switched-off panel doesn't go on
  // watching the selection.
  if (mode === 'disabled' || commands.length === 0) return null;
  return <Panel {...props} mode={mode} commands={commands} />;
}

interface PanelProps extends SelectionToolbarProps {
  readonly mode: PanelMode;
  readonly commands: readonly EditorCommand[];
}

function Panel({ mode, commands, onInsert, onOpenAI, ...source }: PanelProps) {
  const { editor } = source;
  const panel = useSelectionPanel(source, mode);
  const fullScreenElement = useFullScreenElement();

  const ask = ({ aiAction }: AiCommand) => {
    // The editor's present selection comes first, as the text may have changed since the panel
    // opened. What the panel remembers serves the source pane, and an editor that yields no
    // selection.
    const selected = (editor && readSelection(editor)) ?? panel.selected;
    if (!selected) return;
    if ('prompt' in aiAction) {
      const { prompt } = aiAction;
      // `ownText` repeats the prompt without the selection, so the receiver can tell the two
      // apart: for "two" the text is the prompt followed by "two", and `ownText` the prompt alone.
      onOpenAI?.(prompt + selected.text, { autoSend: true, ownText: prompt });
    } else {
      // The user has yet to write the question.
      onOpenAI?.(CHAT_PROMPT + selected.text, { autoSend: false });
    }
    // Only assistant commands close the panel. After a formatting command it stays, so that
    // another can follow on the same text.
    panel.close();
  };
  const run = (command: EditorCommand) => {
    // Assistant commands are told apart first because they work with or without an editor. In the
    // source, just those with `inline` have an effect, which is the prefix, suffix and placeholder
    // passed on as three arguments.
    if ('aiAction' in command) ask(command);
    else if (editor) runToolbarItem(editor, command);
    else if ('inline' in command) onInsert?.(...command.inline);
  };

  return (
    <FloatingPanel
      ref={panel.panelRef}
      open={panel.isOpen}
      position={panel.position}
      portalContainer={fullScreenElement}
      layer="selectionPanel"
      density="compact"
      material="frosted"
      minWidth={240}
      maxWidth={420}
      ariaLabel="选中文本"
      onClickAway={panel.close}
      clickAwayDisabled={mode === 'always'}
    >
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '3px', padding: '6px' }}>
        <GripIcon
          onMouseDown={panel.handleDragStart}
          sx={{
            fontSize: 16,
            height: 26,
            opacity: 0.35,
            cursor: panel.dragging ? 'grabbing' : 'grab',
            '&:hover': { opacity: 0.7 },
          }}
        />
        {commands.map((command) => (
          <CompactIconButton key={command.label} title={command.label} onClick={() => run(command)}>
            {command.icon ? <command.icon /> : <b style={{ fontSize: 12 }}>{command.label.charAt(0)}</b>}
          </CompactIconButton>
        ))}
        <CompactIconButton title="关闭" onClick={panel.close} sx={{ marginLeft: 'auto' }}>
          <CloseIcon />
        </CompactIconButton>
      </Box>
    </FloatingPanel>
  );
}
