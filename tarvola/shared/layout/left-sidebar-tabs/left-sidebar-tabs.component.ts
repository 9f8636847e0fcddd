/*
 * Holds which of two tabs a collapsible sidebar shows. The inputs set the labels, the starting tab
 * and whether the second tab exists; from these and the current selection, `shownTab` and `tabs`
 * are computed. `selectTab` is the one place here that writes the selection, and it reports the
 * change through `tabChange`.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { CollapsibleSidebar } from '../collapsible-sidebar';

export type SidebarTab = 'collars' | 'animals';

/** Content goes into the slots `headerActions`, `collarsTab` and `animalsTab`. */
@Component({
  selector: 'quillmark-left-sidebar-tabs',
  imports: [MatButtonModule, MatIconModule],
  templateUrl: './left-sidebar-tabs.component.html',
  styleUrl: './left-sidebar-tabs.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LeftSidebarTabsComponent extends CollapsibleSidebar {
  readonly width = input(250);
  readonly initialTab = input<SidebarTab>('collars');
  readonly primaryTabLabel = input('Collars');
  readonly secondaryTabLabel = input('Animals');
  readonly showSecondaryTab = input(true, { transform: booleanAttribute });

  readonly tabChange = output<SidebarTab>();

  /**
   * Stays writable, yet starts again from `initialTab` when that input changes, which replaces the
   * choice made here without emitting `tabChange`.
   */
  private readonly selectedTab = linkedSignal(() => this.initialTab());

  /**
   * Hiding the second tab leaves the selection alone: with 'animals' selected this gives
   * 'collars', and 'animals' again once the tab is back.
   */
  protected readonly shownTab = computed(() => (this.showSecondaryTab() ? this.selectedTab() : 'collars'));

  protected readonly tabs = computed(() => {
    const tabs: { key: SidebarTab; label: string }[] = [
      { key: 'collars', label: this.primaryTabLabel() },
      { key: 'animals', label: this.secondaryTabLabel() },
    ];
    return this.showSecondaryTab() ? tabs : tabs.slice(0, 1);
  });

  selectTab(tab: SidebarTab): void {
    // Selecting the current tab again emits nothing.
    if (tab !== this.selectedTab()) {
      this.selectedTab.set(tab);
      this.tabChange.emit(tab);
    }
  }

  /** The Tab key passes over the tab that is not selected; the arrow keys reach it. */
  protected focusOtherTab(tabList: HTMLElement): void {
    tabList.querySelector<HTMLElement>('[role="tab"]:not(:focus)')?.focus();
  }
}
