/** How a note shows a picture, and every other file that is stored for it. Brackets would end the name. */
export function imageMarkdown(name: string, path: string): string {
  return `![${name.replace(/[[\]]/g, '').replace(/\s+/g, ' ')}](${path})`;
}
