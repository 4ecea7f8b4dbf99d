/** A sorted list that remembers where each element stood before. */
export class Permutation<T> {
  readonly sorted: T[];
  /** For each position in `sorted`, the position in the original list. */
  readonly permutation: number[];

  constructor(sorted: T[], permutation: number[]) {
    this.sorted = sorted;
    this.permutation = permutation;
  }

  static fromFunction<T>(list: T[], compare: (a: T, b: T) => number): Permutation<T> {
    const permutation = list.map((_, position) => position).sort((a, b) => compare(list[a]!, list[b]!));
    return new Permutation(
      permutation.map((position) => list[position]!),
      permutation,
    );
  }

  forEach(visit: (original: number, position: number) => void): void {
    this.permutation.forEach(visit);
  }

  map<U>(convert: (element: T) => U): Permutation<U> {
    return new Permutation(
      this.sorted.map((element) => convert(element)),
      this.permutation,
    );
  }
}
