/*
 * Shows the grouped schedules as sections and rules that can be opened and closed. The devices are
 * turned into groups once, and the show mode then filters those groups for display. What is open
 * is kept as lists of keys taken from the unfiltered groups, so changing the mode leaves it alone.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  type WritableSignal,
} from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { gridColumnsTemplate } from '#web/shared/devices/grid-columns-template';
import { keepRows, ScheduleCompareService } from '../schedule-compare.service';
import { type ComparedDevice, MISSING_VALUE } from '../schedule-groups';

/** The schedules of several devices side by side, in collapsible sections. `--differing-row-color` paints the differences. */
@Component({
  selector: 'rc-schedule-compare',
  imports: [MatIconModule, NgTemplateOutlet],
  host: { '[class.scrolling]': '!hideScroll()', '[style.--columns]': 'columns()' },
  templateUrl: './schedule-compare.component.html',
  styleUrl: './schedule-compare.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleCompareComponent {
  private readonly scheduleCompare = inject(ScheduleCompareService);

  readonly collars = input<readonly ComparedDevice[]>([]);
  readonly showMode = input<'all' | 'differences'>('all');
  readonly shouldInitiallyExpanded = input(false, { transform: booleanAttribute });
  readonly columnWidth = input('180px');
  readonly columnWidthByDeviceCount = input<Readonly<Record<number, string | undefined>> | null>();
  readonly hideHeaders = input(false, { transform: booleanAttribute });
  readonly hideScroll = input(false, { transform: booleanAttribute });

  protected readonly missingValue = MISSING_VALUE;
  protected readonly columns = computed(() =>
    gridColumnsTemplate(this.collars().length, this.columnWidth(), this.columnWidthByDeviceCount()),
  );

  /**
   * Labels such as "Rule 1" recur in every type, so each rule gets a key with its type, such as
   * "GPS::0". The position is counted after empty rules have been dropped.
   */
  private readonly groups = computed(() =>
    this.scheduleCompare.buildScheduleTypeGroups(this.collars()).map((group) => ({
      ...group,
      rules: group.rules.map((rule, position) => ({ ...rule, key: `${group.scheduleType}::${position}` })),
    })),
  );
  /**
   * A section of which no row is left disappears, as when its schedules are equal and only
   * differences are shown.
   */
  protected readonly shownGroups = computed(() =>
    this.groups()
      .map((group) => ({ ...group, rules: keepRows(group.rules, (row) => this.showMode() === 'all' || row.hasDiff) }))
      .filter(({ rules }) => rules.length > 0),
  );

  /**
   * Sections are keyed by schedule type and rules by their own key, so the two lists open and
   * close independently.
   */
  protected readonly openSections = this.openKeys(() => this.groups().map(({ scheduleType }) => scheduleType));
  protected readonly openRules = this.openKeys(() => this.groups().flatMap(({ rules }) => rules.map(({ key }) => key)));

  protected toggle(open: WritableSignal<string[]>, key: string): void {
    // Builds a new array each time, since a signal that is given the same array back does not
    // notify its readers.
    open.update((keys) => (keys.includes(key) ? keys.filter((other) => other !== key) : [...keys, key]));
  }

  /** What the user has open survives a change of the devices; with nothing open, it starts afresh. */
  private openKeys(allKeys: () => string[]): WritableSignal<string[]> {
    // A linked signal can be written by toggle and is still recomputed when the groups change.
    return linkedSignal<string[], string[]>({
      source: allKeys,
      computation: (keys, previous) => {
        // An empty list has length 0 and falls through, so after closing everything the user gets
        // the defaults again, but only at the next recomputation.
        if (previous?.value.length) return previous.value;
        // By default only the first key is open.
        return this.shouldInitiallyExpanded() ? keys : keys.slice(0, 1);
      },
    });
  }
}
