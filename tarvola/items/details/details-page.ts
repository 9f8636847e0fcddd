import { inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { map } from 'rxjs';
import { SideBarService } from '#web/shared/layout/side-bar.service';
import { MobileService } from '#web/shell/services/mobile.service';

/** The page of one item, which the address names. */
export abstract class DetailsPage {
  protected readonly isMobile = inject(MobileService).isOn;

  /** Not a number when the address holds none. */
  protected readonly id = toSignal(inject(ActivatedRoute).paramMap.pipe(map((params) => Number(params.get('id')))), {
    requireSync: true,
  });

  constructor() {
    inject(SideBarService).isOn.set(false);
  }
}
