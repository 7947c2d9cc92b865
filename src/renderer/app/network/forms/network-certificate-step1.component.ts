/*
 * Fetches a certificate signing request from the device and delivers it to a file or to the
 * clipboard. Both buttons share one run method, which asks the device, hands the answer to the
 * action and shows that action's error if either part fails. The actions differ only in their
 * delivery and their message. They can run side by side, each with its own question to the device,
 * but the error text is shared.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, inject, input, signal } from '@angular/core';
import { ClipboardEvents, DialogEvents } from '@shared/events';
import { enumCertificateSigningRequestType } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { IpcWrapperService } from '../../window/channels/ipc-wrapper.service';
import { IconComponent } from '../../controls/icon/icon.component';
import { WindowService } from '../../window/window.service';
import { NetworkRequests } from '../network-requests';

const COPIED_MS = 3000;

/** What a press on a button does with the request, and what users read when it doesn't work. */
interface Action {
  readonly error: string;
  /**
   * Has to reject when it fails, as that is how run learns of it.
   */
  deliver(request: string): Promise<void>;
}

/** Hands out the request that the server of the network signs; what comes back is entered in the next step. */
@Component({
  selector: 'app-network-certificate-step1',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, IconComponent],
  templateUrl: './network-certificate-step1.component.html',
  styleUrls: ['../../controls/forms/field.css', './network-certificate-step1.component.css'],
})
export class NetworkCertificateStep1Component {
  readonly deviceId = input.required<string>();
  readonly deviceName = input.required<string>();

  private readonly ipc = inject(IpcWrapperService);
  private readonly network = inject(NetworkRequests);
  private readonly window = inject(WindowService);
  private readonly destroyRef = inject(DestroyRef);

  /** The user may copy the request while the device is still asked for the file. */
  protected readonly running = signal<readonly Action[]>([]);
  protected readonly isCopied = signal(false);
  protected readonly error = signal('');

  protected readonly download: Action = {
    error: 'An error occurred while downloading the Certificate Signing Request. Please try again.',
    deliver: async (request) => {
      const { canceled, filePath } = await this.ipc.invoke(DialogEvents.ShowSaveDialog, {
        title: 'Save Certificate Signing Request file',
        defaultPath: await this.proposePath(),
      });
      // A cancelled dialog ends the action normally, so it writes nothing and shows no error.
      if (!canceled) await this.window.writeToFile(filePath, request);
    },
  };

  protected readonly copy: Action = {
    error: 'An error occurred while copying the Certificate Signing Request code. Please try again.',
    deliver: async (request) => {
      await this.ipc.invoke(ClipboardEvents.CopyText, request);
      // Set only after the copy call has succeeded, and taken back after three seconds.
      this.isCopied.set(true);
      setTimeout(() => this.isCopied.set(false), COPIED_MS);
    },
  };

  protected async run(action: Action): Promise<void> {
    // Actions are compared by identity, so a second press on the same button is ignored while the
    // other button still works.
    if (this.running().includes(action)) return;
    this.running.update((running) => [...running, action]);
    try {
      const request = await this.askForRequest();
      if (this.destroyRef.destroyed) return; // the user has gone on, or the device has gone
      // Awaited inside the try, so that a failed delivery reaches the catch and the button stays
      // busy until the delivery is over.
      await action.deliver(request);
      // An earlier error stays visible during a new try and goes away only when one succeeds.
      this.error.set('');
    } catch {
      this.error.set(action.error);
    } finally {
      this.running.update((running) => running.filter((other) => other !== action));
    }
  }

  private async askForRequest(): Promise<string> {
    const { IEEE8021X_CLIENT } = enumCertificateSigningRequestType;
    const request = await this.network.getCertificateSigningRequest(this.deviceId(), IEEE8021X_CLIENT);
    // Turns an empty answer into a failure, so that no empty file is saved and nothing empty is
    // copied.
    if (!request) throw new Error('The device has no request to give');
    return request;
  }

  private proposePath(): Promise<string> {
    // People call their cameras "Room 3/4".
    const fileName = `${this.deviceName()}_${localTime()}.csr`.replace(/[<>:"/\\|?*\p{Cc}]/gu, '_');
    // If the downloads folder can't be found out, the dialog still opens with the bare file name.
    return this.window.getSpecialDirectory('downloads', fileName).catch(() => fileName);
  }
}

/** Such as "20261231T235959". */
function localTime(now = new Date()): string {
  // The offset is UTC minus local time in minutes, so two hours ahead of UTC is -120 and this adds
  // two hours. The ISO text, which is written in UTC, then shows the local clock.
  const local = new Date(now.getTime() - now.getTimezoneOffset() * 60_000);
  // The first 19 characters, such as "2026-12-31T23:59:59", leave out the milliseconds and the Z,
  // which would be wrong for a local time.
  return local.toISOString().slice(0, 19).replace(/[-:]/g, '');
}
