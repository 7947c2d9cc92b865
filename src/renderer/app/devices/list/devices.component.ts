import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { MainPageComponent } from '../../page/main-page.component';
import { SidebarComponent } from '../../sidebar/sidebar.component';
import { DevicesService } from '../devices.service';
import { DevicesItemComponent } from './devices-item.component';

/** The start page: a tile for each attached device. */
@Component({
  selector: 'app-devices',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DevicesItemComponent, MainPageComponent, SidebarComponent],
  templateUrl: './devices.component.html',
  styleUrl: './devices.component.css',
})
export class DevicesComponent {
  private readonly attached = inject(DevicesService).devices;
  /** The device that was attached last comes first. */
  protected readonly devices = computed(() => this.attached().toReversed());
}
