import { type Drawing, forComponent, loadDrawingComponent } from '../../utils/whiteboards/drawingComponent';

/** Throws for elements that the component can't complete. Given those, it would say for ever that it is loading. */
export async function expectReadable(drawing: Drawing): Promise<void> {
  const { restoreElements } = await loadDrawingComponent();
  restoreElements(forComponent(drawing).elements, null, { repairBindings: true });
}
