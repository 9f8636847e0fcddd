// The tables name a parameter by the end of its catalogue id: three digits for the two common stems, four for the rest.

const otherIds = [
  '6343dc24e54f334c3f5c3d04',
  '6343dc24e54f334c3f5c3d06',
  '6343dc24e54f334c3f5c3d07',
  '6343dc24e54f334c3f5c3d08',
  '6343dc24e54f334c3f5c3d09',
  '6343dc24e54f334c3f5c3d0a',
  '63f4ef8facebc840f1d3fc9b',
  '64199708d9b2a849452a6b36',
  '64199708d9b2a849452a6b37',
  '6823151669ac000eb4f0eea3',
  '686e8da2e2bff60af5d6fc3a',
  '686e91b3e2bff60af5d6fc42',
  '686e92e1e2bff60af5d6fc46',
  '686e937ae2bff60af5d6fc4a',
  '686e9923e2bff60af5d6fc4e',
];

/** Where a device departs from the ascending order: these ids follow that one. */
const followers: Record<string, string> = {
  d27: 'fc3a fc42 fc46 fc4a',
  d56: 'd72',
  d5e: 'd73-d76',
  d63: 'd6f',
  d69: 'd70',
  d6e: 'd71',
  db5: 'fc4e',
};

export function catalogueId(id: string): string {
  const other = id.length === 4 && otherIds.find((candidate) => candidate.endsWith(id));
  return other || `${id < 'cef' ? '62a0532567a4b86f63c16' : '62a0532667a4b86f63c16'}${id}`;
}

/** "c8f c94-c96" holds four ids. */
export function idList(text: string): string[] {
  return text.split(' ').flatMap((part) => {
    const [first, last = first] = part.split('-').map((id) => parseInt(id, 16));
    return Array.from({ length: last - first + 1 }, (_, step) => (first + step).toString(16));
  });
}

export function without(ids: readonly string[], others: string): string[] {
  const excluded = idList(others);
  return ids.filter((id) => !excluded.includes(id));
}

/** The order in which an Orbeth Alder reports its parameters. */
export function inDeviceOrder(ids: readonly string[]): string[] {
  const placeOf = (id: string) => {
    const leader = Object.keys(followers).find((key) => idList(followers[key]).includes(id));
    return leader ? `${leader} ${id}` : id;
  };
  return ids.toSorted((one, other) => (placeOf(one) < placeOf(other) ? -1 : 1));
}
