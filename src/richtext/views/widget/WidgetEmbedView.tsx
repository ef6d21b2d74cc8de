/*
 * Shows a widget instance inside a note, under a bar with its name and its menu. The reference in
 * the node decides everything: it is looked up as an instance, and the result chooses between the
 * running frame and a notice that the instance is missing. Picking another instance only rewrites
 * the node's attributes, and the next render follows the new reference. Removing the embed deletes
 * the node and leaves the instance alone.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { NodeViewWrapper, type ReactNodeViewProps } from '@tiptap/react';
import { Suspense, useContext, useState } from 'react';
import { errorMessage } from '../../../../common/errorMessage';
import { requireBridge } from '../../../api/bridge';
import { OpenWindowIcon } from '../../../icons/controlIcons';
import { MoreIcon } from '../../../icons/listIcons';
import { WidgetIconByName } from '../../../icons/widgetIconNames';
import { StandaloneContext } from '../../../store/standaloneContext';
import { openWidgetInstance } from '../../../store/widgets';
import { askAiToFixWidget } from '../../../store/widgets/askAi';
import { widgetLinkLabel } from '../../../store/widgets/widgetLinks';
import { CompactIconButton } from '../../../ui/CompactIconButton';
import { type ContextMenuItem, ItemContextMenu } from '../../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../../ui/menus/useContextMenu';
import { notifyError } from '../../../ui/notify/notify';
import { LazyWidgetFrame } from '../../../widgets/frame/LazyWidgetFrame';
import { LazyInsertWidgetDialog } from '../../../widgets/insert/LazyInsertWidgetDialog';
import { useWidgetInstance } from '../../../widgets/instanceHooks';
import { textAttribute } from '../../schema/attributes';
import { embedLabel } from '../../schema/embeds';
import { embedBarSx, embedFrameSx } from '../embedSx';
import { useSteadyHeight } from '../useSteadyHeight';

/** A widget's instance, running in the text of a note. The note holds only the link to it. */
export function WidgetEmbedView({
  node,
  editor,
  selected,
  updateAttributes,
  deleteNode,
}: ReactNodeViewProps) {
  const reference = textAttribute(node, 'reference');
  const state = useWidgetInstance(reference);
  // The lookup has three outcomes. With a widget in it, the instance is found; null counts as
  // neither found nor missing, so the frame is already drawn and no notice flashes up; whatever
  // else comes back counts as missing.
  const found = state && 'widget' in state ? state : undefined;
  const isMissing = state !== null && !found;
  // Until the instance is found, the label comes from the node itself. That is why the picker
  // stores a title along with the reference.
  const label = found ? widgetLinkLabel(found.widget.name, found.instance.name) : embedLabel(node);
  // A null context stands for the main window. The button that opens the widget's page is drawn
  // only there, while the menu offers the small desktop window everywhere.
  const isMainWindow = useContext(StandaloneContext) === null;
  // The key contains the reference, so a height belongs to one instance: for the reference 7 it is
  // widget/7, and after a swap to 9 it is widget/9.
  const steadyHeight = useSteadyHeight(`widget/${reference}`);
  const [isPicking, setIsPicking] = useState(false);
  const [menu, openMenu] = useContextMenu();

  // A function, so that the items are made on the click that opens the menu and fit what is known
  // by then. An item for an instance that isn't found, or for a text that can't be edited, is
  // hidden.
  const listItems = (): readonly ContextMenuItem[] => [
    { label: '换一个实例', hidden: !editor.isEditable, onClick: () => setIsPicking(true) },
    { label: '在桌面小窗打开', hidden: !found, onClick: () => openInWindow(reference) },
    { divider: true, hidden: !editor.isEditable },
    { label: '移除引用（实例和数据保留）', danger: true, hidden: !editor.isEditable, onClick: deleteNode },
  ];

  return (
    <NodeViewWrapper data-type="widget-embed" data-reference={reference}>
      <Box ref={steadyHeight} data-drag-handle="" sx={embedFrameSx(selected)}>
        <Box sx={[embedBarSx, { paddingLeft: '12px' }]}>
          <WidgetIconByName icon={found?.widget.manifest.icon} color="primary" sx={{ fontSize: 18 }} />
          <Typography component="span" noWrap sx={{ flex: 1, fontSize: '13px', fontWeight: 600 }}>
            {isMissing ? '组件不存在' : label}
          </Typography>
          {found && isMainWindow && (
            <CompactIconButton title="在组件主页打开" onClick={() => openWidgetInstance(reference)}>
              <OpenWindowIcon />
            </CompactIconButton>
          )}
          <CompactIconButton
            aria-label="组件的更多操作"
            aria-haspopup="menu"
            onClick={({ currentTarget }) => openMenu({ el: currentTarget }, listItems())}
          >
            <MoreIcon />
          </CompactIconButton>
        </Box>
        {isMissing ? (
          <Box sx={missingSx}>引用的组件实例不存在，可能尚未同步到本设备。</Box>
        ) : (
          <Suspense fallback={<Box sx={{ height: '60px' }} />}>
            <LazyWidgetFrame
              instanceId={reference}
              size="medium"
              surface="note"
              onFixRequest={found && ((errors) => askAiToFixWidget(found.widget, reference, errors))}
              sx={{ '& button > *': { pointerEvents: 'none' }, '& p': { margin: 0 } }}
            />
          </Suspense>
        )}
      </Box>
      <ItemContextMenu {...menu} />
      <LazyInsertWidgetDialog
        open={isPicking}
        title="换一个实例"
        confirmText="使用"
        initialWidgetId={found?.widget.id}
        onClose={() => setIsPicking(false)}
        onSelect={({ widget, instance }) =>
          updateAttributes({ reference: instance.id, title: widgetLinkLabel(widget.name, instance.name) })
        }
      />
    </NodeViewWrapper>
  );
}

/**
 * Nobody waits for the new window, so a rejected promise has to be caught here. Otherwise the user
 * would see nothing happen and get no reason.
 */
function openInWindow(instanceId: string): void {
  requireBridge()
    .createWidgetWindow(instanceId)
    .catch((error) => notifyError(errorMessage(error)));
}

/**
 * Without as const, textAlign would widen to string, which the sx property doesn't accept.
 */
const missingSx = {
  padding: '20px 12px',
  textAlign: 'center',
  fontSize: '13px',
  color: 'text.secondary',
} as const;
