/** Names one or several items inside a sentence. */
export const describeItems = {
  collars(ids: readonly number[], mostListed = Infinity): string {
    if (ids.length === 1) return `collar ID ${ids[0]}`;
    // With a limit of 10, twelve ids become the first ten and '...', while the count in front
    // still says 12.
    const listed = ids.length > mostListed ? [...ids.slice(0, mostListed), '...'] : ids;
    return `${ids.length} collars (IDs: ${listed.join(', ')})`;
  },

  animals(names: readonly string[]): string {
    return names.length === 1 ? `animal ${names[0]}` : `${names.length} animals (${names.join(', ')})`;
  },
};
