// The canvas engine: from what the assistant describes to elements of a whiteboard. Load it on first use.

export { renderCanvasPreview } from './render/renderCanvasPreview';
export { type RenderedCanvas, renderCanvasSpec } from './render/renderCanvasSpec';
export { type CanvasSummary, summarizeRendered } from './render/summarizeRendered';
export { type CanvasSpec, readCanvasSpec } from './tree/readCanvasSpec';
