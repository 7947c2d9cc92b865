/*
 * Root component that brings the app's controls together on one page and holds the sample data for
 * them. Most fields are fixed once the component is created; what changes later lives in form
 * controls, the dialog signal and the toast service. The samples deliberately include awkward
 * cases, such as a name too long for its field and a disabled option.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { BusyComponent } from '../app/controls/busy.component';
import { ButtonComponent, type ButtonLook } from '../app/controls/button/button.component';
import { CountdownComponent } from '../app/controls/countdown/countdown.component';
import { BootstrapModalComponent } from '../app/controls/dialogs/bootstrap-modal.component';
import {
  DropdownControlComponent,
  type DropdownControlOption,
} from '../app/controls/forms/dropdown-control.component';
import { FormPasswordComponent } from '../app/controls/forms/form-password.component';
import { FormSelectComponent } from '../app/controls/forms/form-select.component';
import { InputCounterComponent } from '../app/controls/forms/input-counter.component';
import { InputRegexDirective } from '../app/controls/forms/input-regex.directive';
import { SegmentedControlComponent } from '../app/controls/forms/segmented-control.component';
import { SliderComponent } from '../app/controls/forms/slider.component';
import { ToggleButtonTextComponent } from '../app/controls/forms/toggle-button-text.component';
import { UnitConversionPipe } from '../app/controls/forms/unit-conversion.pipe';
import { HintComponent } from '../app/controls/hint.component';
import { IconComponent } from '../app/controls/icon/icon.component';
import { type IconName, icons } from '../app/controls/icon/icons';
import { OfflineSnackComponent } from '../app/connection/offline-snack.component';
import { SvgIconComponent } from '../app/controls/icon/svg-icon.component';
import { TabItemComponent } from '../app/controls/tabs/tab-item.component';
import { TabsComponent } from '../app/controls/tabs/tabs.component';
import { ToastComponent } from '../app/controls/toasts/toast.component';
import { ToastService } from '../app/controls/toasts/toast.service';
import { TooltipDirective } from '../app/controls/tooltip/tooltip.directive';

@Component({
  selector: 'app-root',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BootstrapModalComponent,
    ButtonComponent,
    BusyComponent,
    CountdownComponent,
    HintComponent,
    DropdownControlComponent,
    FormPasswordComponent,
    FormSelectComponent,
    IconComponent,
    InputCounterComponent,
    InputRegexDirective,
    ReactiveFormsModule,
    SegmentedControlComponent,
    SliderComponent,
    SvgIconComponent,
    TabItemComponent,
    TabsComponent,
    ToastComponent,
    ToggleButtonTextComponent,
    TooltipDirective,
    UnitConversionPipe,
  ],
  templateUrl: './controls.component.html',
  styleUrl: './controls.component.css',
})
export class ControlsComponent {
  protected readonly toasts = inject(ToastService);
  /**
   * The literal types 'light' and 'dark' are also the keys of languagesOfTone, so a tone can be
   * used to look up its options.
   */
  protected readonly tones = ['light', 'dark'] as const;
  protected readonly looks: readonly ButtonLook[] = ['primary', 'secondary', 'quiet', 'link'];
  /**
   * Taken from the icon table, so a new icon is included without a change here. The cast is needed
   * because Object.keys is typed as returning plain strings.
   */
  protected readonly iconNames = Object.keys(icons) as IconName[];
  /**
   * Written by hand as plain strings: the compiler doesn't notice when a drawing is renamed.
   */
  protected readonly drawings = [
    'Information-lg',
    'wi-fi',
    'wi-fi-75',
    'wi-fi-50',
    'wi-fi-25',
    'wi-fi-not-available',
  ];
  protected readonly regions = [
    { id: 1, name: 'Europe' },
    { id: 2, name: 'North America, with a name that is longer than its field' },
    { id: 3, name: 'Asia' },
  ];
  /**
   * The starting values are ids from regions: 1 is Europe, 2 the entry with the overlong name.
   */
  protected readonly region = new FormControl(1);
  protected readonly longRegion = new FormControl(2);
  protected readonly password = new FormControl('secret');
  /**
   * Text, not a number, as typed input would be.
   */
  protected readonly port = new FormControl('8080');
  /**
   * Counted from the creation of the component: 95,000 ms is 1 minute 35 seconds, so the time
   * passes while the page stays open.
   */
  protected readonly soon = new Date(Date.now() + 95_000);
  /**
   * One signal for both dialogs, so the short and the long one can't be open together; undefined
   * means neither is. Being a signal, it refreshes the view under OnPush when the template reads
   * it.
   */
  protected readonly openDialog = signal<'short' | 'long' | undefined>(undefined);
  /**
   * The numbers 1 to 14, as the index starts at 0.
   */
  protected readonly paragraphs = Array.from({ length: 14 }, (_, index) => index + 1);

  /**
   * Builds new objects on each call. One option is active, one is plain and one is disabled, so
   * each state occurs once.
   */
  protected languages(): DropdownControlOption[] {
    return [
      { id: 'en', label: 'English', active: true },
      { id: 'da', label: 'Dansk', active: false },
      { id: 'ja', label: '日本語', active: false, disabled: true },
    ];
  }
  /**
   * Two calls, not one shared list: changing an option under one tone leaves the other tone's list
   * as it was. The field is built once, so the lists keep their identity between renderings.
   */
  protected readonly languagesOfTone = { light: this.languages(), dark: this.languages() };

  protected openSnack(): void {
    // Hands over the component class, not an instance.
    this.toasts.toastComponent(OfflineSnackComponent);
  }
}
