/** What every construct lets its caller choose: the class that styles and scripts know it by. */
export interface ClassOption {
  readonly className?: string;
}
