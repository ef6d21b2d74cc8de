/*
 * Puts the editor's own controls into the drawing component's DOM. The hooks work on the api and
 * the container, and yield the host elements, the collapsed state of the properties panel and the
 * insertion that is open. Each control is drawn by a portal into the host of its name. The toolbar
 * and the context menu open an insertion, whose dialog stays until it is closed.
 */
import { useEffect } from 'react';
import { createPortal } from 'react-dom';
import { useStore } from '../store/useStore';
import type { WhiteboardEditing } from './editing/WhiteboardEditing';
import { EditSourceItem } from './insertions/EditSourceItem';
import { InsertionDialogs } from './insertions/InsertionDialogs';
import { useInsertion } from './insertions/useInsertion';
import { useNoteCards } from './insertions/useNoteCards';
import { PanelHeader, ZoomButtons } from './panels/PanelButtons';
import { keepTranslated } from './panels/translateDrawingTexts';
import { usePropertiesCollapsed } from './panels/usePropertiesCollapsed';
import { usePropertiesPanelPlacement } from './panels/usePropertiesPanelPlacement';
import { useWhiteboardDomHosts } from './panels/useWhiteboardDomHosts';
import type { DrawingApi } from './scene/componentScene';
import { WhiteboardToolbar } from './toolbar/WhiteboardToolbar';
import { useShapeLibrary } from './useShapeLibrary';

interface EditControlsProps {
  readonly editing: WhiteboardEditing;
  /** Missing while a component is being created. */
  readonly api: DrawingApi | undefined;
  readonly container: HTMLElement;
}

/** What the editor adds to the drawing component for editing, each in its place inside the component. */
export function EditControls({ editing, api, container }: EditControlsProps) {
  const language = useStore((state) => state.language);
  // What `keepTranslated` returns is the effect's cleanup, so React ends the old run before one
  // for another container or language begins.
  useEffect(() => keepTranslated(container, language), [container, language]);
  const hosts = useWhiteboardDomHosts(container);
  // One state decides two places: while collapsed, the zoom buttons get the way to expand and the
  // panel header is left out.
  const { isCollapsed, togglePropertiesPanel } = usePropertiesCollapsed(api, container);
  const { insertion, open, close } = useInsertion(api, container);
  usePropertiesPanelPlacement(api, container, isCollapsed);
  useNoteCards(api, container);
  useShapeLibrary(api);

  // Undefined without an api, and then no portal is made. The keys have to match the names listed
  // below, which also pick the host; a host that is not there yet is skipped.
  const places = api && {
    toolbar: (
      <WhiteboardToolbar
        api={api}
        onMermaidCreate={() => open({ kind: 'mermaid' })}
        onSvgCreate={() => open({ kind: 'svg' })}
        onNoteReference={() => open({ kind: 'note' })}
      />
    ),
    zoom: <ZoomButtons api={api} onExpand={isCollapsed ? togglePropertiesPanel : undefined} />,
    properties: !isCollapsed && <PanelHeader onCollapse={togglePropertiesPanel} />,
    contextMenu: <EditSourceItem api={api} onEdit={open} />,
  };

  return (
    <>
      {(['toolbar', 'zoom', 'properties', 'contextMenu'] as const).map(
        (name) => places && hosts[name] && createPortal(places[name], hosts[name], name),
      )}
      {insertion && <InsertionDialogs editing={editing} insertion={insertion} onClose={close} />}
    </>
  );
}
