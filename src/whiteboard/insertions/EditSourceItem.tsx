/*
 * Offers a menu entry for the source of a diagram picture, and renders nothing if
 * `findEditableSourceImage` finds none in the present scene. A click first closes the context
 * menu, then hands the found picture to `onEdit`.
 */
import type { DrawingApi } from '../scene/componentScene';
import { findEditableSourceImage, type SourceImage } from './sourceImages';

interface EditSourceItemProps {
  readonly api: DrawingApi;
  readonly onEdit: (image: SourceImage) => void;
}

/** For the component's context menu, in the look of its own entries. */
export function EditSourceItem({ api, onEdit }: EditSourceItemProps) {
  const image = findEditableSourceImage(api.getSceneElements(), api.getAppState());
  if (!image) return null;
  const edit = () => {
    api.updateScene({ appState: { contextMenu: null } });
    onEdit(image);
  };
  return (
    <button type="button" className="context-menu-item" onClick={edit}>
      <span className="context-menu-item__label">
        {image.kind === 'svg' ? '编辑 SVG 源码' : '编辑 Mermaid 源码'}
      </span>
    </button>
  );
}
