/** The styles and the font of formulas, for a document that must bring them along. One without formulas goes without. */
export async function mathFontStyles(body: ParentNode): Promise<string> {
  if (!body.querySelector('math')) return '';
  const [styles, font] = await Promise.all([
    import('../../markdown/mathStyles.css?inline'),
    import('@fontsource/stix-two-math/files/stix-two-math-latin-400-normal.woff2?inline'),
  ]);
  // In a formula some browsers look for Chinese words in these fonts alone.
  return `${styles.default}
@font-face { font-family: "STIX Two Math"; src: url("${font.default}") format("woff2"); }
math { font-family: "STIX Two Math", math, sans-serif; }`;
}
