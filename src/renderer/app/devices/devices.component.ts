import { ChangeDetectionStrategy, Component, inject, resource } from '@angular/core';
import { EventsDescriptor } from '@shared/events';
import { IpcWrapperService } from '../channels/ipc-wrapper.service';
import { MainPageComponent } from '../page/main-page.component';
import { SidebarComponent } from '../sidebar/sidebar.component';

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
        @for (device of devices.value(); track device.deviceId) {
          <li>{{ device.deviceName }}</li>
        }
      </ul>
    </app-main-page>
  `,
})
export class DevicesComponent {
  private readonly ipc = inject(IpcWrapperService);
  protected readonly devices = resource({
    loader: () => this.ipc.invoke(EventsDescriptor.RequestConnectedDevices),
  });
}
