/*
 * Lists the product names of the attached devices beside the sidebar and draws them anew when the
 * list changes. Rows are tracked by device id, so a replaced record keeps its element.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MainPageComponent } from '../page/main-page.component';
import { SidebarComponent } from '../sidebar/sidebar.component';
import { DevicesService } from './devices.service';

/** The devices that are attached. */
@Component({
  selector: 'app-devices',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [MainPageComponent, SidebarComponent],
  template: `
    <app-main-page>
      <sidebar delayOnLeave />
      <h1>Devices</h1>
      <ul>
        @for (device of devices(); track device.deviceId) {
          <li>{{ device.deviceName }}</li>
        }
      </ul>
    </app-main-page>
  `,
})
export class DevicesComponent {
  /**
   * `requireSync` demands a source that emits on subscription, otherwise `toSignal` throws. In
   * return the template never meets an undefined list.
   */
  protected readonly devices = toSignal(inject(DevicesService).devicesListChanged, { requireSync: true });
}
