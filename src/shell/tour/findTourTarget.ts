/** The control that carries this name in its `data-tour` attribute. */
export function findTourTarget(name: string): Element | null {
  return document.querySelector(`[data-tour="${name}"]`);
}
