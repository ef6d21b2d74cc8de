import proto from 'onnx-proto';

const { ModelProto, TensorProto } = proto.onnx;
export const { FLOAT, INT64 } = TensorProto.DataType;

/** The files of one model, by their paths in the hub. */
export type TestModel = Readonly<Record<string, Uint8Array | string>>;

export function encodeGraph(graph: proto.onnx.IGraphProto): Uint8Array {
  const model = { irVersion: 8, opsetImport: [{ version: 14 }], graph: { name: 'test', ...graph } };
  return ModelProto.encode(model).finish();
}

/** An input or output. A size that is a name is free. */
export function port(name: string, elemType: number, ...sizes: (number | string)[]) {
  const dim = sizes.map((size) => (typeof size === 'string' ? { dimParam: size } : { dimValue: size }));
  return { name, type: { tensorType: { elemType, shape: { dim } } } };
}

export function table(name: string, rows: readonly Float32Array[]): proto.onnx.ITensorProto {
  const rawData = Buffer.concat(rows.map((row) => new Uint8Array(row.buffer)));
  return { name, dataType: FLOAT, dims: [rows.length, rows[0]?.length ?? 0], rawData };
}

export function specialToken(content: string, id: number) {
  return { id, content, special: true, single_word: false, lstrip: false, rstrip: false, normalized: false };
}
