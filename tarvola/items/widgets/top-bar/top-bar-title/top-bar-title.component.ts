import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { Translator } from '#web/shared/format/translator';

/** Names the item of a top bar. Its content, a colour picker, goes before the name. */
@Component({
  selector: 'quillmark-top-bar-title',
  templateUrl: './top-bar-title.component.html',
  styleUrl: './top-bar-title.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TopBarTitleComponent {
  /** Without it the name is the heading. */
  readonly deviceId = input<number>();
  readonly name = input<string>();

  protected readonly shortName = computed(() => Translator.trimString(this.name(), 25));
}
