import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type ElementRef,
  afterNextRender,
  computed,
  inject,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AppGeneralEvents, TrayDashboardEvents } from '@shared/events';
import { ButtonComponent } from '../../controls/button/button.component';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { IconComponent } from '../../controls/icon/icon.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { UpdatesService } from '../../updates/updates.service';
import { CriticalStateService } from '../../window/critical-state.service';
import { DevicesService } from '../devices.service';
import { ImagesServiceService } from '../pictures/images.service';
import { DashboardDeviceComponent } from './dashboard-device.component';

/** The small window beside the tray icon: all devices at a glance, and the ways into the main window. */
@Component({
  selector: 'app-dashboard',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, DashboardDeviceComponent, IconComponent, TooltipDirective],
  templateUrl: './dashboard.component.html',
  styleUrl: './dashboard.component.css',
})
export class DashboardComponent {
  private readonly ipc = inject(IpcWrapperService);
  private readonly devicesService = inject(DevicesService);
  private readonly updates = inject(UpdatesService);
  private readonly header = viewChild.required<ElementRef<HTMLElement>>('header');
  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');

  protected readonly emptyImageUrl = inject(ImagesServiceService).getNoImageForDeviceUrl();
  protected readonly listing = this.devicesService.listing;
  protected readonly devices = computed(() => this.devicesService.devices().toReversed());
  protected readonly numberOfUpdates = toSignal(this.updates.updatesCount, { requireSync: true });
  private readonly schedules = toSignal(this.updates.automaticFirmwareUpdates$, { initialValue: [] });
  /** While an update or a report runs, nothing may lead the user away from it. */
  protected readonly inCriticalState = inject(CriticalStateService).isOn;

  constructor() {
    this.fitWindow(inject(DestroyRef));
  }

  protected updateAt(deviceId: string): Date | undefined {
    return this.schedules().find((schedule) => schedule.deviceId === deviceId)?.updateAt;
  }

  protected openUpdates(): void {
    this.ipc.send(TrayDashboardEvents.TrayUpdateClicked);
  }

  protected openMenu(): void {
    this.ipc.send(AppGeneralEvents.OpenDotsContextMenu);
  }

  protected openPallex(): void {
    this.ipc.send(AppGeneralEvents.OpenPallex);
  }

  protected loadDevices(): void {
    void this.devicesService.loadDevices();
  }

  /**
   * The window is as high as what it shows, also when that changes while nobody looks. It gets no more than the screen
   * has room for, and the content scrolls.
   */
  private fitWindow(destroyRef: DestroyRef): void {
    afterNextRender(() => {
      const parts = [this.header().nativeElement, this.content().nativeElement];
      const observer = new ResizeObserver(() => {
        const [header, content] = parts.map(({ offsetHeight }) => offsetHeight);
        this.ipc.send(TrayDashboardEvents.TrayHeightUpdated, header + content);
      });
      for (const part of parts) observer.observe(part);
      destroyRef.onDestroy(() => observer.disconnect());
    });
  }
}
