/*
 * Turns the id of a command into its toolbar button. Tool looks the id up, draws nothing for AI
 * commands and unknown ids, gives text commands to TextTool, and picks the component for special
 * ones from SPECIAL_TOOLS by their type. The tools get at the note through the callbacks of
 * ToolActions and know nothing of the editor behind them. isTool tells beforehand whether an id
 * has a place among the tools, while runTextCommand and insertCodeBlock let other code do the same
 * as a button.
 */
import Box from '@mui/material/Box';
import type { ComponentType } from 'react';
import { CodeBlockIcon } from '../../icons/commandIcons';
import { CALLOUT_TYPE_LIST } from '../../markdown/dialect/calloutTypes';
import type { TodoReferenceKind } from '../../markdown/dialect/todoEmbed';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { colorDotSx } from '../../ui/styles/colorDotSx';
import type { RecordingTarget } from '../../ui/voice/Recording';
import { VoiceRecordButton } from '../../ui/voice/VoiceRecordButton';
import { InsertImageButton } from '../dialogs/InsertImageButton';
import { EmbedWhiteboardButton } from './EmbedWhiteboardButton';
import { EmbedWidgetButton } from './EmbedWidgetButton';
import { EDITOR_COMMANDS, findCommand, type SpecialCommand, type TextCommand } from './editorCommands';
import { EmbedTodoTool, TaskListTool } from './TodoTools';
import { ToolMenuButton } from './ToolMenuButton';
import { TEXT_COLORS } from './textColors';

/** What the tools do to the note. */
export interface ToolActions {
  readonly insert: (prefix: string, suffix: string, placeholder: string) => void;
  readonly formatBlock: (linePrefix: string) => void;
  readonly clearFormat: () => void;
  readonly referToTodo: (kind: TodoReferenceKind) => void;
  /** Both answer whether they found room. */
  readonly embedWhiteboard: (reference: string) => boolean;
  readonly embedWidget: (reference: string, title: string) => boolean;
  /**
   * Missing where there is no such mode. The button would then have no click handler, and isTool
   * offers it for rich text only.
   */
  readonly toggleBlockSelect?: () => void;
  /**
   * Without it the audio tool draws nothing.
   */
  readonly findRecordingTarget?: () => RecordingTarget;
  /** Of the heading in which the caret stands, where that is known. */
  readonly headingLevel?: number;
}

interface ToolButtonProps {
  readonly actions: ToolActions;
  readonly disabled: boolean;
  readonly tabIndex: number;
  readonly 'aria-pressed'?: true;
}

interface ToolProps extends ToolButtonProps {
  readonly id: string;
  /** The commands whose format the selection has, or whose mode is on. */
  readonly activeIds: readonly string[];
}

/** The button of one command. */
export function Tool({ id, activeIds, ...button }: ToolProps) {
  // A false becomes undefined, so that React leaves the attribute out. With aria-pressed="false",
  // a plain button would be announced as a toggle that is off.
  const props: ToolButtonProps = { ...button, 'aria-pressed': activeIds.includes(id) || undefined };
  const command = findCommand(id);
  if (!command || 'aiAction' in command) return null;
  // Has to come before the check for a type: by its data the task list is a plain text command
  // with a block prefix, and TextTool would draw it without its menu.
  if (id === 'taskList') return <TaskListTool {...props} />;
  // AI commands are gone by now, so whatever has no type is a TextCommand. The compiler relies on
  // this order of checks too.
  if (!('type' in command)) return <TextTool {...props} command={command} />;
  const Special = SPECIAL_TOOLS[command.type];
  return <Special {...props} />;
}

/**
 * "bold" gives true, "aiChat" and an unknown id give false. "blockSelect" is a known command, yet
 * depends on the mode, and counts as no tool unless the caller says that the text is rich.
 */
export function isTool(id: string, isRichText = false): boolean {
  if (id === 'blockSelect') return isRichText;
  const command = findCommand(id);
  return command !== undefined && !('aiAction' in command);
}

/**
 * The field that a command carries decides the call: bold becomes insert('**', '**', '粗体文本'), a
 * quote becomes formatBlock('> '). A ready text such as the table goes in as a prefix with an
 * empty suffix and placeholder, so there is nothing to wrap.
 */
export function runTextCommand(command: TextCommand, actions: ToolActions): void {
  if ('inline' in command) actions.insert(...command.inline);
  else if ('block' in command) actions.formatBlock(command.block);
  else actions.insert(command.insert, '', '');
}

/**
 * The line breaks are on the inner sides of the fences, which gives the code lines of its own
 * between them.
 */
export function insertCodeBlock(actions: ToolActions): void {
  actions.insert('```\n', '\n```', '代码块');
}

function TextTool({ command, actions, ...button }: ToolButtonProps & { readonly command: TextCommand }) {
  const { label, icon: Icon } = command;
  return (
    <CompactIconButton {...button} title={label} onClick={() => runTextCommand(command, actions)}>
      <Icon />
    </CompactIconButton>
  );
}

/**
 * The Record type demands a component for each special type, so a type added to SpecialCommand
 * fails to compile until it has an entry here. The components further down can be named already
 * because function declarations are hoisted.
 */
