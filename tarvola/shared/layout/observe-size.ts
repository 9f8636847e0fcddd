interface Owner {
  onDestroy(cleanUp: () => void): unknown;
}

/** Reports the element's content box until its owner ends; never, where sizes cannot be observed. */
export function observeSize(element: Element, owner: Owner, report: (size: DOMRectReadOnly) => void): void {
  if (typeof ResizeObserver === 'undefined') return;
  const observer = new ResizeObserver(([entry]) => report(entry.contentRect));
  observer.observe(element);
  owner.onDestroy(() => observer.disconnect());
}
