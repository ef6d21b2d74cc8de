import { raisedText } from '../../../../../common/markdown/raisedText';

type MarkRaised = (xml: string) => string;

/** The entries of a workbook whose texts may have raised letters in them, which the spreadsheet library drops. */
export const TEXT_ENTRIES: ReadonlyMap<string, MarkRaised> = new Map([
  ['xl/sharedStrings.xml', markSharedStrings],
  ['content.xml', markOpenDocument],
]);

/** At the beginning of its cell, a raised text is the mark of a note. */
const FURTHER_RUN = /<r>(?<=<\/r>\s*<r>)[\s\S]*?<\/r>/g;
const STYLE = /<style:style\s[^<>]*style:name="([^"]+)"[^<>]*(?<!\/)>((?:(?!<\/style:style>)[\s\S])*)/g;
const FURTHER_SPAN =
  /(?<=[^>\s]|<\/text:span>)(<text:span text:style-name="([^"]+)">)([^<]+)(?=<\/text:span>)/g;

function markSharedStrings(xml: string): string {
  return xml.replace(FURTHER_RUN, (run) =>
    /<vertAlign\s+val="superscript"/.test(run)
      ? run.replace(/(<t(?:\s[^>]*)?>)([^<]+)/, (_run, tag: string, text: string) => tag + raisedText(text))
      : run,
  );
}

function markOpenDocument(xml: string): string {
  const styles = Array.from(xml.matchAll(STYLE), ([, name, looks = '']) =>
    /style:text-position="(?:super|[1-9])/.test(looks) ? name : undefined,
  );
  const raised = new Set(styles.filter((name) => name !== undefined));
  if (raised.size === 0) return xml;
  return xml.replace(FURTHER_SPAN, (span, tag: string, style: string, text: string) =>
    raised.has(style) ? tag + raisedText(text) : span,
  );
}
