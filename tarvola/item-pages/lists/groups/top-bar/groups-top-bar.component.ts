/*
 * Offers the way between the three kinds of groups, with a route worked out for each from its
 * type. The current kind comes from the parent, and the window's narrowness from the mobile
 * service.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { RouterLink } from '@angular/router';
import type { GroupTarget } from '#common/channel/item-help-generic';
import { MobileService } from '#web/core/services/mobile.service';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';

/**
 * The const assertion keeps each type as a literal instead of a plain string, so the compiler can
 * check it where a group kind is wanted.
 */
const kinds = [
  { type: 'collarGroup', label: 'Collar Groups', text: 'Collars', svgIcon: 'circle-notch', icon: '' },
  { type: 'animalGroup', label: 'Animal Groups', text: 'Animals', svgIcon: '', icon: 'pets' },
  { type: 'trapGroup', label: 'Trap Groups', text: 'Traps', svgIcon: '', icon: 'event' },
] as const;

@Component({
  selector: 'quillmark-groups-top-bar',
  imports: [MatButtonModule, MatIconModule, MatTooltipModule, RouterLink],
  templateUrl: './groups-top-bar.component.html',
  styles: ':host { display: flex; justify-content: flex-end; gap: 4px; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GroupsTopBarComponent {
  readonly type = input.required<GroupTarget>();

  protected readonly isNarrow = inject(MobileService).isOn;
  /**
   * The routes are worked out once per component. Each entry is copied, so the shared constant
   * stays as it is.
   */
  protected readonly kinds = kinds.map((kind) => ({ ...kind, route: ItemTypeHelper.toRoute(kind.type) }));
}
