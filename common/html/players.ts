import type { HtmlElement } from './dom';

/** What a note can't play, but lead to. */
export const PLAYERS = 'video, audio, iframe';

/** Frames of other sites that play a recording, draw a chart or show a film. */
const FRAMES = [
  [/^https?:\/\/[^/]*(?:music\.163|ximalaya|soundcloud|spotify)[^/]*\//i, '录音'],
  [/^https?:\/\/[^/]*(?:datawrapper|dwcdn|flourish|infogram)[^/]*\//i, '图表'],
  [/^https?:\/\/[^/]*(?:player|bilibili|youtube|youku|vimeo|v\.qq|ixigua|douyin)[^/]*\//i, '视频'],
] as const;

interface Player {
  readonly nodeName: string;
  getAttribute(name: string): string | null;
  querySelectorAll(selector: 'source'): ArrayLike<Pick<HtmlElement, 'getAttribute'>>;
}

/** Where a part of a page has its film or recording from, and what to call it. Nothing where only its page can play it. */
export function readPlayer(player: Player): { readonly address: string; readonly label: string } | undefined {
  const sources = [player, ...Array.from(player.querySelectorAll('source'))];
  const address = sources
    .flatMap((source) => [source.getAttribute('src'), source.getAttribute('data-src')])
    .map((given) => given?.trim().replace(/^\/\//, 'https://') ?? '')
    .find((given) => /^https?:/i.test(given));
  const label = address && nameContent(player.nodeName, address);
  return label ? { address, label } : undefined;
}

function nameContent(nodeName: string, address: string): string | undefined {
  if (nodeName === 'IFRAME') return FRAMES.find(([site]) => site.test(address))?.[1];
  return nodeName === 'VIDEO' ? '视频' : '录音';
}
