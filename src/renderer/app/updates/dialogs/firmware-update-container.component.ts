import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  afterRenderEffect,
  computed,
  inject,
  linkedSignal,
  viewChildren,
} from '@angular/core';
import { FormsModule } from '@angular/forms';
import { ShowFirmwareUpdateStep as Step } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { DesktopBridgeService } from '../../window/desktop-bridge.service';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { LocalResourceImageComponent } from '../../devices/pictures/local-resource-image.component';
import { type UpdateDialog } from '../update-dialogs';
import { UpdateFlowService } from '../update-flow.service';
import { PostponeOptionsComponent } from './postpone-options.component';
import { UpdateOptionsComponent } from './update-options.component';
import { longUpdateWarning } from './long-update-warning';

/** The one dialog of the updates page. What it shows is a record; `update-dialogs.ts` tells which one and when. */
@Component({
  selector: 'app-firmware-update-container',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BootstrapModalComponent,
    ButtonComponent,
    FormsModule,
    IconComponent,
    LocalResourceImageComponent,
    PostponeOptionsComponent,
    UpdateOptionsComponent,
  ],
  templateUrl: './firmware-update-container.component.html',
  styleUrl: './firmware-update-container.component.css',
})
export class FirmwareUpdateContainerComponent {
  protected readonly flow = inject(UpdateFlowService);
  protected readonly desktop = inject(DesktopBridgeService);
  protected readonly steps = Step;

  protected readonly isOpen = computed(() => !!this.flow.dialog());
  /** A closed dialog keeps its content while it fades. */
  protected readonly shown = linkedSignal<UpdateDialog | undefined, UpdateDialog | undefined>({
    source: () => this.flow.dialog(),
    computation: (dialog, previous) => dialog ?? previous?.value,
  });
  /** What the cross does. Questions can be left unanswered, and good news needs no answer. */
  protected readonly cross = computed(() => {
    const { buttons = [], mark } = this.shown() ?? {};
    const isQuestion = buttons.length > 1 && buttons[0].does === 'close';
    return isQuestion || mark === 'success' ? buttons[0].does : undefined;
  });
  protected readonly warning = computed(() => {
    const question = this.shown()?.question;
    const isAboutUpdate =
      question?.step === Step.ConfirmAndOptionsUpdate || question?.step === Step.UpdateFromFile;
    return isAboutUpdate ? longUpdateWarning(question.device) : undefined;
  });

  private readonly buttons = viewChildren<unknown, ElementRef<HTMLElement>>('button', { read: ElementRef });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.flow.leave());
    // The button that had the focus may have gone with what the dialog showed before, or there was none.
    afterRenderEffect(() => {
      const last = this.buttons().at(-1)?.nativeElement;
      if (document.activeElement?.matches('body, [role=dialog]')) last?.focus();
    });
  }
}
