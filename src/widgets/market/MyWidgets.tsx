/*
 * Shows the user's widgets as cards, with a menu and a details drawer for each. Widgets from the
 * store are first turned into flat entries, which the filter, the cards and the drawer all work
 * on. A click on a card opens the widget's own page; the details are reached through the menu.
 * Pinning and deleting are offered in two places each, and each pair shares one function.
 */
import Button from '@mui/material/Button';
import { inOneLine } from '../../../common/cutText';
import type { WidgetInstance } from '../../../common/types/widgets/widget';
import type { ListedWidget, StoreWidgetEntry } from '../../../common/types/widgets/widgetSummary';
import { ZezarPinIcon } from '../../icons/appIcons';
import { MoreIcon } from '../../icons/listIcons';
import { useStore } from '../../store/useStore';
import { openWidgetHome, useWidgetStore } from '../../store/widgets';
import { exportWidgetFile } from '../../store/widgets/widgetActions';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { CardGrid, EmptyCard } from '../../ui/storeCards/CardGrid';
import { PluginCard } from '../../ui/storeCards/PluginCard';
import { PluginDetailDrawer } from '../../ui/storeCards/PluginDetailDrawer';
import { filterPlugins } from '../../ui/storeCards/storeEntries';
import { DeletedInstances } from '../page/DeletedInstances';
import { useWidgetAnswer, type WidgetQuestion } from '../useWidgetAnswer';
import { deleteMyWidget } from './marketActions';
import { HelpSection, PLAIN_CARD, useDetails, WidgetAvatar } from './marketParts';

/**
 * Taken from what toEntry returns, so a field added there is known here at once.
 */
type MyWidget = ReturnType<typeof toEntry>;

/**
 * Takes no id, as it asks for the orphaned instances of all widgets.
 */
const readOrphaned: WidgetQuestion<readonly WidgetInstance[]> = (widgets) => widgets.orphanedInstances();

/** The user's own widgets. Only those that came from the store have categories. */
export function MyWidgets({ storeEntries }: { readonly storeEntries: readonly StoreWidgetEntry[] }) {
  const filters = useStore((state) => state.pluginStoreFilters);
  // The entries are made outside the selector. Inside, it would return a new array each time and
  // the store could not tell that nothing had changed.
  const widgets = useWidgetStore((state) => state.widgets).map((widget) => toEntry(widget, storeEntries));
  // Kept apart from `widgets` so that the two empty notices can differ: one for having no widgets,
  // the other for a search or category that matches none.
  const shown = filterPlugins(widgets, filters);
  // Gets all the widgets, not just those shown, so the filter has no say in which entry the drawer
  // can find.
  const { entry: selected, open, select, close } = useDetails(widgets);
  const orphaned = useWidgetAnswer(readOrphaned, 'all');
  const [menu, openMenu] = useContextMenu();

  // The drawer closes only when the deletion is reported as done; otherwise it stays as it was.
  // From the menu the drawer may not be open at all, and the same call serves there.
  const remove = async (widget: MyWidget) => {
    if (await deleteMyWidget(widget)) close();
  };
  // The button that was pressed is handed on as the menu's anchor.
  const showMenu = (widget: MyWidget, el: Element) =>
    openMenu({ el }, [
      { label: '详情与使用说明', onClick: () => select(widget.id) },
      { label: '导出组件文件', onClick: () => exportWidgetFile(widget) },
      { divider: true },
      { label: '删除组件', danger: true, onClick: () => remove(widget) },
    ]);

  return (
    <>
      <CardGrid>
        {shown.map((widget) => (
          <PluginCard
            {...PLAIN_CARD}
            key={widget.id}
            plugin={widget}
            avatar={<WidgetAvatar icon={widget.icon} />}
            metaLabel={countInstances(widget)}
            actions={<CardActions widget={widget} onMenu={(button) => showMenu(widget, button)} />}
            onSelect={(id) => openWidgetHome(id)}
          />
        ))}
      </CardGrid>
      {widgets.length === 0 && <EmptyCard title="还没有组件" hint="在市场添加，或点右上角「AI 生成」" />}
      {widgets.length > 0 && shown.length === 0 && (
        <EmptyCard title="没有匹配的组件" hint="试试调整搜索关键词或切换分类" />
      )}
      <DeletedInstances instances={orphaned} />
      <ItemContextMenu {...menu} />
      <PluginDetailDrawer
        plugin={selected}
        open={open}
        onClose={close}
        avatar={selected && <WidgetAvatar icon={selected.icon} />}
        metaLabel={selected && countInstances(selected)}
        actions={selected && <DrawerActions widget={selected} onDelete={() => remove(selected)} />}
      >
        {selected?.help && <HelpSection text={selected.help} />}
      </PluginDetailDrawer>
    </>
  );
}

/**
 * The two small buttons on a card. The second has no visible text, so its label names the widget,
 * put on one line, to tell the cards' buttons apart.
 */
function CardActions({
  widget,
  onMenu,
}: {
  readonly widget: MyWidget;
  readonly onMenu: (button: Element) => void;
}) {
  // The pin's title says what a click will do, while its colour says how things stand now.
  return (
    <>
      <CompactIconButton
        title={widget.pinned ? '从侧边栏取消固定' : '固定到侧边栏'}
        onClick={() => togglePinned(widget)}
      >
        <ZezarPinIcon color={widget.pinned ? 'primary' : 'inherit'} />
      </CompactIconButton>
      <CompactIconButton
        aria-label={`「${inOneLine(widget.name)}」的更多操作`}
        aria-haspopup="menu"
        onClick={({ currentTarget }) => onMenu(currentTarget)}
      >
        <MoreIcon />
      </CompactIconButton>
    </>
  );
}

/**
 * The same pinning as on the card, with opening and deleting in full view. Deleting is left to the
 * caller, which must also close the drawer.
 */
function DrawerActions({ widget, onDelete }: { readonly widget: MyWidget; readonly onDelete: () => void }) {
  return (
    <>
      <Button variant="contained" onClick={() => openWidgetHome(widget.id)}>
        打开
      </Button>
      <Button variant="outlined" onClick={() => togglePinned(widget)}>
        {widget.pinned ? '取消固定' : '固定到侧边栏'}
      </Button>
      <Button color="error" onClick={onDelete}>
        删除
      </Button>
    </>
  );
}

/**
 * Lifts the fields the cards need out of the manifest and adds the categories, which only the
 * store's entry knows. A widget whose storeId matches no entry gets an empty list, as do all of
 * them while the store's list is still loading.
 */
function toEntry(widget: ListedWidget, storeEntries: readonly StoreWidgetEntry[]) {
  const { id, name, pinned, instanceCount, storeId } = widget;
  const { description, help, icon, permissions } = widget.manifest;
  const categories = storeEntries.find((entry) => entry.id === storeId)?.categories ?? [];
  return { id, name, pinned, instanceCount, description, help, icon, permissions, categories };
}

function countInstances({ instanceCount }: MyWidget): string {
  return `${instanceCount} 个实例`;
}

/**
 * Asks for the opposite of what the given entry says: a widget drawn as pinned is set to false.
 * The button changes when the store does, not before.
 */
function togglePinned({ id, pinned }: MyWidget): void {
  void useWidgetStore.getState().setPinned(id, !pinned);
}
