/*
 * Lists the devices with their rating state and opens the survey for a device or for the program.
 * The system information and the version are loaded once when the page is created, and both rating
 * methods do nothing until they are there. Ratings come from `NpsService`: a click only sends the
 * rating away, and the page shows it when the service publishes its next list.
 */
import { ChangeDetectionStrategy, Component, inject, resource } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type SerializedDevice } from '@shared/models';
import { AppVersionInfoService } from '../../window/app-version-info.service';
import { ButtonComponent } from '../../controls/button/button.component';
import { appBridge } from '../../window/channels/app-bridge';
import { DesktopBridgeService } from '../../window/desktop-bridge.service';
import { DevicesService } from '../../devices/devices.service';
import { MainPageComponent } from '../../page/main-page.component';
import { SidebarComponent } from '../../page/sidebar/sidebar.component';
import { webAddresses } from '../../window/web-addresses';
import { NpsService } from './nps.service';
import { deviceSurvey, softwareSurvey } from './survey-address';

/** Leads to the maker's surveys, each opened in the browser. */
@Component({
  selector: 'app-feedback',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, MainPageComponent, SidebarComponent],
  templateUrl: './feedback.component.html',
  styleUrls: ['../../page/sections.css', './feedback.component.css'],
})
export class FeedbackComponent {
  private readonly desktop = inject(DesktopBridgeService);
  private readonly ratings = inject(NpsService);
  private readonly versions = inject(AppVersionInfoService);

  protected readonly earlyAdoptersAddress = webAddresses.earlyAdopters;
  /**
   * Both streams must emit on subscription because of `requireSync`; `npsDevices` does so as a
   * BehaviorSubject that starts with an empty list.
   */
  protected readonly devices = toSignal(inject(DevicesService).devicesListChanged, { requireSync: true });
  private readonly npsDevices = toSignal(this.ratings.npsDevices, { requireSync: true });

  /** What every survey wants to know. Without it no survey is opened. */
  protected readonly installation = resource({
    // The two questions run side by side. If either fails, the resource has no value and the
    // surveys stay shut.
    loader: async () => {
      const [system, { appVersion }] = await Promise.all([
        appBridge().platform.getInfo(),
        this.versions.getGetVersionInfo(),
      ]);
      return { system, appVersion };
    },
  });

  protected readonly showFeedbackAction = resource({
    loader: () => this.ratings.isFeedbackActionEnabled(),
  });

  /**
   * A product counts as the same only if vendor, product and variant all match, so rating one
   * variant leaves another unrated. Devices missing from the list count as not rated.
   */
  protected getRatingValue(device: SerializedDevice): boolean {
    return this.npsDevices().some(
      ({ vid, pid, variant, has_Been_Rated }) =>
        has_Been_Rated && vid === device.vendorId && pid === device.productId && variant === device.variant,
    );
  }

  /**
   * The rating is sent when the survey is opened; whether the user completes it is not known here.
   * The check comes first, so a device is not marked as rated without a survey being opened.
   */
  protected rateProduct(device: SerializedDevice): void {
    if (!this.installation.hasValue()) return;
    const { system, appVersion } = this.installation.value();
    this.ratings.setRatingInStorage(device);
    this.openLink(deviceSurvey(device, system, appVersion));
  }

  protected rateSoftware(): void {
    if (!this.installation.hasValue()) return;
    const { system, appVersion } = this.installation.value();
    this.openLink(softwareSurvey(system, appVersion));
  }

  protected openLink(address: string): void {
    this.desktop.openExternalLink(address);
  }
}
