export interface DialogSize {
  width: string;
  height: string;
  maxHeight?: string;
}

export const wideDialogConfig: DialogSize = { width: '50rem', height: 'auto', maxHeight: '85vh' };
export const widerDialogConfig: DialogSize = { width: '100rem', height: 'fit-content' };
export const widerTallDialogConfig: DialogSize = { width: '100rem', height: '98dvh', maxHeight: '98dvh' };
export const fullScreenDialogConfig: DialogSize = { width: '100vw', height: '100vh', maxHeight: '100vh' };

/** The box that gives a dialog its size. */
export function dialogPaneOf(content: HTMLElement): HTMLElement | null {
  return content.closest('.cdk-overlay-pane');
}

/** Resizes the dialog around an element. The limits that dragging an edge has left behind are lifted. */
export function resizeDialog(content: HTMLElement, { width, height, maxHeight = '' }: DialogSize): void {
  const pane = dialogPaneOf(content);
  if (pane) Object.assign(pane.style, { width, height, maxWidth: '100vw', maxHeight });
}
