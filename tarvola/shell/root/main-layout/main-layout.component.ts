import { ChangeDetectionStrategy, Component } from '@angular/core';
import { MatSidenavModule } from '@angular/material/sidenav';
import { RouterOutlet } from '@angular/router';
import { TarvolaHeaderComponent } from '../../header/tarvola-header.component';
import { SideMenuComponent } from '../../navigation/side-menu/side-menu.component';

/** The frame around every signed-in page. A page is given the whole height below the header. */
@Component({
  selector: 'quillmark-main-layout',
  imports: [MatSidenavModule, RouterOutlet, SideMenuComponent, TarvolaHeaderComponent],
  templateUrl: './main-layout.component.html',
  styleUrl: './main-layout.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MainLayoutComponent {}
