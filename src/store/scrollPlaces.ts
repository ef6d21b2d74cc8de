/** How far each list and page is scrolled, by its name, for when its view comes back. A loaded window starts anew. */
const tops = new Map<string, number>();

/** In px from the top. */
export function findPlace(name: string): number {
  return tops.get(name) ?? 0;
}

export function keepPlace(name: string, top: number): void {
  tops.set(name, top);
}
