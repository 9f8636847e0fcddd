import { addOverlay } from './overlay';

let shield: HTMLDialogElement | undefined;
let indicator: HTMLProgressElement | undefined;

/** While a modal child is open, an empty modal dialog takes the page's input. */
export function showBlocked(isBlocked: boolean, onInput: () => void): void {
  if (!isBlocked) {
    shield?.close();
    shield?.remove();
    shield = undefined;
  } else if (!shield) {
    shield = addOverlay('dialog');
    shield.ariaLabel = 'Waiting for another window';
    shield.addEventListener('click', onInput);
    shield.addEventListener('keydown', (event) => {
      event.preventDefault();
      event.stopPropagation();
    });
    shield.showModal();
  }
}

/** A browser window has no task-bar progress, so it shows as a line along the window's top edge. */
export function showProgress(fraction: number): void {
  if (fraction < 0) {
    indicator?.remove();
    indicator = undefined;
    return;
  }
  indicator ??= addOverlay('progress');
  indicator.ariaHidden = 'true';
  if (fraction > 1) indicator.removeAttribute('value');
  else indicator.value = fraction;
}
