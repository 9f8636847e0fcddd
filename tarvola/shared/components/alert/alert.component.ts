/*
 * Turns an alert's type into its look: an icon, a CSS state class and an ARIA role. An error, the
 * default, gets `state-danger` and the role `alert`, which screen readers announce at once; the
 * other types get the politer `status`.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';

/**
 * `AlertType` is derived from these keys, so a new entry here is at once a valid type.
 */
const alertLooks = {
  error: { icon: 'error', state: 'danger' },
  warning: { icon: 'warning', state: 'warning' },
  success: { icon: 'check_circle', state: 'success' },
  info: { icon: 'info', state: 'info' },
  inactive: { icon: 'do_not_disturb_on', state: 'neutral' },
};

export type AlertType = keyof typeof alertLooks;

@Component({
  selector: 'quillmark-alert',
  imports: [MatIconModule],
  templateUrl: './alert.component.html',
  styleUrl: './alert.component.scss',
  host: { '[class]': '"state-" + look().state', '[attr.role]': 'type() === "error" ? "alert" : "status"' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AlertComponent {
  readonly type = input<AlertType>('error');

  protected readonly look = computed(() => alertLooks[this.type()]);
}
