// What it takes to make elements for a whiteboard: shapes, measured text, Mermaid diagrams and SVG pictures.

export * from './elements/builders';
export * from './elements/colors';
export * from './elements/designTokens';
export { appendOffset, validateElementGeometry } from './elements/geometry';
export { mermaidToWhiteboardElements } from './mermaid/mermaidToWhiteboardElements';
export { createSvgImageElement, MIN_SVG_SIDE } from './svg/createSvgImageElement';
export { sanitizeSvgCode, svgCodeToDataUrl } from './svg/sanitizeSvgCode';
export { measureText, measureTextWidth } from './text/measureText';
export { wrapTextToWidth } from './text/wrapText';
