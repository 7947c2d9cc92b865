/*
 * Turns one device into the values that its status line needs: the name of its counterpart, a
 * warning about missing support, a label for the connection, and the battery. They are all
 * computed from the inputs, so they follow a new `device` by themselves and nothing has to be
 * refreshed by hand.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input } from '@angular/core';
import { type SerializedDevice, getbatteryIcon } from '@shared/models';
import { BusyComponent } from '../../controls/busy.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { type IconName } from '../../controls/icon/icons';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { unsupportedTexts } from '../device-texts';

/** How a device is connected, charged and used, in one line. */
@Component({
  selector: 'app-device-util',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BusyComponent, IconComponent, TooltipDirective],
  templateUrl: './device-util.component.html',
  styleUrl: './device-util.component.css',
  host: { '[class.extended]': "variant() === 'extended'" },
})
export class DeviceUtilComponent {
  readonly device = input.required<SerializedDevice>();
  /** The extended one ends at the right and tells who manages the device. */
  readonly variant = input<'compact' | 'extended'>('compact');
  readonly showPairedWith = input(false, { transform: booleanAttribute });

  /**
   * Stays undefined unless the parent asks for it and the device has a parent that is not reached
   * as a USB hub.
   */
  protected readonly pairedWith = computed(() => {
    const { parentDeviceId, pairedWithName, isUSBHub } = this.device();
    return this.showPairedWith() && parentDeviceId && !isUSBHub ? pairedWithName : undefined;
  });
  protected readonly unsupported = computed(() => {
    const headset = this.device();
    return headset.isConnectedWithBLEWithoutSupport
      ? unsupportedTexts(headset, headset.pairedWithName).join('\n\n')
      : '';
  });
  /**
   * USB with the state "3.0" gives "USB 3.0"; without a state, `trim` leaves "USB". Whatever is
   * neither USB nor DECT counts as Bluetooth.
   */
  protected readonly connection = computed(() => {
    const { connectionType, usbState } = this.device();
    if (connectionType === 'USB') return `USB ${usbState ?? ''}`.trim();
    return connectionType === 'DECT' ? 'DECT' : 'Bluetooth';
  });
  protected readonly battery = computed(() => {
    const battery = this.device().batteryStatus;
    return battery?.isBatterySupported ? battery : undefined;
  });
  /**
   * Charging goes before the level. The prefix is cut off, so "icon-x" becomes "x"; the cast is
   * unchecked, so the rest must be a known icon name.
   */
  protected readonly batteryIcon = computed<IconName>(() => {
    if (this.battery()?.isCharging) return 'battery-charging';
    return getbatteryIcon(this.battery()?.levelInPercent).slice('icon-'.length) as IconName;
  });
}
