import {
  ChangeDetectionStrategy,
  Component,
  ViewContainerRef,
  computed,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { BusyComponent } from '../../controls/busy.component';
import { ButtonComponent } from '../../controls/button/button.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { MainPageComponent } from '../../page/main-page.component';
import { SidebarComponent } from '../../page/sidebar/sidebar.component';
import { UpdatesService } from '../../updates/updates.service';
import { DevicesService } from '../devices.service';
import { ImagesServiceService } from '../pictures/images.service';
import { DevicesItemComponent } from './devices-item.component';

/** The start page: a tile for each attached device. The page of a device lies over it. */
@Component({
  selector: 'app-devices',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BusyComponent,
    ButtonComponent,
    DevicesItemComponent,
    IconComponent,
    MainPageComponent,
    RouterOutlet,
    SidebarComponent,
  ],
  templateUrl: './devices.component.html',
  styleUrl: './devices.component.css',
})
export class DevicesComponent {
  protected readonly service = inject(DevicesService);
  /** The device that was attached last comes first. */
  protected readonly devices = computed(() => this.service.devices().toReversed());
  protected readonly isDeviceShown = signal(false);
  protected readonly isUpdateRunning = inject(UpdatesService).isUpdateRunning;
  protected readonly emptyImageUrl = inject(ImagesServiceService).getUnknownImageUrl();
  /** Goes, with what it holds, once there is a device. */
  private readonly help = viewChild('help', { read: ViewContainerRef });

  /** Few people ever need this dialog, so the page doesn't bring it along. */
  protected async explainConnecting(): Promise<void> {
    const { PairingClarityModalComponent } = await import('../../pairing/pairing-clarity-modal.component');
    const help = this.help();
    help?.clear(); // the button may have been pressed twice
    const dialog = help?.createComponent(PairingClarityModalComponent);
    dialog?.instance.cancelled.subscribe(() => dialog.destroy());
  }
}
