/*
 * Brings together what the template needs for the two forwarding targets and holds no edits of its
 * own. Typed values and the logic for applying them are in ForwardingForms, while MovebankService
 * and EsriService stand for the stored state and are open to the template directly. The one action
 * handled here is deleting the receiver address, which goes through a confirmation dialog.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatTooltipModule } from '@angular/material/tooltip';
import { environment } from '#web/core/environment/environment';
import { ExternalLinkService } from '#web/core/services/external-link.service';
import { MovebankService } from '#web/items/movebank/movebank.service';
import { EsriService } from '#web/map/esri/esri.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmDeleteComponent } from '#web/shared/dialogs/confirm-delete/confirm-delete.component';
import { ForwardingForms } from '../forms/forwarding-forms';
import { SavedSettingComponent } from './saved-setting.component';

/** Where the cloud forwards the user's data: a Movebank account and an ArcGIS Velocity receiver. */
@Component({
  selector: 'quillmark-movebank-preferences',
  imports: [
    MatButtonModule,
    MatIconModule,
    MatInputModule,
    MatTooltipModule,
    ReactiveFormsModule,
    SavedSettingComponent,
  ],
  templateUrl: './movebank-preferences.component.html',
  styleUrl: '../_section.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MovebankPreferencesComponent {
  private readonly dialogService = inject(DialogService);
  /**
   * Injected and not provided here, so the edits survive when this component is destroyed.
   * ForwardingForms is not registered in the root injector, so a component or injector above has
   * to provide it.
   */
  protected readonly forms = inject(ForwardingForms);
  protected readonly movebank = inject(MovebankService);
  protected readonly esri = inject(EsriService);
  protected readonly links = inject(ExternalLinkService);

  protected readonly movebankUrl = environment.movebankUrl;
  /**
   * The path starts with a slash, so helpUrl is expected to end without one.
   */
  protected readonly movebankHelpUrl = `${environment.helpUrl}/forward-data-to-movebank/`;
  protected readonly esriHelpUrl = environment.esriHelpUrl;

  /**
   * The single way to delete the address from this tab, as emptying the field and applying it
   * leaves the stored one in place.
   */
  protected displayRemoveEsriUrlDialog(): void {
    this.dialogService.open(ConfirmDeleteComponent, {
      data: { title: 'Delete Esri Url', bodyText: 'Are you sure, you want to delete Esri Url from Tarvola?' },
      // Runs after the user confirms, so the address is kept if the dialog is dismissed.
      afterConfirm: () => this.esri.remove(),
    });
  }
}
