/*
 * Checks what a widget's frame can reach, with and without a sandbox set by the page around it.
 * That page shows the frame, the address handler serves the frame's document and runtime from
 * `files`, and the runtime tries four ways out, then posts its origin and its successes to the
 * page.
 */
import { expect, test } from 'vitest';
import type { AppResponse } from '../../core/shell/types/addresses';
import { PagesInBrowser } from './pagesInBrowser';

const files: Readonly<Record<string, string>> = {
  'app://widget/7/index.html?size=medium':
    '<!doctype html><script src="/app/widget-runtime/sdk.js"></script>',
  // Tells its host what it can reach.
  'app://widget-runtime/sdk.js': `
    const attempts = {
      picture: () => fetch('/app/images/x.png').then(({ status }) => status),
      page: () => fetch(document.referrer || '/').then(({ status }) => status),
      bridge: async () => parent.appBridge.notes.getAll(),
      socket: () => new Promise((resolve, reject) => {
        const socket = new WebSocket('ws://' + location.host + '/bridge?ticket=0');
        socket.onopen = resolve;
        socket.onerror = reject;
      }),
    };
    (async () => {
      const reached = [];
      for (const [name, attempt] of Object.entries(attempts)) {
        await attempt().then(() => reached.push(name), () => {});
      }
      parent.postMessage({ origin, reached }, '*');
    })()`,
};

const script = `
  var told = new Promise((resolve) => addEventListener('message', ({ data }) => resolve(data)));
  function show(sandbox) {
    const frame = document.createElement('iframe');
    if (sandbox) frame.sandbox = 'allow-scripts';
    frame.src = '/app/widget/7/index.html?size=medium';
    document.body.append(frame);
    return told;
  }`;

test.each([true, false])(
  'a widget gets the runtime and nothing else, frame sandboxed: %s',
  async (isSandboxed) => {
    const pages = await PagesInBrowser.start({ answer: async () => 0, hear() {} }, '', script);
    pages.server.addresses.setHandler(async ({ url }): Promise<AppResponse> => {
      const type = url.includes('.html') ? 'text/html' : 'text/javascript';
      // Unknown addresses succeed with 'user data', so an attempt that fails was blocked and did
      // not just miss a file.
      return { status: 200, headers: { 'Content-Type': type }, body: files[url] ?? 'user data' };
    });
    try {
      const page = await pages.open(1);
      // The string 'null' is how an opaque origin shows itself. It is expected without the sandbox
      // attribute too, so the isolation must not depend on the page setting it.
      expect(await page.evaluate(`show(${isSandboxed})`)).toEqual({ origin: 'null', reached: [] });
    } finally {
      await pages.stop();
    }
  },
);
