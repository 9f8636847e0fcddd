/** The file of a file input's change event. Clears the input, so that the same file can be chosen again. */
export function takeChosenFile({ target }: Event): File | undefined {
  if (!(target instanceof HTMLInputElement)) return undefined;
  const file = target.files?.[0];
  target.value = '';
  return file;
}
