import path from 'node:path';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { drawingAssets } from './scripts/build/drawingAssets.mjs';
import { licenseList } from './scripts/build/licenseList.mjs';
import { packagesByFile } from './scripts/build/packagesByFile.mjs';

const root = path.resolve(import.meta.dirname, 'src');

export default defineConfig({
  root,
  plugins: [react(), drawingAssets(), licenseList(), packagesByFile()],
  build: {
    outDir: '../dist',
    rolldownOptions: { input: ['index.html', 'standalone.html'].map((page) => path.resolve(root, page)) },
    // Exported notes bring along the styles of formulas, and this small font of them.
    assetsInlineLimit: (file) => file.endsWith('/Temml.woff2') || undefined,
    // The editor and its languages make large chunks by nature, and they come from this computer.
    chunkSizeWarningLimit: 5000,
  },
  // Mermaid's frame has a script of its own, built as a worker's is. As a module it loads only the diagram that is asked for.
  worker: { format: 'es' },
  server: {
    host: 'localhost',
    port: 5174, // where the core looks for the pages in development
    strictPort: true,
    // The core hands the pages on under its own address, and only this server can tell them what has changed.
    hmr: { host: 'localhost', clientPort: 5174 },
  },
});
