import { type Embedding, LEGACY_MODEL, type StoredVector } from '../../dao/memories/rows';
import { blobToVector, jsonToVector } from '../../dao/memories/vectorBlob';

export function cosineSimilarity(a: ArrayLike<number>, b: ArrayLike<number>): number {
  let product = 0;
  let squaresOfA = 0;
  let squaresOfB = 0;
  for (let index = 0; index < a.length; index++) {
    const ofA = a[index] ?? 0;
    const ofB = b[index] ?? 0;
    product += ofA * ofB;
    squaresOfA += ofA * ofA;
    squaresOfB += ofB * ofB;
  }
  const lengths = Math.sqrt(squaresOfA) * Math.sqrt(squaresOfB);
  return lengths > 0 ? product / lengths : 0;
}

/** The cosine, or 0 when the row has no vector of the same model: those of two models say nothing of each other. */
export function similarityTo({ model, vector }: Embedding, row: StoredVector): number {
  if ((row.embedding_model ?? LEGACY_MODEL) !== model) return 0;
  const stored = row.embedding_blob ? blobToVector(row.embedding_blob) : jsonToVector(row.embedding ?? '');
  return stored ? cosineSimilarity(vector, stored) : 0;
}
