/** The library's build without generated code, which the pages' content security policy forbids. It brings no types. */
declare module 'msgpackr/index-no-eval' {
  export class Packr {
    constructor(options: { useRecords: boolean; moreTypes: boolean; copyBuffers: boolean });
    pack(value: unknown): Uint8Array<ArrayBuffer>;
    unpack<Value>(bytes: Uint8Array): Value;
    /** Called for each function in a value; its answer is packed instead. */
    writeFunction?(value: unknown): unknown;
  }
}
