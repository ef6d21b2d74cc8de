/*
 * Measures two costs of the whiteboard editor in a running program: dragging a shape among many,
 * against the same drawing component without the editor around it, and saving a board with large
 * pictures, against one with as many elements but no pictures. Boards are created once in prepare
 * and opened again for each measurement. The bundle has to be evaluated in the page before the
 * bare side runs, as it defines showBare, which in turn defines hideBare.
 */
import { build } from 'esbuild';
import { startProgram } from '../../tests/support/program';
import { WhiteboardWindow } from '../../tests/support/screens/whiteboard';
import { waitForBridge } from '../../tests/support/waitForBridge';
import { inProject } from '../paths.mjs';
import { compare } from './support/compare';
import { watchMainThread } from './support/mainThread';

/**
 * Half of it goes to each of the two drags, so it has to be even: 15 for the 60 pixels there and
 * 15 back.
 */
const FRAMES = 30;

compare('A frame of dragging among 5,000 elements', {
  unit: 'µs',
  rounds: 3,
  prepare: async () => {
    const { window, measure } = await openWindow();
    const { page } = window;
    const elements = makeShapes(5000);
    await window.create('很多', { elements });
    await window.create('空的');
    await page.evaluate(await bundleBareComponent());
    // Saves that fall into the drag count. There and back, so that each round finds the shape in its place.
    const drag = async () => {
      await page.waitForTimeout(2000);
      const time = await measure(async () => {
        await window.drag([415, 315], [475, 315], FRAMES / 2);
        await window.drag([475, 315], [415, 315], FRAMES / 2);
      });
      return time / FRAMES;
    };
    return {
      program: { name: 'editor', measure: () => window.open('很多').then(drag) },
      baseline: {
        name: 'bare component',
        measure: async () => {
          // The empty board lies under the bare component, so the editor does not hold the 5,000
          // elements as well.
          await window.open('空的');
          await page.evaluate(`showBare(${JSON.stringify(elements)})`);
          const time = await drag();
          // Otherwise the box would still lie over the editor and catch the pointer in the next
          // round.
          await page.evaluate('hideBare()');
          return time;
        },
      },
    };
  },
});

compare('A full save of 500 elements with 20 MB of stored pictures', {
  unit: 'µs',
  rounds: 3,
  prepare: async () => {
    const { window, measure } = await openWindow();
    const { page } = window;
    const fileMap = await page.evaluate<object>(STORE_PICTURES);
    // Each image uses its key in fileMap as fileId, which ties it to its stored file. They all lie
    // at y 3000, well below the seven rows of shapes, which end at y 330.
    const pictures = Object.keys(fileMap).map((id) => ({
      id,
      type: 'image',
      fileId: id,
      status: 'saved',
      x: 0,
      y: 3000,
      width: 99,
      height: 99,
    }));
    // 490 shapes and 10 pictures make 500, the number on the other board.
    await window.create('有图', { elements: [...makeShapes(490), ...pictures], fileMap });
    await window.create('无图', { elements: makeShapes(500) });

    // The first save and the four seconds after it take in what opening and drawing set off. The
    // arrow key then shifts the new rectangle, which is still selected, so the measured save has a
    // small change to store. Each round leaves one more rectangle on its board.
    const save = async (title: string) => {
      await window.open(title);
      await window.drawRectangle([400, 500], [450, 550]);
      await window.save();
      await page.waitForTimeout(4000);
      // The preview waits for a second without a change, so it falls outside.
      await page.keyboard.press('ArrowRight');
      await page.waitForTimeout(100);
      return measure(() => window.save());
    };
    return {
      program: { name: 'with pictures', measure: () => save('有图') },
      baseline: { name: 'without', measure: () => save('无图') },
    };
  },
});

async function openWindow() {
  const { page } = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  await waitForBridge(page);
  return { window: new WhiteboardWindow(page), measure: await watchMainThread(page) };
}

/**
 * Rows of 70 squares, 30 pixels wide and 50 apart, so none overlap: index 75 lies at x 250, y 50.
 */
function makeShapes(count: number) {
  return Array.from({ length: count }, (_, index) => ({
    ...{
      id: `shape${index}`,
      type: 'rectangle',
      backgroundColor: '#a5d8ff',
      fillStyle: 'solid',
      roughness: 0,
    },
    ...{ x: (index % 70) * 50, y: Math.floor(index / 70) * 50, width: 30, height: 30 },
  }));
}

/**
 * esbuild keeps the result in memory, and resolveDir lets the imports in the string be found from
 * the project's folder. The external package stays out of the bundle, so nothing drawn here may
 * need it.
 */
async function bundleBareComponent(): Promise<string> {
  const { outputFiles } = await build({
    stdin: { contents: BARE_COMPONENT, resolveDir: inProject('.') },
    bundle: true,
    minify: true,
    write: false,
    logLevel: 'error',
    external: ['@excalidraw/mermaid-to-excalidraw'],
  });
  return outputFiles[0]?.text ?? '';
}

// What follows runs in the page.

/** Ten of 2 MB each. */
const STORE_PICTURES = `(async () => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 724, height: 724 });
  const files = {};
  for (let id = 0; id < 10; id++) {
    const noise = new Uint8ClampedArray(724 * 724 * 4).map(() => Math.random() * 255);
    canvas.getContext('2d').putImageData(new ImageData(noise, 724), 0, 0);
    files['picture' + id] = { id: 'picture' + id, mimeType: 'image/png', dataURL: canvas.toDataURL(), created: 1 };
  }
  return (await appBridge.whiteboard.saveImages(files)).data;
})()`;

/** It covers the editor, whose styles it uses. */
const BARE_COMPONENT = `
  import { Excalidraw } from '@excalidraw/excalidraw';
  import { createElement } from 'react';
  import { createRoot } from 'react-dom/client';

  window.showBare = (elements) => {
    const { x, y, width, height } = document.querySelector('[data-whiteboard-editor]').getBoundingClientRect();
    const box = document.body.appendChild(document.createElement('div'));
    box.style = \`position: fixed; z-index: 9999; left: \${x}px; top: \${y}px; width: \${width}px; height: \${height}px\`;
    const root = createRoot(box);
    root.render(createElement(Excalidraw, { initialData: { elements } }));
    window.hideBare = () => {
      root.unmount();
      box.remove();
    };
  };
`;
