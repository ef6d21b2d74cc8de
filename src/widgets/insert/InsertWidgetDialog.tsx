/*
 * Holds the two steps of choosing in one dialog: WidgetStep sets a widget id, and as soon as the
 * store has a widget with that id InstanceStep takes its place. The outer component only decides
 * when the inner one starts anew, by changing its key. The inner one owns the chosen id and the
 * state of the handover, so both outlast a change of step. While a choice is being handed over,
 * neither the backdrop, Escape nor the back button works.
 */
import Dialog from '@mui/material/Dialog';
import DialogTitle from '@mui/material/DialogTitle';
import { useEffect, useState } from 'react';
import { ChevronLeftIcon } from '../../icons/controlIcons';
import { WidgetIcon } from '../../icons/widgetIcons';
import { ensureWidgetsLoaded, useWidgetStore } from '../../store/widgets';
import { CompactIconButton } from '../../ui/CompactIconButton';
import type { ChoiceHost } from '../../ui/useOneChoice';
import { keepEvents } from '../../utils/dom/keepEvents';
import { InstanceStep } from './InstanceStep';
import { useChoosing, type WidgetChoice } from './useChoosing';
import { WidgetStep } from './WidgetStep';

export interface InsertWidgetDialogProps extends ChoiceHost<WidgetChoice> {
  readonly open: boolean;
  readonly title?: string;
  readonly confirmText?: string;
  /** Only the instances of this widget are offered. */
  readonly initialWidgetId?: string;
  /** With it the program's own todo list stands among the widgets. */
  readonly onSelectTodo?: () => void;
}

/** Lets the user choose a widget, then one of its instances or a new one. */
export function InsertWidgetDialog(props: InsertWidgetDialogProps) {
  useEffect(ensureWidgetsLoaded, []);
  // Each opening starts afresh, while a closing dialog keeps its face as it fades.
  const [opening, setOpening] = useState({ count: 0, isOpen: props.open });
  // State is set while rendering, so React renders again before it draws the steps with an old
  // key. Only opening raises the count: closed to open goes from 0 to 1, and closing leaves it at
  // 1, so the key and the visible step stay.
  if (opening.isOpen !== props.open) {
    setOpening({ count: opening.count + Number(props.open), isOpen: props.open });
  }
  return <Steps key={`${opening.count} ${props.initialWidgetId}`} {...props} />;
}

function Steps({ open, title = '插入组件', confirmText = '插入', ...props }: InsertWidgetDialogProps) {
  const { initialWidgetId, onClose, onSelectTodo } = props;
  const [widgetId, setWidgetId] = useState(initialWidgetId);
  // Undefined also while the store has not loaded the widget with this id. The widget list is
  // shown until it has.
  const widget = useWidgetStore(({ widgets }) => widgets.find(({ id }) => id === widgetId));
  const choosing = useChoosing(props);
  // The error belongs to `choosing`, which outlives InstanceStep. Left alone, it would show up
  // again under the next widget.
  const goBack = () => {
    choosing.clearError();
    setWidgetId(undefined);
  };

  return (
    <Dialog
      {...keepEvents}
      open={open}
      onClose={choosing.isBusy ? undefined : onClose}
      maxWidth="xs"
      fullWidth
    >
      <DialogTitle sx={{ display: 'flex', alignItems: 'center', gap: 1, fontSize: '16px', fontWeight: 700 }}>
        {!widget && <WidgetIcon color="primary" fontSize="small" />}
        {widget && widget.id !== initialWidgetId && (
          <CompactIconButton title="返回" disabled={choosing.isBusy} onClick={goBack}>
            <ChevronLeftIcon />
          </CompactIconButton>
        )}
        {widget ? `${title} · ${widget.name}` : title}
      </DialogTitle>
      {widget ? (
        <InstanceStep widget={widget} confirmText={confirmText} choosing={choosing} onClose={onClose} />
      ) : (
        <WidgetStep onChoose={setWidgetId} onSelectTodo={onSelectTodo} onClose={onClose} />
      )}
    </Dialog>
  );
}
