// The drawing component converts Mermaid that is pasted. The build gives it this file in the converter's place.
export { runMermaidConverter as parseMermaidToExcalidraw } from './runMermaidConverter';
