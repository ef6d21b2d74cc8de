declare module 'markdown-it-mark' {
  import type { PluginSimple } from 'markdown-it';

  const markPlugin: PluginSimple;
  export default markPlugin;
}

/** The published types only fit the CommonJS build of markdown-it. */
declare module 'markdown-it-container' {
  import type { MarkdownIt, RendererRule } from 'markdown-it';
  export default function containerPlugin(
    md: MarkdownIt,
    name: string,
    options: { readonly validate: (heading: string) => boolean; readonly render: RendererRule },
  ): void;
}

/** The examples of CommonMark, for tests. */
declare module 'commonmark-spec' {
  export const tests: readonly { readonly markdown: string; readonly number: number }[];
}
