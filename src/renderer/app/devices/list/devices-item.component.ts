/*
 * Draws one device as a tile from the record that the parent passes in. Names, recovery state,
 * offered update and pairing button are computed from that input, so a new record refreshes them
 * and no copy has to be kept in step. Clicks alter nothing in the tile: they go on to the devices
 * service or the router.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { type SerializedDevice } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { UpdatesService } from '../../updates/updates.service';
import { displayName, tileNameLines } from '../device-name';
import { DevicesService } from '../devices.service';
import { DevicePairingButtonComponent } from '../shared/device-pairing-button.component';
import { DevicePictureComponent } from '../pictures/device-picture.component';
import { DeviceUtilComponent } from '../shared/device-util.component';

/** One device in the list. */
@Component({
  selector: 'app-device-tile',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ButtonComponent,
    DevicePairingButtonComponent,
    DevicePictureComponent,
    DeviceUtilComponent,
    IconComponent,
    TooltipDirective,
  ],
  templateUrl: './devices-item.component.html',
  styleUrl: './devices-item.component.css',
  host: { role: 'group', '[attr.aria-label]': 'name()', '[class.disabled]': 'isDeviceItemDisabled()' },
})
export class DevicesItemComponent {
  readonly device = input.required<SerializedDevice>();

  private readonly devices = inject(DevicesService);
  private readonly router = inject(Router);
  private readonly updates = inject(UpdatesService);

  protected readonly name = computed(() => displayName(this.device()));
  protected readonly deviceDisplayName = computed(() => tileNameLines(this.device()));
  /** It is set up on its own screen. */
  protected readonly isDeviceItemDisabled = computed(() => !!this.device().isVideoController);
  protected readonly deviceNeedsRecovery = computed(() => this.updates.needsRecovery(this.device()));
  protected readonly update = computed(() => this.updates.offerFor(this.device()));
  /**
   * True only for a dongle that has Bluetooth data, isn't restarting and isn't paired from the
   * factory: a product id of 0xa345 gives false.
   */
  protected readonly shouldShowPairingButton = computed(() =>
    this.devices.shouldShowPairingButton(this.device()),
  );

  /**
   * The service may ask about unsaved edits first, so a click can leave the user where they are.
   */
  protected deviceClicked(): void {
    void this.devices.openDevice(this.device().deviceId);
  }

  /**
   * The route carries no device id, so the target page isn't told which tile was clicked.
   */
  protected deviceUpdateClicked(): void {
    void this.router.navigateByUrl('/updates');
  }
}
