/** Adds the "Don't show again" check box to a tour popover, which the tour library draws outside of Angular. */
export function appendNeverAgainBox(parent: HTMLElement, checked: boolean, onChange: (checked: boolean) => void): void {
  const spacer = document.createElement('div');
  spacer.className = 'tour-guide-never-div';

  const box = Object.assign(document.createElement('input'), {
    type: 'checkbox',
    id: 'tour-guide-never-checkbox',
    checked,
  });
  box.addEventListener('change', () => onChange(box.checked));

  const label = Object.assign(document.createElement('label'), { htmlFor: box.id, textContent: "Don't show again" });
  parent.append(spacer, box, label);
}
