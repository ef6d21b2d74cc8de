const RGB = /^rgba?\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)/i;

/** The browser reports colours as "rgb(…)". Any other value comes back as it is. */
export function cssColorToHex(value: string): string {
  const components = RGB.exec(value)?.slice(1);
  const toHex = (component: string) => Math.min(255, Number(component)).toString(16).padStart(2, '0');
  return components ? `#${components.map(toHex).join('')}` : value;
}
