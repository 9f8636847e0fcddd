/*
 * Turns the tick of a single option into the complete new list of selected keys and emits it;
 * `selectedKeys` itself changes only when the host passes that list back in.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatTooltipModule } from '@angular/material/tooltip';
import { CardComponent } from '#web/shared/components/card/card.component';

export interface CompareOption {
  key: string;
  label: string;
  color: string;
  tooltip?: string;
}

/** Chooses further animals to show. The host owns the selection. */
@Component({
  selector: 'bm-nearby-animals',
  imports: [CardComponent, MatCheckboxModule, MatTooltipModule],
  templateUrl: './nearby-animals.component.html',
  styleUrl: './nearby-animals.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NearbyAnimalsComponent {
  readonly options = input.required<readonly CompareOption[]>();
  readonly selectedKeys = input.required<readonly string[]>();

  readonly selectionChanged = output<string[]>();
  readonly closed = output();

  protected onCompareOptionToggle(key: string, checked: boolean): void {
    const keys = this.selectedKeys();
    // A `Set` keeps the first of equal entries, so ticking b in [a, b] gives [a, b] and no
    // duplicate. Both branches build a new array and leave the host's own unchanged.
    this.selectionChanged.emit(checked ? [...new Set([...keys, key])] : keys.filter((other) => other !== key));
  }
}