const SPECIAL_TOOLS: Readonly<Record<SpecialCommand['type'], ComponentType<ToolButtonProps>>> = {
  heading: HeadingTool,
  blockSelect: BlockSelectTool,
  codeBlock: CodeBlockTool,
  image: ({ actions, ...button }) => <InsertImageButton {...button} onImageInsert={actions.insert} />,
  embedTodo: EmbedTodoTool,
  embedWhiteboard: ({ actions, ...button }) => (
    <EmbedWhiteboardButton {...button} onEmbed={actions.embedWhiteboard} />
  ),
  embedWidget: ({ actions, ...button }) => (
    <EmbedWidgetButton
      {...button}
      onEmbed={actions.embedWidget}
      onSelectTodo={() => actions.referToTodo('list')}
    />
  ),
  audio: ({ actions: { findRecordingTarget }, ...button }) =>
    findRecordingTarget && <VoiceRecordButton {...button} findTarget={findRecordingTarget} />,
  wikiLink: WikiLinkTool,
  colorMenu: ColorTool,
  calloutMenu: CalloutTool,
  clearFormat: ClearFormatTool,
};

/**
 * Each prefix includes the space behind its signs, and the empty prefix stands for body text.
 */
function HeadingTool({ actions, ...button }: ToolButtonProps) {
  const options = [
    { label: '标题 1', prefix: '# ' },
    { label: '标题 2', prefix: '## ' },
    { label: '标题 3', prefix: '### ' },
    { label: '正文', prefix: '' },
  ].map(({ label, prefix }) => ({ label, run: () => actions.formatBlock(prefix) }));
  const level = actions.headingLevel;
  // The level may be deeper than the three in the menu: in a fifth-level heading the title says 5
  // and the face shows H5. With no level, the general label and a bare H appear.
  const title = level ? `当前：标题 ${level}` : EDITOR_COMMANDS.heading.label;
  return (
    <ToolMenuButton {...button} title={title} options={options}>
      <Box
        component="span"
        sx={{ fontSize: level ? '13px' : '15px', fontWeight: 650, textBox: 'trim-both cap alphabetic' }}
      >
        H{level}
      </Box>
    </ToolMenuButton>
  );
}

function BlockSelectTool({ actions, ...button }: ToolButtonProps) {
  const { label, icon: Icon } = EDITOR_COMMANDS.blockSelect;
  const isOn = button['aria-pressed'];
  // While the mode is on, the button stays usable even in a disabled toolbar, or there would be no
  // way out of the mode here. It is passed after the spread, since the plain disabled in there
  // would win otherwise.
  const disabled = button.disabled && !isOn;
  return (
    <CompactIconButton
      {...button}
      title={isOn ? '退出块多选' : label}
      disabled={disabled}
      onClick={actions.toggleBlockSelect}
    >
      <Icon />
    </CompactIconButton>
  );
}

function CodeBlockTool({ actions, ...button }: ToolButtonProps) {
  return (
    <CompactIconButton
      {...button}
      title={EDITOR_COMMANDS.codeBlock.label}
      onClick={() => insertCodeBlock(actions)}
    >
      <CodeBlockIcon />
    </CompactIconButton>
  );
}

function WikiLinkTool({ actions, ...button }: ToolButtonProps) {
  const { icon: Icon } = EDITOR_COMMANDS.wikiLink;
  return (
    <CompactIconButton
      {...button}
      title="双链 [[笔记标题]]"
      onClick={() => actions.insert('[[', ']]', '笔记标题')}
    >
      <Icon />
    </CompactIconButton>
  );
}

function ColorTool({ actions, ...button }: ToolButtonProps) {
  const { label, icon: Icon } = EDITOR_COMMANDS.colorText;
  const options = TEXT_COLORS.map(({ name, label, value }) => ({
    label,
    icon: <Box component="span" sx={{ ...colorDotSx(16), borderRadius: '5px', backgroundColor: value }} />,
    run: () => actions.insert(`@${name}{`, '}', '文本'),
  }));
  return (
    <ToolMenuButton {...button} title={label} options={options}>
      <Icon />
    </ToolMenuButton>
  );
}

function CalloutTool({ actions, ...button }: ToolButtonProps) {
  const { label, icon: Icon } = EDITOR_COMMANDS.callout;
  // The suffix opens a second quoted line, so the source of a tip reads "> [!tip] 内容" with an
  // empty "> " below. The hint shows the reader the same marker that is written.
  const options = CALLOUT_TYPE_LIST.map(({ type, label, icon, color }) => ({
    label,
    icon,
    color,
    hint: `> [!${type}]`,
    run: () => actions.insert(`> [!${type}] `, '\n> ', '内容'),
  }));
  return (
    <ToolMenuButton {...button} title={label} options={options}>
      <Icon />
    </ToolMenuButton>
  );
}

function ClearFormatTool({ actions, ...button }: ToolButtonProps) {
  const { label, icon: Icon } = EDITOR_COMMANDS.clearFormat;
  return (
    <CompactIconButton {...button} title={label} onClick={actions.clearFormat}>
      <Icon />
    </CompactIconButton>
  );
}
