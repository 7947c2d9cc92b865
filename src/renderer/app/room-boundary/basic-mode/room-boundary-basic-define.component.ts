/*
 * Takes depth and width of a new space and writes them to the signals of `RoomBoundaryStore`,
 * while a preview reports how far it has come. The step of that preview decides whether the page
 * is disabled. On a fresh start, with no size set yet, the page looks in the storage whether to
 * open the instructions by itself; closing them may turn that off for later.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal, viewChild } from '@angular/core';
import { rendererAccessibleStorageKeys } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { OpenSettings } from '../../devices/settings/dialogs/setting-dialogs';
import { InputCounterComponent } from '../../controls/forms/input-counter.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { StorageService } from '../../window/storage.service';
import { DetectionZonePreviewComponent } from '../detection-preview/detection-zone-preview.component';
import { limits } from '../lengths';
import { MeasurementUnitService } from '../measurement-unit.service';
import { RoomBoundaryStore } from '../room-boundary-store';
import { UnitSwitchComponent } from '../unit-switch.component';
import { InstructionsComponent } from './instructions.component';

const SHOW_INSTRUCTIONS = rendererAccessibleStorageKeys.KEY_SHOW_ROOM_BOUNDARY_INSTRUCTION;

/** The first page of a new space: its size, while the picture shows who would be inside. */
@Component({
  selector: 'app-room-boundary-basic-define',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ButtonComponent,
    DetectionZonePreviewComponent,
    IconComponent,
    InputCounterComponent,
    InstructionsComponent,
    UnitSwitchComponent,
  ],
  templateUrl: './room-boundary-basic-define.component.html',
  styleUrl: './new-space.css',
})
export class RoomBoundaryBasicDefineComponent {
  protected readonly store = inject(RoomBoundaryStore);
  protected readonly settings = inject(OpenSettings);
  protected readonly unit = inject(MeasurementUnitService).short;
  private readonly storage = inject(StorageService);

  private readonly preview = viewChild(DetectionZonePreviewComponent);
  /**
   * Until the preview is rendered there is no child to ask, which counts as loading, so the page
   * starts disabled.
   */
  protected readonly previewStep = computed(() => this.preview()?.step() ?? 'loading');
  protected readonly isDisabled = computed(() => ['loading', 'critical'].includes(this.previewStep()));
  /** `first`: they have opened by themselves, and the user may turn that off. */
  protected readonly instructions = signal<'first' | 'again' | undefined>(undefined);
  /** The counters start again where they were before a look at the next page. */
  protected readonly sides = [
    { label: 'Depth', limits: limits.depth, length: this.store.depth, initial: this.store.depth() },
    { label: 'Width', limits: limits.width, length: this.store.width, initial: this.store.width() },
  ];

  constructor() {
    // The sides were read from the store when the fields were set up, before this runs. One length
    // other than zero is enough: depth 4 with width 0 counts as coming back, and the instructions
    // stay closed.
    const isBack = this.sides.some(({ initial }) => initial);
    if (!isBack) void this.showInstructionsOnce();
  }

  protected async closeInstructions(isEnough: boolean): Promise<void> {
    // Closed before the wish is stored, so the user does not wait for the storage. Without the
    // wish, the stored value is left alone.
    this.instructions.set(undefined);
    if (isEnough) await this.storage.setStorageItem(SHOW_INSTRUCTIONS, false);
  }

  private async showInstructionsOnce(): Promise<void> {
    const wish = await this.storage.getStorageItem(SHOW_INSTRUCTIONS);
    // Opens only for a stored value that is truthy; after `closeInstructions(true)` it is false,
    // and a missing item keeps them closed too.
    if (wish?.value) this.instructions.set('first');
  }
}
