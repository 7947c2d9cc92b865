import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { BusyComponent } from '../../busy/busy.component';
import { ButtonComponent } from '../../button/button.component';
import { IconComponent } from '../../icon/icon.component';
import { MainPageComponent } from '../../page/main-page.component';
import { PairingClarityModalComponent } from '../../pairing/pairing-clarity-modal.component';
import { SidebarComponent } from '../../sidebar/sidebar.component';
import { UpdatesService } from '../../updates/updates.service';
import { DevicesService } from '../devices.service';
import { ImagesServiceService } from '../images.service';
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
    PairingClarityModalComponent,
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
  /** The user wants to know how a device is connected; once one is, nobody does. */
  protected readonly isAskingHow = linkedSignal({ source: this.devices, computation: () => false });
  protected readonly emptyImageUrl = inject(ImagesServiceService).getUnknownImageUrl();
}
