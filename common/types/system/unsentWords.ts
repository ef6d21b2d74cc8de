/** Words in an item of local storage that stand nowhere else yet. */
export interface UnsentWords {
  /** The item's name. */
  readonly key: string;
  /** Empty once they were sent or deleted. */
  readonly text: string;
  /** When they were typed, in milliseconds. The later ones count. */
  readonly at: number;
}
