/*
 * Provides the dialog in which a share is drawn up, and the rights it opens with.
 * createShareRights fills the two required flags from the item's kind and the user's own role, and
 * the opener adds `id` and `target`. The class itself adds nothing to DialogContent, which carries
 * the data in and the finished share out.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { ShareDto } from '#common/records/items/share';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { AddShareBarComponent } from '../add-share-bar/add-share-bar.component';
import { isAtLeastDeviceManager } from '../role-tests';

export interface CreateShareData {
  target?: ItemTarget;
  id?: number;
  isAtLeastDeviceManager: boolean;
  showDeviceManager: boolean;
  existingShare?: ShareDto;
}

/**
 * ShareService.createModal takes just `share` from this, since it already holds the kind and the
 * id.
 */
export interface CreateShareResult extends Pick<CreateShareData, 'target' | 'id'> {
  share: ShareDto;
}

/** Only devices have a Device Manager, and only a user who is at least that may appoint one. */
export function createShareRights(type: ItemTarget, ownRole: ShareRole | undefined): CreateShareData {
  // The user's role has no say in showDeviceManager, so even an owner gets false there for
  // anything that is not a device.
  return { isAtLeastDeviceManager: isAtLeastDeviceManager(ownRole), showDeviceManager: ItemTypeHelper.isDevice(type) };
}

@Component({
  selector: 'quillmark-create-share',
  imports: [AddShareBarComponent, CardComponent],
  templateUrl: './create-share-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CreateShareDialogComponent extends DialogContent<CreateShareData, CreateShareResult> {}
