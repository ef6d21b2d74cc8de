import type { parseMermaidToExcalidraw } from '@excalidraw/mermaid-to-excalidraw';
import scriptAddress from './converterScript?worker&url';

/** Calls wait for each other by themselves. */
export type MermaidConverter = (source: string) => ReturnType<typeof parseMermaidToExcalidraw>;

declare global {
  interface Window {
    /** Only in the converter's frame. */
    convertMermaid?: MermaidConverter;
  }
}

/** Holds on top of the page's policy, which lets pictures come from anywhere. */
const POLICY = "img-src data:; media-src 'none'; font-src 'none'; connect-src 'none'; frame-src 'none'";

/**
 * The renderer lays a diagram out in a live document, and a source has many ways to name an address there: pictures in
 * labels, icons, styles. It may come from the assistant, unseen by the user. So it gets a document that can fetch nothing.
 */
export async function openConverterFrame(): Promise<MermaidConverter> {
  const frame = document.createElement('iframe');
  frame.inert = true;
  // Nothing could be measured without a layout. Pictures get as wide as the converter's container, 300 px if left alone.
  frame.style.cssText = 'position: fixed; left: -9999px; width: 1200px; height: 800px; visibility: hidden';
  frame.srcdoc = `<!doctype html>
    <meta http-equiv="Content-Security-Policy" content="${POLICY}">
    <style>body > div { width: 100% }</style>
    <script type="module" src="${scriptAddress}"></script>`;
  await new Promise((resolve) => {
    frame.addEventListener('load', resolve);
    document.body.append(frame);
  });

  const convert = frame.contentWindow?.convertMermaid;
  if (convert) return convert;
  frame.remove();
  throw new Error('Mermaid 加载失败，请重试');
}
