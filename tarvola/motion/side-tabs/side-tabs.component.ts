import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatTabsModule } from '@angular/material/tabs';
import { MatTooltipModule } from '@angular/material/tooltip';

export interface SideTab<Label extends string> {
  label: Label;
  /** Disables the tab, and is its tooltip. */
  disabledReason?: string;
  /** Shown with a spinner beside the label. */
  busyNote?: string;
}

/** A tab bar over the projected view. Tabs go by label, so the open one stays open when others come and go. */
@Component({
  selector: 'desktop-side-tabs',
  imports: [MatProgressSpinnerModule, MatTabsModule, MatTooltipModule],
  templateUrl: './side-tabs.component.html',
  styleUrl: './side-tabs.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SideTabsComponent<Label extends string> {
  readonly tabs = input.required<readonly SideTab<Label>[]>();
  readonly active = model.required<Label>();

  protected open({ label, disabledReason }: SideTab<Label>): void {
    if (!disabledReason) this.active.set(label);
  }
}
