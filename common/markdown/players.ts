// Stands in until its readers ask `common/html`.
export * from '../html/players';
