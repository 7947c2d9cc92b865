/*
 * Offers the modes and speeds of automatic zoom and passes the user's choices on as events,
 * without talking to the camera. The mode from the parent decides whether the switch is on, while
 * a second signal remembers which mode to return to. The switch emits that remembered mode or
 * FULL_SCREEN, and both lists are built as one structure so that the template can treat them
 * alike.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { enumVideoMode } from '@shared/models';
import { ButtonComponent } from '../../controls/button/button.component';
import { type Question, QuestionsService, notice } from '../../controls/dialogs/questions.service';
import { IconComponent } from '../../controls/icon/icon.component';
import { managedNote } from '../../controls/managed-note';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { CameraControllerFeatureControlComponent } from './feature-control.component';

/**
 * One entry of a list: the key is what gets emitted, as a video mode or as a speed, and the value
 * is the text to show.
 */
export interface Choice {
  readonly key: number;
  readonly value: string;
}

const explanations = {
  modes: notice(
    'Automatic Zoom mode',
    'Cueline will react to and focus on the person speaking.',
    'Framora dynamically zooms and pans the camera to include all visible people in the room.',
  ),
  speeds: notice(
    'Automatic Zoom speed',
    'Automatic Zoom speed sets the reaction speed of the Cueline or Framora.',
  ),
  videoModes: notice(
    'Select how the camera behaves',
    'Cueline follows the active speaker.',
    'Framora keeps everyone in view.',
    'Scenara modes present people and the room together for Microsoft Teams Rooms.',
    'Multi Stream shows the full room.',
  ),
};

/** Lets the camera frame the room by itself, in one of its ways and at a speed. */
@Component({
  selector: 'camera-controller-zoom-mode-control',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, CameraControllerFeatureControlComponent, IconComponent, TooltipDirective],
  templateUrl: './zoom-mode-control.component.html',
  styleUrl: './zoom-mode-control.component.css',
})
export class CameraControllerZoomModeControlComponent {
  readonly currentZoomMode = input.required<enumVideoMode>();
  readonly zoomModes = input.required<readonly Choice[]>();
  readonly zoomSpeeds = input.required<readonly Choice[]>();
  readonly selectedSpeed = input<number>();
  /** By the organisation. */
  readonly isSpeedLocked = input(false);
  readonly isAndroidVideoBar = input(false);
  readonly zoomModeChange = output<enumVideoMode>();
  readonly zoomSpeedChange = output<number>();

  private readonly questions = inject(QuestionsService);

  protected readonly managedNote = managedNote;
  /**
   * FULL_SCREEN stands for automatic zoom being off; any other mode counts as on.
   */
  protected readonly isOn = computed(() => this.currentZoomMode() !== enumVideoMode.FULL_SCREEN);
  /** A camera that is steered by hand returns to the mode that it had before. */
  protected readonly selectedZoom = linkedSignal<enumVideoMode, enumVideoMode>({
    source: this.currentZoomMode,
    // If FRAMORA is followed by FULL_SCREEN, FRAMORA stays selected. When FULL_SCREEN is the very
    // first mode there is no previous value, and FRAMORA is the fallback.
    computation: (mode, previous) =>
      mode === enumVideoMode.FULL_SCREEN ? (previous?.value ?? enumVideoMode.FRAMORA) : mode,
  });
  /**
   * The general text appears when the selected mode isn't among the offered ones.
   */
  protected readonly title = computed(
    () => this.zoomModes().find(({ key }) => key === this.selectedZoom())?.value ?? 'Automatic zoom',
  );
  protected readonly lists = computed(() => {
    const modes = {
      title: this.isAndroidVideoBar() ? 'Video modes' : 'Automatic Zoom modes',
      explanation: this.isAndroidVideoBar() ? explanations.videoModes : explanations.modes,
      choices: this.zoomModes(),
      chosen: this.selectedZoom() as number | undefined,
      // An arrow function keeps `this` bound when the template calls it through the list.
      choose: (key: number) => this.chooseMode(key),
      isLocked: false,
    };
    const speeds = {
      title: 'Automatic Zoom speed',
      explanation: explanations.speeds,
      choices: this.isAndroidVideoBar() ? [] : this.zoomSpeeds(),
      chosen: this.selectedSpeed(),
      choose: (key: number) => this.zoomSpeedChange.emit(key),
      isLocked: this.isSpeedLocked(),
    };
    // An empty list is dropped with its title, which is how an Android video bar, given no speeds
    // above, loses that section.
    return [modes, speeds].filter(({ choices }) => choices.length > 0);
  });

  protected toggle(isOn: boolean): void {
    // Emits only; isOn follows when the parent hands back the new mode.
    this.zoomModeChange.emit(isOn ? this.selectedZoom() : enumVideoMode.FULL_SCREEN);
  }

  protected explain(explanation: Question<void>): void {
    void this.questions.ask(explanation);
  }

  /** While the camera is steered by hand, the choice waits for the switch. */
  private chooseMode(mode: enumVideoMode): void {
    // With the zoom on, the selection follows through currentZoomMode once the parent has taken
    // the mode. With it off, nothing is emitted: the choice is stored here, and toggle(true) sends
    // it later.
    if (this.isOn()) this.zoomModeChange.emit(mode);
    else this.selectedZoom.set(mode);
  }
}
