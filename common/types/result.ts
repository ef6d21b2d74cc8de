/** The answer of most services: a failure is a value, with a message for the user. */
export type ResultEnvelope<Data = undefined> =
  | { readonly success: true; readonly data?: Data; readonly message?: string }
  | { readonly success: false; readonly error: string; readonly code?: string };

/** The failing half of a result envelope, for answers whose successful half has fields of its own. */
export type Failure = Extract<ResultEnvelope, { readonly success: false }>;

/** Whether something happened. An error stands here only when there is more to say than that it did not. */
export interface Acknowledgement {
  readonly success: boolean;
  readonly error?: string;
}

/** The answer of channels whose failures fail the whole request. */
export interface Done {
  readonly success: true;
}

/** An envelope whose success carries these fields. */
export type ResultWith<Fields> = ({ readonly success: true } & Fields) | Failure;

/** Where nothing was there to change, the failure carries `data` and no message. */
export type AttemptAnswer<Data> =
  | { readonly success: true; readonly data: Data }
  | { readonly success: false; readonly data?: Data; readonly error?: string };
