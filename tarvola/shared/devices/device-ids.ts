export function isTrapDeviceId(id: number): boolean {
  return (id >= 60_000 && id < 70_000) || id === 1_000_002 || id === 1_000_402;
}

/** The ids in a typed list such as "1-3, 7". A range of more than `limit` ids is taken for a typing error and skipped. */
export function parseDeviceIdList(text: string, limit = 5000): number[] {
  return [...text.matchAll(/(\d+)(?:\s*-\s*(\d+))?/g)].flatMap(([, first, last]) => {
    const ends = [Number(first), Number(last ?? first)];
    const lowest = Math.min(...ends);
    const count = Math.max(...ends) - lowest + 1;
    if (!ends.every(Number.isSafeInteger) || count > limit) return [];
    return Array.from({ length: count }, (_, index) => lowest + index);
  });
}
