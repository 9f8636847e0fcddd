import { ChangeDetectionStrategy, Component, computed, forwardRef, input, linkedSignal } from '@angular/core';

/** One value of a JSON tree; objects and lists can be folded. */
@Component({
  selector: 'quillmark-json-node',
  imports: [forwardRef(() => JsonNodeComponent)],
  templateUrl: './json-node.component.html',
  styleUrl: './json-node.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class JsonNodeComponent {
  readonly name = input<string>();
  readonly value = input.required<unknown>();
  /** How many levels start unfolded, counting this one. */
  readonly openLevels = input(Infinity);

  protected readonly isOpen = linkedSignal(() => this.openLevels() > 0);
  protected readonly children = computed(() => {
    const value = this.value();
    return typeof value === 'object' && value !== null ? Object.entries(value) : [];
  });

  protected readonly summary = computed(() =>
    Array.isArray(this.value()) ? `[${this.children().length}]` : `{${this.children().length}}`,
  );

  protected readonly text = computed(() => JSON.stringify(this.value()));
}
