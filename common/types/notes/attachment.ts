export interface StoredAttachment {
  /** `attachments/<file>`. The name follows from the content: the same bytes are stored once. */
  readonly relativePath: string;
  readonly displayName: string;
}

/** An image that the user picked and that was copied to the notes' images. */
export interface PickedImage {
  /** `images/<file>`. */
  readonly imagePath: string;
  readonly fileName: string;
}
