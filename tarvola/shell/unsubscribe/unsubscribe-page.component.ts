/*
 * Reads the token from the query string once and has the service decode it, which gives either a
 * payload to confirm or an outcome straight away. With a payload, `unsubscribe` sends the token
 * and the chosen scope, and the answer becomes the outcome. The decoded payload serves only the
 * guard and the texts; the request carries the token itself. The fields from `token` to `outcome`
 * build on each other, so their order counts.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { ActivatedRoute } from '@angular/router';
import { AlertComponent, type AlertType } from '#web/shared/components/alert/alert.component';
import { CardComponent } from '#web/shared/components/card/card.component';
import { type UnsubscribeFailure, type UnsubscribeScope, UnsubscribeService } from './unsubscribe.service';

interface Outcome {
  type: AlertType;
  text: string;
}

const failures: Record<UnsubscribeFailure, Outcome> = {
  invalid: { type: 'error', text: 'This unsubscribe link is invalid.' },
  expired: { type: 'warning', text: 'This unsubscribe link has expired.' },
  disabled: { type: 'warning', text: 'Unsubscribing is temporarily unavailable. Please try again later.' },
  unknown: { type: 'error', text: 'Something went wrong. Please try again.' },
};

/**
 * A valid token maps to undefined, which leaves the outcome open until the backend has answered.
 */
const outcomeOfToken = { valid: undefined, 'invalid-token': failures.invalid, expired: failures.expired };

/** The public page behind the link in every notification e-mail. */
@Component({
  selector: 'quillmark-unsubscribe-page',
  imports: [AlertComponent, CardComponent, MatButtonModule, MatProgressSpinnerModule],
  templateUrl: './unsubscribe-page.component.html',
  styleUrl: './unsubscribe-page.component.scss',
  host: { role: 'main' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UnsubscribePageComponent {
  private readonly service = inject(UnsubscribeService);
  /** Tokens hold no blanks: each was an unescaped "+" in the address. */
  private readonly token = (inject(ActivatedRoute).snapshot.queryParamMap.get('token') ?? '').replaceAll(' ', '+');
  private readonly evaluation = this.service.evaluateToken(this.token);

  protected readonly payload = this.evaluation.status === 'valid' ? this.evaluation.payload : undefined;
  protected readonly isSubmitting = signal(false);
  /** Final, once there is one. */
  protected readonly outcome = signal<Outcome | undefined>(outcomeOfToken[this.evaluation.status]);

  protected unsubscribe(scope: UnsubscribeScope): void {
    // Without a valid payload there is nothing to send, and a second click while the request runs
    // is dropped.
    if (!this.payload || this.isSubmitting()) return;
    // For scope COLLAR and the device "12" the text ends in "for device 12"; for ALL it names no
    // device.
    const device = scope === 'COLLAR' ? ` for device ${this.payload.collar}` : '';
    const text = `${this.payload.rv} will no longer receive TARVOLA notification emails${device}.`;

    this.isSubmitting.set(true);
    this.service
      .unsubscribe(this.token, scope)
      .subscribe((result) =>
        this.outcome.set(result.status === 'ok' ? { type: 'success', text } : failures[result.reason]),
      );
  }
}
