const LINK = /(?<!!)\[([^\]]+)\]\(([^)]+)\)/g;

export function isWebAddress(target: string): boolean {
  return /^https?:\/\//.test(target);
}

export function convertToWikiLinks(content: string): string {
  return content.replace(LINK, (link, text: string, destination: string) => {
    // In `[![text](picture)](page)` the first destination is the picture's.
    if (isWebAddress(destination) || text.includes('![')) return link;
    return text === destination ? `[[${destination}]]` : `[[${destination}|${text}]]`;
  });
}
