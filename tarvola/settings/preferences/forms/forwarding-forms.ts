/*
 * Keeps what the user types for the two forwarding targets apart from what the services hold.
 * Effects copy a service's value into its field as long as that field is not dirty. The apply
 * methods mark a field pristine and hand its value to the service, after which the effects may
 * overwrite it again. Each target also has an edit-mode signal: the one for the name lives here,
 * the one for the address in EsriService.
 */
import { effect, inject, Injectable, signal, untracked } from '@angular/core';
import { type AbstractControl, FormControl, type ValidationErrors, Validators } from '@angular/forms';
import { environment } from '#web/core/environment/environment';
import { MovebankService } from '#web/items/movebank/movebank.service';
import { EsriService } from '#web/map/esri/esri.service';

/**
 * The first host label is skipped and the rest captured: a host of the form a.b.c gives the domain
 * b.c. The path needs at least two segments before 'receiver' and exactly one after it.
 */
const receiverAddress = /^https:\/\/[a-z\d-]+\.(?<domain>[^/]+)(\/[^/\s]+){2,}\/receiver\/[^/\s]+$/;

/**
 * An empty value is valid, because the address is optional. Both sides are compared in lower case,
 * and the pattern itself knows only lower-case letters.
 */
export function esriUrlValidator({ value }: AbstractControl<string>): ValidationErrors | null {
  const domain = receiverAddress.exec(value.toLowerCase())?.groups?.['domain'];
  return !value || domain === environment.arcgisOnlineDomain.toLowerCase() ? null : { invalidEsriUrl: true };
}

/**
 * The edits of the Movebank name and the ArcGIS receiver address. The page provides it, so they outlast a tab change. What
 * arrives while one is typed does not replace it.
 */
@Injectable()
export class ForwardingForms {
  private readonly movebank = inject(MovebankService);
  private readonly esri = inject(EsriService);

  readonly username = new FormControl('', { nonNullable: true, validators: Validators.required });
  readonly esriUrl = new FormControl('', { nonNullable: true, validators: esriUrlValidator });
  readonly editMovebankUsername = signal(false);

  constructor() {
    // Fires on reset() as well as on typing, so code that fills the field has to set the signal
    // afterwards.
    this.username.valueChanges.subscribe(() => this.editMovebankUsername.set(true));
    // Tracks the service's name alone, since dirty is not a signal. With no name stored, the field
    // opens for editing.
    effect(() => {
      const username = this.movebank.username();
      if (!this.username.dirty) untracked(() => this.showUsername(username, !username));
    });
    effect(() => {
      // Read before the branch, so the effect stays subscribed to the address even while the field
      // is dirty.
      const url = this.esri.url();
      if (this.esriUrl.dirty) this.esri.isUrlInputFieldInEditMode.set(true);
      else this.esriUrl.reset(url ?? '');
    });
  }

  /**
   * Drops both edits and shows what the services hold, then loads the address again. The name
   * leaves edit mode even if it is empty, while the address stays in it as long as none is stored.
   */
  reset(): void {
    this.showUsername(this.movebank.username(), false);
    this.esriUrl.reset(this.esri.url() ?? '');
    this.esri.isUrlInputFieldInEditMode.set(!this.esri.url());
    this.esri.load();
  }

  applyMovebankUsernameChange(): void {
    if (!this.editMovebankUsername() || !this.username.value) return;
    // Lets the effect show the name that the service reports next.
    this.username.markAsPristine();
    this.movebank.setUsername(this.username.value);
    this.editMovebankUsername.set(false);
  }

  /** An emptied field deletes nothing; only the delete button does. */
  applyEsriUrlChange(): void {
    // Touching the field makes its error visible, since nothing else happens on an invalid
    // address.
    if (this.esriUrl.invalid) return this.esriUrl.markAsTouched();
    const url = this.esriUrl.value;
    if (!url) return;
    this.esriUrl.markAsPristine();
    // An unchanged address needs no request, so just the edit mode ends. Otherwise an existing
    // address is edited and a first one added.
    if (url === this.esri.url()) this.esri.isUrlInputFieldInEditMode.set(false);
    else if (this.esri.url()) this.esri.editUrl(url);
    else this.esri.addUrl(url);
  }

  private showUsername(username: string | undefined, isEditing: boolean): void {
    // The reset emits a value change, which turns edit mode on, so the wanted state has to be set
    // after it.
    this.username.reset(username ?? '');
    this.editMovebankUsername.set(isEditing);
  }
}
