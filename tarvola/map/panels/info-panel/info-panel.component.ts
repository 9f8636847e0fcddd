import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

/** A page's help text, as HTML. */
@Component({
  selector: 'bm-info-panel',
  template: '<div [innerHTML]="text()"></div>',
  styleUrl: './info-panel.component.scss',
  host: {
    class: 'surface',
    role: 'button',
    tabindex: '0',
    '(click)': 'onInfoClick()',
    '(keydown.enter)': 'onInfoClick()',
    '(keydown.space)': 'onInfoClick(); $event.preventDefault()',
  },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InfoPanelComponent {
  readonly text = input<string>();

  readonly closed = output();

  /** The click that ends the selecting of text leaves the panel open. */
  protected onInfoClick(): void {
    if (!getSelection()?.toString()) this.closed.emit();
  }
}
