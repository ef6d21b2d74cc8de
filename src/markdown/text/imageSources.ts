import { replaceMarkdownLinks } from '../../utils/previews/markdownLinks';

const AUDIO_SOURCE =
  /^(?:audio\/|app:\/\/audio\/|data:audio)|\.(?:m4a|mp3|wav|ogg|aac|opus|flac|webm)(?:\?.*)?$/s;

/** Recordings stand in a note like pictures do. */
export function isAudioSource(source: string): boolean {
  return AUDIO_SOURCE.test(source.trim().toLowerCase());
}

/** The targets of the pictures in a Markdown text, in their order. */
export function extractImageSources(markdown: string): string[] {
  const sources: string[] = [];
  replaceMarkdownLinks(markdown, '![', (_label, target) => {
    if (!isAudioSource(target)) sources.push(target);
    return '';
  });
  return sources;
}

/** "png" for a type that names no other. */
export function imageExtensionForMime(mime = 'image/png'): string {
  const subtype = (mime.split('/')[1] ?? '').replace(/[^a-z0-9]/gi, '').toLowerCase();
  if (subtype === 'jpeg') return 'jpg';
  return subtype === 'svgxml' ? 'svg' : subtype || 'png';
}

export function pastedImageFileName(mime?: string): string {
  const chance = Math.random().toString(36).slice(2, 8);
  return `paste_${Date.now()}_${chance}.${imageExtensionForMime(mime)}`;
}
