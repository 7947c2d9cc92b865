/*
 * Takes a file from the file dialog to the device and shows how far it has got. The steps run from
 * 'choosing' through 'converting' and, for ringtones that report progress, 'sending' to 'done';
 * cancelling or failing leads back to 'none'. `chooseFile` owns the whole run, including errors
 * and the shared `isUploading` flag, while `send` does the transfer and throws when the device
 * declines.
 */
import {
  ChangeDetectionStrategy,
  Component,
  type WritableSignal,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { DeviceManagementEvents, EventsDescriptorDevice } from '@shared/events';
import { type SerializedDevice } from '@shared/models';
import { ButtonComponent } from '../../../controls/button/button.component';
import { IpcWrapperService } from '../../../window/channels/ipc-wrapper.service';
import { BootstrapModalComponent } from '../../../controls/dialogs/bootstrap-modal.component';
import { QuestionsService } from '../../../controls/dialogs/questions.service';
import { AutoFocusDirective } from '../../../controls/forms/auto-focus.directive';
import { LoggingService } from '../../../window/logging.service';
import { CriticalStateService } from '../../../window/critical-state.service';
import { automaticallySaved, fileNotApplied } from '../settings-questions';

/**
 * Only 'sending' carries a percentage, so it can't be read in a step that has none.
 */
type Upload = { step: 'none' | 'choosing' | 'converting' | 'done' } | { step: 'sending'; percent: number };

/**
 * What differs between the two kinds, including the channel that `send` uses for the request.
 */
const kinds = {
  ringtone: {
    channel: EventsDescriptorDevice.DeviceRingtoneUploadUpdate,
    title: 'Uploading Ringtone to Device...',
    converting: 'Converting File! This might take some time.',
    done: 'Upload Complete!',
    close: 'Close',
  },
  image: {
    channel: DeviceManagementEvents.DeviceUploadImage,
    title: 'Uploading Image to Device...',
    converting: 'Converting File!',
    done: 'Convertion and Upload Complete!',
    close: 'OK',
  },
} as const;

/** Gives the base of a headset a ringtone or a picture from the computer. */
@Component({
  selector: 'app-upload-setting',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AutoFocusDirective, BootstrapModalComponent, ButtonComponent],
  templateUrl: './upload-setting.component.html',
  styleUrl: './upload-setting.component.css',
})
export class UploadSettingComponent {
  readonly device = input.required<SerializedDevice>();
  readonly kind = input.required<keyof typeof kinds>();
  readonly nameId = input.required<string>();
  readonly isLocked = input(false);
  /** Shared by all of them: one file at a time. */
  readonly isUploading = input.required<WritableSignal<boolean>>();
  readonly uploaded = output<void>();

  private readonly ipc = inject(IpcWrapperService);
  private readonly log = inject(LoggingService);
  private readonly questions = inject(QuestionsService);
  private readonly critical = inject(CriticalStateService);

  protected readonly texts = computed(() => kinds[this.kind()]);
  protected readonly upload = signal<Upload>({ step: 'none' });
  /**
   * The upload dialog stays hidden while the file is being chosen and appears with 'converting'.
   */
  protected readonly isShown = computed(() => !['none', 'choosing'].includes(this.upload().step));
  protected readonly fileName = signal('');

  constructor() {
    // The ringtone channel serves both for the request and for these progress reports. The inputs
    // are read inside the handler because they have no values yet in the constructor.
    this.ipc.on(EventsDescriptorDevice.DeviceRingtoneUploadUpdate, (deviceId, _status, percent) => {
      const { step } = this.upload();
      const isOurs = this.kind() === 'ringtone' && deviceId === this.device().deviceId;
      // A report that comes before the conversion or after the end is dropped; otherwise a late
      // one would turn 'done' back into 'sending'.
      if (isOurs && (step === 'converting' || step === 'sending'))
        this.upload.set({ step: 'sending', percent });
    });
  }

  protected async chooseFile(): Promise<void> {
    // Set before the file dialog opens, so that choosing a file already counts as uploading.
    this.isUploading().set(true);
    this.upload.set({ step: 'choosing' });
    try {
      const [path] = await this.ipc.ask(
        DeviceManagementEvents.DeviceBrowseUploadMedia,
        this.device().deviceId,
        this.kind(),
      );
      // An empty path means no file was chosen: back to the start without a message.
      if (path) await this.send(path);
      else this.upload.set({ step: 'none' });
    } catch (error) {
      this.log.error('upload-setting.component', error);
      this.upload.set({ step: 'none' });
      void this.questions.ask(fileNotApplied);
    } finally {
      // Runs on success, cancel and failure alike; without it the shared flag would stay set for
      // the other upload rows too.
      this.isUploading().set(false);
    }
  }

  protected close(): void {
    // The upload dialog is taken away before the notice about automatic saving is asked for.
    this.upload.set({ step: 'none' });
    void this.questions.ask(automaticallySaved);
  }

  private async send(path: string): Promise<void> {
    this.upload.set({ step: 'converting' });
    const [isUploaded] = await this.critical.during(() =>
      this.ipc.ask(this.texts().channel, this.device().deviceId, path),
    );
    // Lands in the catch of `chooseFile`, which hides the dialog and tells the user that the file
    // was not applied.
    if (!isUploaded) throw new Error('The device did not take the file');
    // Splits at both kinds of separator: 'C:\music\ring.mp3' and '/music/ring.mp3' both give
    // 'ring.mp3'.
    this.fileName.set(path.split(/[/\\]/).at(-1) ?? '');
    this.upload.set({ step: 'done' });
    this.uploaded.emit();
  }
}
