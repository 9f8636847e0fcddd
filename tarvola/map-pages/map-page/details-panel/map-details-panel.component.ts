/*
 * Shows the details of the item selected on the map, and lets the user open its page or change its
 * colour. What is shown comes from `MapDetailsPanelService`, whose item type also decides where
 * both actions go.
 */
import { ChangeDetectionStrategy, Component, inject, output, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { Router } from '@angular/router';
import { ItemService } from '#web/items/item/item.service';
import { MapCoverDirective } from '#web/map/library/covers/map-cover.directive';
import { ColorPickerComponent } from '#web/shared/inputs/color-picker/color-picker.component';
import { MapDetailsPanelService } from './map-details-panel.service';

@Component({
  selector: 'quillmark-map-details-panel',
  imports: [ColorPickerComponent, MapCoverDirective, MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './map-details-panel.component.html',
  styleUrl: './map-details-panel.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MapDetailsPanelComponent {
  /**
   * Carries no value, so a listener has to look up the new colour itself.
   */
  readonly colorChanged = output();

  protected readonly panelService = inject(MapDetailsPanelService);
  private readonly itemService = inject(ItemService);
  private readonly router = inject(Router);

  /** A longer value stands below its label. */
  protected readonly longestValueBesideLabel = 25;
  protected readonly isExpanded = signal(true);

  protected goToDetails(id: number): void {
    // The type "collar" leads to "/collars". The ID travels in the navigation state and not in the
    // URL, as a list because it is a selection.
    void this.router.navigate([`/${this.panelService.selectedItemType()}s`], { state: { initialSelection: [id] } });
  }

  protected changeColor(id: number, color: string): void {
    this.itemService.updateColor(this.panelService.selectedItemType(), color, id);
    this.colorChanged.emit();
  }
}
