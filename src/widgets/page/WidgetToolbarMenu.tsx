/*
 * Draws the buttons for the AI, for the menu and, on the overview, for the intro text. Which
 * instance is open decides what they act on: the menu lists either the instance's items or the
 * widget's, and the AI gets that instance or else the widget's first. `MenuButton` holds the state
 * of both dialogs, and the menu items open them through callbacks.
 */
import IconButton from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import { useState } from 'react';
import type { InstanceSummary, ListedWidget } from '../../../common/types/widgets/widgetSummary';
import { requireBridge } from '../../api/bridge';
import { ZezarSparkleIcon } from '../../icons/appIcons';
import { InfoIcon } from '../../icons/controlIcons';
import { MoreIcon } from '../../icons/listIcons';
import { useStore } from '../../store/useStore';
import { useWidgetStore } from '../../store/widgets';
import { askAiToEditWidget } from '../../store/widgets/askAi';
import { confirmDeleteWidget, exportWidgetFile } from '../../store/widgets/widgetActions';
import { type ContextMenuItem, ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { useActiveWidgetInstance } from '../instanceHooks';
import { useInstanceMenu } from './useInstanceMenu';
import { useListedWidget } from './useListedWidget';
import { WidgetDataDialog } from './WidgetDataDialog';
import { WidgetVersionsDialog } from './WidgetVersionsDialog';

/** At the right end of the toolbar above a widget's page. It acts on the open instance, or else on the widget. */
export function WidgetToolbarMenu({ widgetId }: { readonly widgetId: string }) {
  const widget = useListedWidget(widgetId);
  const instance = useActiveWidgetInstance(widgetId);
  if (!widget) return null;
  // The intro is part of the overview, which is not on the page while an instance is open, so its
  // toggle is left out then.
  return (
    <>
      {!instance && <IntroToggle widgetId={widgetId} />}
      <Tooltip title="让 AI 修改这个组件">
        <IconButton onClick={() => askForChange(widget, instance)}>
          <ZezarSparkleIcon fontSize="small" />
        </IconButton>
      </Tooltip>
      <MenuButton widget={widget} instance={instance} />
    </>
  );
}

function IntroToggle({ widgetId }: { readonly widgetId: string }) {
  // The inverse of the stored flag. Passing the current `isShown` as the new dismissed value
  // therefore flips it: a shown text has true here, and a click stores true for dismissed, which
  // hides it.
  const isShown = useWidgetStore((state) => !state.isIntroDismissed(widgetId));
  return (
    <Tooltip title={isShown ? '隐藏使用说明' : '显示使用说明'}>
      <IconButton
        aria-pressed={isShown}
        color={isShown ? 'primary' : 'default'}
        onClick={() => useWidgetStore.getState().setIntroDismissed(widgetId, isShown)}
      >
        <InfoIcon fontSize="small" />
      </IconButton>
    </Tooltip>
  );
}

interface MenuButtonProps {
  readonly widget: ListedWidget;
  readonly instance: InstanceSummary | null;
}

function MenuButton({ widget, instance }: MenuButtonProps) {
  const [menu, openMenu] = useContextMenu();
  const { listItems, notePicker } = useInstanceMenu(widget);
  // One value for both dialogs, so they cannot be open together.
  const [dialog, setDialog] = useState<'data' | 'versions' | null>(null);
  const close = () => setDialog(null);
  // A function, so the items are built at the click. `listItems` reads the home store without
  // subscribing to it, and a list built during rendering could carry an outdated label.
  const items = () =>
    instance
      ? listItems(instance, () => setDialog('data'))
      : listWidgetItems(widget, () => setDialog('versions'));
  // The data dialog needs an instance and is mounted only with one. The versions dialog needs just
  // the widget, so it is always there and merely closed.
  return (
    <>
      <Tooltip title="更多操作">
        <IconButton
          aria-haspopup="menu"
          onClick={({ currentTarget }) => openMenu({ el: currentTarget }, items())}
        >
          <MoreIcon fontSize="small" />
        </IconButton>
      </Tooltip>
      <ItemContextMenu {...menu} />
      {notePicker}
      {instance && <WidgetDataDialog instance={instance} open={dialog === 'data'} onClose={close} />}
      <WidgetVersionsDialog widget={widget} open={dialog === 'versions'} onClose={close} />
    </>
  );
}

/**
 * The items for the widget itself, used while no instance is open. Showing the versions is passed
 * in, because the dialog's state belongs to `MenuButton`.
 */
function listWidgetItems(widget: ListedWidget, onShowVersions: () => void): readonly ContextMenuItem[] {
  const remove = async () => {
    // Leaves the page only after a delete that went through. A cancel keeps the user where they
    // are, while staying after a delete would leave a page whose widget is gone.
    if (await confirmDeleteWidget(widget)) useStore.getState().setCurrentView('notes');
  };
  return [
    {
      label: widget.pinned ? '从侧边栏取消固定' : '固定到侧边栏',
      // Negates the same `widget.pinned` that chose the label, so a click does what the item says
      // even if the pin has changed since the menu opened.
      onClick: () => useWidgetStore.getState().setPinned(widget.id, !widget.pinned),
    },
    { label: '历史版本', onClick: onShowVersions },
    { label: '导出组件文件', onClick: () => exportWidgetFile(widget) },
    { divider: true },
    { label: '删除组件', danger: true, onClick: remove },
  ];
}

/** The change is tried on a copy of an instance's data. */
async function askForChange(widget: ListedWidget, open: InstanceSummary | null): Promise<void> {
  // An open instance is used as it is, without a request to the bridge.
  if (open) return askAiToEditWidget(widget, open.id);
  const answer = await requireBridge().widgets.instances(widget.id);
  // A failed answer gives null and an empty list gives undefined. In both cases the AI is still
  // asked, only without an instance.
  askAiToEditWidget(widget, answer.success ? answer.data?.[0]?.id : null);
}
