/*
 * Downloads the installer of the application into the user data folder and then passes its path to
 * the updates service. The steps run strictly one after the other, and a signal marks the time
 * they take. A failure is logged and shown as a notice.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { appBridge } from '../../window/channels/app-bridge';
import { BusyComponent } from '../../controls/busy.component';
import { ButtonComponent } from '../../controls/button/button.component';
import { DesktopBridgeService } from '../../window/desktop-bridge.service';
import { notice, QuestionsService } from '../../controls/dialogs/questions.service';
import { IconComponent } from '../../controls/icon/icon.component';
import { LoggingService } from '../../window/logging.service';
import { UpdatesService } from '../updates.service';

/** The application's own update: the installer is downloaded here and run by the service process. */
@Component({
  selector: 'app-software-updates',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BusyComponent, ButtonComponent, IconComponent],
  templateUrl: './software-updates.component.html',
  styleUrl: './update-row.css',
})
export class SoftwareUpdatesComponent {
  protected readonly updates = inject(UpdatesService);
  protected readonly desktop = inject(DesktopBridgeService);
  private readonly questions = inject(QuestionsService);
  private readonly log = inject(LoggingService);

  protected readonly isDownloading = signal(false);

  protected async update(downloadUrl: string): Promise<void> {
    // Set before the first await, so the busy state begins with the call and not with the
    // download.
    this.isDownloading.set(true);
    try {
      const { userData } = await appBridge().platform.getPaths();
      // The query is cut off the name, so the file keeps its plain extension, and addresses that
      // differ only in the query share one path.
      const file = `${userData}/${fileNameOf(downloadUrl)}`;
      await this.updates.downloadFile(downloadUrl, file);
      // Reached only after the download has resolved; if it is rejected, the installer isn't
      // handed over.
      this.updates.updateKVU(file);
    } catch (error) {
      this.log.error('software-updates.component', 'update', error);
      // Not awaited, so the finally block resets the signal while the notice is still open.
      void this.questions.ask(
        notice('The update could not be downloaded', 'Please check your internet connection and try again.'),
      );
    } finally {
      this.isDownloading.set(false);
    }
  }
}

/** "https://…/files/Installer.dmg?v=2" → "Installer.dmg" */
const fileNameOf = (address: string): string => address.split('/').at(-1)!.split('?')[0];
