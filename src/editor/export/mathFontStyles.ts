/** The font of the formulas, for a document that must bring it along. It is large, so one without formulas goes without. */
export async function mathFontStyles(body: ParentNode): Promise<string> {
  if (!body.querySelector('math')) return '';
  const font = await import('@fontsource/stix-two-math/files/stix-two-math-latin-400-normal.woff2?inline');
  return `@font-face { font-family: "STIX Two Math"; src: url("${font.default}") format("woff2"); }
math { font-family: "STIX Two Math", math; }`;
}
