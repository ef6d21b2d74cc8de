/*
 * Brings both ways of writing chart data into one form: labels, and series with one number for
 * each label. The drawing code relies on that, as it looks values up by the position of their
 * category. Anything incomplete or not a number throws here, before measuring starts.
 */
import { CANVAS_DESIGN_TOKENS } from '../../elements/designTokens';
import { asText, Props } from '../../tree/Props';
import { requireNumber } from '../data/numbers';

export interface ChartData {
  readonly labels: readonly string[];
  readonly series: readonly Series[];
}

interface Series {
  readonly name: string;
  /** Empty where the palette decides, here and on an item. */
  readonly color: string;
  /** One for each label. */
  readonly items: readonly { readonly value: number; readonly color: string }[];
}

/** From `data`, or from `labels` with `series`. Errors name the entry, counted from 0. */
export function readChartData(props: Props): ChartData {
  // `data` wins if both forms are given. An empty list also goes this way and gets its own error.
  if (Array.isArray(props.get('data'))) return readSingleSeries(props);
  if (Array.isArray(props.get('series')) && Array.isArray(props.get('labels'))) return readManySeries(props);
  throw new Error('chart 需要 data，或 labels + series');
}

export function paletteColor(position: number): string {
  const { depthPalette } = CANVAS_DESIGN_TOKENS;
  // Positions past the end of the palette start again from its first colour.
  return (depthPalette[position % depthPalette.length] ?? depthPalette[0]).stroke;
}

function readSingleSeries(props: Props): ChartData {
  const entries = props.list('data').map((entry) => new Props(entry));
  if (entries.length === 0) throw new Error('chart.data 不能为空');
  const items = entries.map((entry, index) => ({
    value: requireNumber(entry.get('value'), `chart.data[${index}].value`),
    color: ownColor(entry),
  }));
  // The series has no colour of its own, so that a donut can fall through to a different palette
  // colour for each slice.
  return {
    labels: entries.map((entry) => entry.text('label')),
    series: [{ name: props.text('name'), color: '', items }],
  };
}

function readManySeries(props: Props): ChartData {
  const labels = props.list('labels').map(asText);
  const entries = props.list('series').map((entry) => new Props(entry));
  if (labels.length === 0 || entries.length === 0) throw new Error('chart.labels / chart.series 不能为空');
  const series = entries.map((entry, index) => {
    const field = `chart.series[${index}].values`;
    const items = entry
      .list('values')
      .map((value, at) => ({ value: requireNumber(value, `${field}[${at}]`), color: '' }));
    // A series without `values` reads as an empty list and is refused here too, since there is at
    // least one label.
    if (items.length !== labels.length) throw new Error(`${field} 数量必须与 labels 一致`);
    return { name: entry.text('name'), color: ownColor(entry), items };
  });
  return { labels, series };
}

function ownColor(entry: Props): string {
  // A written colour beats the tone. With neither, the empty text lets the next choice apply.
  return entry.text('color') || (entry.tone()?.stroke ?? '');
}
