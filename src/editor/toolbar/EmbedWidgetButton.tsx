/*
 * Shows a toolbar button that opens the widget dialog, and passes the id and a readable title of
 * the chosen instance to the host. The host answers whether it could place the widget.
 */
import { useState } from 'react';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { LazyInsertWidgetDialog } from '../../widgets/insert/LazyInsertWidgetDialog';
import type { WidgetChoice } from '../../widgets/insert/useChoosing';
import { EDITOR_COMMANDS } from './editorCommands';

interface EmbedWidgetButtonProps {
  /** Answers whether there is room for a widget at the caret. */
  readonly onEmbed: (reference: string, title: string) => boolean;
  readonly onSelectTodo: () => void;
  readonly disabled: boolean;
  readonly tabIndex: number;
}

export function EmbedWidgetButton({ onEmbed, onSelectTodo, ...button }: EmbedWidgetButtonProps) {
  const { label, icon: Icon } = EDITOR_COMMANDS.embedWidget;
  const [isOpen, setIsOpen] = useState(false);
  // A widget "Clock [new]" with the instance "Home" gives the title "Clock new · Home". When the
  // host answers false, the dialog's onSelect gets an error.
  const embed = ({ widget, instance }: WidgetChoice) => {
    // A bracket in the title would end the link too early.
    const title = `${widget.name} · ${instance.name}`.replace(/[[\]]/g, '');
    if (!onEmbed(instance.id, title)) throw new Error('当前位置无法插入组件，请回到正文重试');
  };
  return (
    <>
      <CompactIconButton {...button} title={label} aria-haspopup="dialog" onClick={() => setIsOpen(true)}>
        <Icon />
      </CompactIconButton>
      <LazyInsertWidgetDialog
        open={isOpen}
        onClose={() => setIsOpen(false)}
        onSelect={embed}
        onSelectTodo={onSelectTodo}
      />
    </>
  );
}
