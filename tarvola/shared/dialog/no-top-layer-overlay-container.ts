import { OverlayContainer } from '@angular/cdk/overlay';
import { Injectable } from '@angular/core';

/**
 * Keeps dialogs and notices out of the browser's top layer, so that things with a higher z-index, such as guided
 * tours, can still be drawn over them.
 */
@Injectable()
export class NoTopLayerOverlayContainer extends OverlayContainer {
  private readonly observer = new MutationObserver(() => this.leaveTopLayer());

  override ngOnDestroy(): void {
    this.observer.disconnect();
    super.ngOnDestroy();
  }

  protected override _createContainer(): void {
    super._createContainer();
    const container = this.getContainerElement();
    container.removeAttribute('popover');
    Object.assign(container.style, { position: 'fixed', inset: '0', zIndex: '1000' });
    this.observer.observe(container, { childList: true, subtree: true });
  }

  private leaveTopLayer(): void {
    for (const wrapper of this.getContainerElement().querySelectorAll('.cdk-global-overlay-wrapper[popover]')) {
      wrapper.removeAttribute('popover');
    }
  }
}
