/*
 * Lets the user pick a feature service from search results or type its address, and previews its
 * layers before they are added. Both ways lead to a delayed resolve whose answer fills the
 * preview, and the preview is what the dialog closes with. The pending object ties an answer to
 * the request that asked for it: whatever changes the source replaces or clears that object, and a
 * late answer is then ignored. Searching or switching the mode also clears the selection and the
 * failure shown.
 */
import { ChangeDetectionStrategy, Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatRadioModule } from '@angular/material/radio';
import { MatTooltipModule } from '@angular/material/tooltip';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { EsriAuthService } from '../../auth/esri-auth.service';
import { EsriPortalService } from '../../portal/esri-portal.service';
import { EsriAuthRequiredError, type PortalSearchResult, type ResolvedFeatureLayer } from '../../portal/portal-types';
import { EsriLayerInfoDialogComponent } from '../layer-info/esri-layer-info-dialog.component';

type Mode = 'search' | 'url';

const previewDelayMs = 500;

/** Finds a feature service by a search or by its address, and closes with its layers. */
@Component({
  selector: 'quillmark-esri-add-feature-layer-dialog',
  imports: [
    CardComponent,
    DialogActionsComponent,
    MatButtonModule,
    MatButtonToggleModule,
    MatIconModule,
    MatInputModule,
    MatRadioModule,
    MatTooltipModule,
  ],
  templateUrl: './esri-add-feature-layer-dialog.component.html',
  styleUrl: './esri-add-feature-layer-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EsriAddFeatureLayerDialogComponent extends DialogContent<undefined, ResolvedFeatureLayer[]> {
  private readonly portal = inject(EsriPortalService);
  private readonly auth = inject(EsriAuthService);
  private readonly dialogService = inject(DialogService);

  protected readonly mode = signal<Mode>('search');
  protected readonly query = signal('');
  protected readonly address = signal('');
  protected readonly results = signal<PortalSearchResult[]>([]);
  protected readonly selectedUrl = signal('');
  protected readonly isSearching = signal(false);
  protected readonly isResolving = signal(false);
  protected readonly failure = signal<{ text: string; needsSignIn: boolean } | undefined>(undefined);
  /** Always that of the current source: it is emptied whenever the source changes. */
  protected readonly preview = signal<ResolvedFeatureLayer[]>([]);
  protected readonly canAdd = computed(() => this.preview().length > 0);

  /** The preview that is waiting or being resolved. */
  private pending?: { timer: ReturnType<typeof setTimeout> };

  constructor() {
    super();
    // Stops a waiting timer when the dialog goes, and makes an answer still under way count as
    // outdated.
    inject(DestroyRef).onDestroy(() => this.clearPreview());
  }

  protected setMode(mode: Mode): void {
    this.mode.set(mode);
    this.startOver();
  }

  protected select(url: string): void {
    this.selectedUrl.set(url);
    // A click on a result waits for the same delay as typing, so quick changes of selection
    // resolve just the last one.
    this.schedulePreview(url.trim());
  }

  protected editAddress(address: string): void {
    this.address.set(address);
    this.schedulePreview(address.trim());
  }

  protected async search(): Promise<void> {
    const query = this.query().trim();
    // A blank query or a search still running makes this call do nothing.
    if (!query || this.isSearching()) return;
    this.isSearching.set(true);
    // Clears the old selection and its preview at once, so that layers from the earlier results
    // cannot be added during the search.
    this.startOver();
    try {
      this.results.set(await this.portal.search(query));
    } catch (error) {
      this.results.set([]);
      this.showFailure(error);
    }
    this.isSearching.set(false);
  }

  protected add(): void {
    if (this.canAdd()) this.close(this.preview());
  }

  protected signIn(): void {
    // Closes without a result, so the caller gets no layers, and then starts the sign-in.
    this.close();
    this.auth.login();
  }

  protected showInfo(): void {
    this.dialogService.open(EsriLayerInfoDialogComponent, { data: this.preview() });
  }

  private schedulePreview(source: string): void {
    this.clearPreview();
    // Each keystroke restarts the wait, so an address is resolved after 500 ms without a change.
    // An empty source just leaves the preview cleared.
    if (source) this.pending = { timer: setTimeout(() => void this.resolve(source), previewDelayMs) };
  }

  private async resolve(source: string): Promise<void> {
    // Remembers which request this is. The object stays in place after its timer has fired, so it
    // still identifies the request while the portal answers.
    const { pending } = this;
    this.isResolving.set(true);
    this.failure.set(undefined);
    // allSettled turns a rejection into a value, so a single check below discards outdated answers
    // and outdated failures alike.
    const [outcome] = await Promise.allSettled([this.portal.resolve(source)]);
    // The source has changed meanwhile. The busy flag is left alone too, since it may by now
    // belong to a newer request.
    if (this.pending !== pending) return;
    if (outcome.status === 'fulfilled') this.preview.set(outcome.value);
    else this.showFailure(outcome.reason);
    this.isResolving.set(false);
  }

  private showFailure(error: unknown): void {
    // Anything that is not an Error, or has an empty message, gets the general text. The sign-in
    // flag depends on the error's class, not on its wording.
    this.failure.set({
      text: (error instanceof Error && error.message) || 'Failed to load the feature layer',
      needsSignIn: error instanceof EsriAuthRequiredError,
    });
  }

  private startOver(): void {
    this.failure.set(undefined);
    this.selectedUrl.set('');
    this.clearPreview();
  }

  private clearPreview(): void {
    // Clearing a timer that has already fired does nothing; in that case, emptying pending is what
    // drops the answer.
    clearTimeout(this.pending?.timer);
    this.pending = undefined;
    this.preview.set([]);
    this.isResolving.set(false);
  }
}
