/** What a file calls itself, and how that is shown. */
const KINDS = [
  { kind: 'html', label: '网页', extensions: ['html', 'htm', 'xhtml'] },
  { kind: 'mht', label: '网页（单文件）', extensions: ['mht', 'mhtml'] },
  { kind: 'docx', label: 'Word 文档', extensions: ['docx', 'docm', 'dotx'] },
  { kind: 'doc', label: 'Word 97-2003 文档', extensions: ['doc', 'dot'] },
  { kind: 'wps', label: 'WPS 文字', extensions: ['wps', 'wpt'] },
  { kind: 'xlsx', label: 'Excel 表格', extensions: ['xlsx', 'xlsm'] },
  { kind: 'xls', label: 'Excel 97-2003 表格', extensions: ['xls'] },
  { kind: 'et', label: 'WPS 表格', extensions: ['et', 'ett'] },
  { kind: 'ods', label: 'OpenDocument 表格', extensions: ['ods'] },
  { kind: 'csv', label: 'CSV 表格', extensions: ['csv', 'tsv'] },
  { kind: 'pptx', label: 'PowerPoint 演示', extensions: ['pptx', 'ppsx'] },
  { kind: 'ppt', label: 'PowerPoint 97-2003 演示', extensions: ['ppt', 'pps'] },
  { kind: 'dps', label: 'WPS 演示', extensions: ['dps', 'dpt'] },
  { kind: 'odt', label: 'OpenDocument 文本', extensions: ['odt'] },
  { kind: 'odp', label: 'OpenDocument 演示', extensions: ['odp'] },
  { kind: 'pdf', label: 'PDF', extensions: ['pdf'] },
  { kind: 'rtf', label: 'RTF 文档', extensions: ['rtf'] },
  { kind: 'epub', label: 'EPUB 电子书', extensions: ['epub'] },
] as const;

/** By extension with its dot. */
export const EXT_KIND: ReadonlyMap<string, string> = new Map(
  KINDS.flatMap(({ kind, extensions }) => extensions.map((extension) => [`.${extension}`, kind] as const)),
);

/** Without dots. */
export const DOCUMENT_EXTENSIONS: readonly string[] = KINDS.flatMap(({ extensions }) => extensions);

/**
 * Keyed by kind, not by extension, so a file name goes through EXT_KIND first: `.docm` gives
 * `docx`, and that gives `Word 文档`. The extensions of one row share its kind and with it the
 * label. Each kind must stand in one row only, since a Map keeps the last of two equal keys and
 * the first label would be lost without an error. A kind that is not listed gives undefined, so a
 * new format needs its row here before it has a label.
 */
export const SOURCE_LABELS: ReadonlyMap<string, string> = new Map(
  KINDS.map(({ kind, label }) => [kind, label]),
);
