/*
 * Gathers what the help page shows and passes its actions on to services. Versions, package ID and
 * Ondrix URL load on their own when the page is created, and computed signals turn them into lines
 * of text that fill in as the answers come. The state of the report lives in
 * `DiagnosticsReportService`; the page only derives from it and starts it. The terms open as a
 * child route, and two signals decide whether the main section makes room for them.
 */
import { ChangeDetectionStrategy, Component, computed, inject, resource, signal } from '@angular/core';
import { MAKER_SITE } from '@shared/contract/addresses';
import { ActivatedRoute, Router, RouterOutlet } from '@angular/router';
import { AppVersionInfoService } from '../../window/app-version-info.service';
import { ButtonComponent } from '../../controls/button/button.component';
import { ConnectionService } from '../../connection/connection.service';
import { DesktopBridgeService } from '../../window/desktop-bridge.service';
import { DiagnosticsReportService } from '../diagnostics/diagnostics-report.service';
import { ReportDialogComponent } from '../diagnostics/report-dialog.component';
import { MainPageComponent } from '../../page/main-page.component';
import { SidebarNpsService } from '../../page/sidebar/sidebar-nps.service';
import { SidebarComponent } from '../../page/sidebar/sidebar.component';
import { webAddresses } from '../../window/web-addresses';
import { HelpTopicComponent } from './help-topic.component';
import { TermsConditionsTabType } from './terms/terms-conditions-tab-type';

/** Guidance, versions, the way to the terms, and the diagnostics report for the maker's support. */
@Component({
  selector: 'app-help',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ButtonComponent,
    HelpTopicComponent,
    MainPageComponent,
    ReportDialogComponent,
    RouterOutlet,
    SidebarComponent,
  ],
  templateUrl: './help.component.html',
  styleUrl: './help.component.css',
})
export class HelpComponent {
  private readonly desktop = inject(DesktopBridgeService);
  private readonly connection = inject(ConnectionService);
  private readonly versionInfo = inject(AppVersionInfoService);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly reports = inject(DiagnosticsReportService);
  private readonly sidebar = inject(SidebarNpsService);

  protected readonly addresses = webAddresses;
  /**
   * The host alone, without scheme or path. `MAKER_SITE` has to be an absolute address, or `new
   * URL` throws while the page is being created.
   */
  protected readonly makerDomain = new URL(MAKER_SITE).host;
  protected readonly termsConditionsTabType = TermsConditionsTabType;
  /**
   * 'asked' is also a step other than 'idle', so `isCreatingReport` is true whenever this is.
   */
  protected readonly isAskedWhereTo = computed(() => this.reports.state().step === 'asked');
  protected readonly isCreatingReport = computed(() => this.reports.state().step !== 'idle');

  /**
   * A loader without parameters runs once for each instance of the page. The three are separate,
   * so that a slow or failed one does not hold back the others.
   */
  private readonly versions = resource({ loader: () => this.versionInfo.getGetVersionInfo() });
  private readonly packageId = resource({ loader: () => this.connection.getPackageId() });
  private readonly ondrixUrl = resource({ loader: () => this.connection.getOndrixUrl() });

  /**
   * `hasValue()` is asked first, because reading the value of a failed resource can throw. Until
   * the versions are there, or if they fail, the first six lines say 'n/a', while the last two
   * stay empty.
   */
  protected readonly aboutLines = computed(() => {
    const versions = this.versions.hasValue() ? this.versions.value() : undefined;
    return [
      ['Morva Pallex version:', versions ? versions.appVersion : 'n/a'],
      ['Audio SDK version:', versions ? versions.zorSdkVersion : 'n/a'],
      ['Wrapper version:', versions ? versions.nodeSdkVersion : 'n/a'],
      ['Video SDK version:', versions ? versions.uvcSdkVersion : 'n/a'],
      ['FWU version:', versions ? versions.fwuToolVersion : 'n/a'],
      ['Commit:', versions ? versions.commitId : 'n/a'],
      ['Package ID:', this.packageId.hasValue() ? this.packageId.value() : ''],
      ['Ondrix URL:', this.ondrixUrl.hasValue() ? this.ondrixUrl.value() : ''],
    ];
  });

  /**
   * The main section is hidden in one case only: this is true and the sidebar is not leaving.
   */
  protected readonly isTermsShown = signal(false);
  /** It makes room for the terms, and is back as soon as the user starts to go back. */
  protected readonly isMainHelpSectionVisible = computed(
    () => !this.isTermsShown() || this.sidebar.isLeaving(),
  );

  protected openLink(address: string): void {
    this.desktop.openExternalLink(address);
  }

  /**
   * The tab's number travels in the address, `index=1` for the privacy policy, where
   * `TermsConditionsComponent` reads it back.
   */
  protected openTermAndConditionPage(index: TermsConditionsTabType): void {
    void this.router.navigate(['term-conditions'], { relativeTo: this.route, queryParams: { index } });
  }

  protected createReport(): void {
    this.reports.create();
  }
}
