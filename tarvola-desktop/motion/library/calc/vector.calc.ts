import { ArrayUtil } from '../foundation/array.util';
import type { NumberList } from '../foundation/types';

export type Matrix = NumberList[];

function dot(a: NumberList, b: NumberList): number {
  let sum = 0;
  for (let i = 0; i < a.length; i++) sum += a[i] * b[i];
  return sum;
}

function mapLike<T extends NumberList>(list: T, change: (value: number, index: number) => number): T {
  const result = structuredClone(list);
  for (let i = 0; i < list.length; i++) result[i] = change(list[i], i);
  return result;
}

/** The small dense matrices of the least-squares fits, as lists of rows. */
export class VectorCalc {
  /** Stands in for a divisor of 0. */
  static readonly notZero = 1e-6;
  static readonly _scale = VectorCalc.scale;

  static add<T extends NumberList>(a: T, b: NumberList): T {
    return mapLike(a, (value, i) => value + b[i]);
  }

  static scale<T extends NumberList>(vector: T, factor: number): T {
    return mapLike(vector, (value) => value * factor);
  }

  static multiply(matrix: Matrix, vector: NumberList): Float32Array {
    return Float32Array.from(matrix, (row) => dot(row, vector));
  }

  /** The matrix times its transpose. */
  static symmetric(matrix: Matrix): Float32Array[] {
    return matrix.map((row) => VectorCalc.multiply(matrix, row));
  }

  /** Crout's decomposition. It does not pivot, which damped normal matrices do not need. */
  static luDecomposition(matrix: Matrix): { lower: Float32Array[]; upper: Float32Array[] } {
    const size = matrix.length;
    const lower = ArrayUtil.N(size, size);
    const upper = ArrayUtil.N(size, size);
    for (let i = 0; i < size; i++) {
      upper[i][i] = 1;
      for (let j = 0; j < size; j++) {
        let sum = 0;
        for (let k = 0; k < Math.min(i, j); k++) sum += lower[i][k] * upper[k][j];
        if (i >= j) lower[i][j] = matrix[i][j] - sum;
        else upper[i][j] = (matrix[i][j] - sum) / (lower[i][i] || VectorCalc.notZero);
      }
    }
    return { lower, upper };
  }

  static forwardSubstitution(lower: Matrix, values: NumberList): Float32Array {
    return VectorCalc.substitute(lower, values, ArrayUtil.index(lower.length));
  }

  static backwardSubstitution(upper: Matrix, values: NumberList): Float32Array {
    return VectorCalc.substitute(upper, values, ArrayUtil.index(upper.length).reverse());
  }

  static luSolve(matrix: Matrix, values: NumberList): number[] {
    const { lower, upper } = VectorCalc.luDecomposition(matrix);
    return [...VectorCalc.backwardSubstitution(upper, VectorCalc.forwardSubstitution(lower, values))];
  }

  /** The unknowns that are still to come are 0, so a whole row's dot product sums only the known ones. */
  private static substitute(triangle: Matrix, values: NumberList, rows: number[]): Float32Array {
    const result = new Float32Array(rows.length);
    for (const i of rows) result[i] = (values[i] - dot(triangle[i], result)) / (triangle[i][i] || VectorCalc.notZero);
    return result;
  }
}
