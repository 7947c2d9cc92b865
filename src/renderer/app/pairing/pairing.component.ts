/*
 * Lists the attached dongles and opens the search dialog for one when another part of the app has
 * asked for it. The wish waits in `DevicesService` as an id until a dongle with that id is known,
 * then goes to `PairingDialogsService`, which holds the open dialog. That service is provided
 * here, so its state lasts as long as the page.
 */
import { NgComponentOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, DestroyRef, computed, effect, inject } from '@angular/core';
import { BusyComponent } from '../controls/busy.component';
import { DevicePictureComponent } from '../devices/pictures/device-picture.component';
import { DevicesService } from '../devices/devices.service';
import { MainPageComponent } from '../page/main-page.component';
import { SidebarComponent } from '../page/sidebar/sidebar.component';
import { SelectDeviceModalComponent } from './dialogs/select-device-modal.component';
import { WirelessPairingModalComponent } from './dialogs/wireless-pairing-modal.component';
import { DectDongleComponent } from './dongles/dect-dongle.component';
import { LastHeadsetDongleComponent } from './dongles/last-headset-dongle.component';
import { PairingListDongleComponent } from './dongles/pairing-list-dongle.component';
import { PairingDialogsService } from './pairing-dialogs.service';

/** A card for each dongle, with everything that has to do with its headsets. */
@Component({
  selector: 'app-pairing',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BusyComponent,
    DectDongleComponent,
    DevicePictureComponent,
    LastHeadsetDongleComponent,
    MainPageComponent,
    NgComponentOutlet,
    PairingListDongleComponent,
    SidebarComponent,
  ],
  providers: [PairingDialogsService],
  templateUrl: './pairing.component.html',
  styleUrl: './pairing.component.css',
})
export class PairingComponent {
  private readonly devices = inject(DevicesService);
  protected readonly dialogs = inject(PairingDialogsService);
  protected readonly dongles = computed(() =>
    this.devices.devices().filter(({ isDongleDevice }) => isDongleDevice),
  );

  constructor() {
    // A new window may know its devices later than its page.
    effect(() => {
      const wanted = this.devices.dongleToSearchWith();
      const dongle = this.dongles().find(({ deviceId }) => deviceId === wanted);
      // The wish stays in place, and the effect runs again when the devices change.
      if (!dongle) return;
      // Used up before the dialog opens. If it stayed, the next change of the devices would open
      // the dialog again after the user had closed it.
      this.devices.dongleToSearchWith.set(undefined);
      this.dialogs.show(
        dongle.isDectDongleDevice ? WirelessPairingModalComponent : SelectDeviceModalComponent,
        dongle.deviceId,
      );
    });
    // The devices service is not provided by this page and may outlive it; a wish left unmet would
    // open a dialog on a later visit.
    inject(DestroyRef).onDestroy(() => this.devices.dongleToSearchWith.set(undefined));
  }
}
