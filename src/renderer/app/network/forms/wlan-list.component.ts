import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { type WlanNetwork } from '@shared/models';
import { BusyComponent } from '../../controls/busy.component';
import { ButtonComponent } from '../../controls/button/button.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { mapFrequency } from './network-texts';
import { SignalStrengthComponent } from './signal-strength.component';
import { UnsecureNetworkInfoComponent } from './unsecure-network-info.component';
import { placeOf, securityOfNetwork } from './wlan-networks';

/** The wireless networks around a device. The page keeps which of them is picked. */
@Component({
  selector: 'app-wlan-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BusyComponent,
    ButtonComponent,
    IconComponent,
    SignalStrengthComponent,
    TooltipDirective,
    UnsecureNetworkInfoComponent,
  ],
  templateUrl: './wlan-list.component.html',
  styleUrl: './wlan-list.component.css',
})
export class WlanListComponent {
  readonly deviceName = input('Morva Device');
  readonly model = input<readonly WlanNetwork[]>([]);
  readonly selectedWlanNetwork = input<WlanNetwork>();
  readonly loading = input(false);
  /** Nothing: the user has dropped the pick. */
  readonly selectedElement = output<WlanNetwork | undefined>();
  readonly addWlanNetwork = output<void>();

  /** Of the pick, or of the one that was dropped last. */
  protected readonly isNetworkUnsecure = linkedSignal<WlanNetwork | undefined, boolean>({
    source: this.selectedWlanNetwork,
    computation: (picked, former) => (picked ? !picked.isNetworkSecure : !!former?.value),
  });
  protected readonly rows = computed(() => {
    const picked = this.selectedWlanNetwork();
    return this.model().map((network) => {
      const { name, safety } = securityOfNetwork(network);
      const isSupported = safety > 0;
      return {
        network,
        isSupported,
        key: placeOf(network),
        isPicked: !!picked && placeOf(picked) === placeOf(network),
        tooltip: isSupported
          ? `Security: ${name}\nNetwork frequency: ${mapFrequency(network.frequency)}`
          : `The ${this.deviceName()} can only connect to a supported secure Wi-Fi network.`,
      };
    });
  });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const injector = inject(Injector);
    // Signals sway, and a row that changes its place would lose the keyboard's focus.
    effect(() => {
      this.rows();
      const focused = host.querySelector<HTMLElement>('li :focus');
      if (focused) afterNextRender(() => focused.focus({ preventScroll: true }), { injector });
    });
  }

  protected onSelect(
    { network, isSupported, isPicked }: ReturnType<typeof this.rows>[number],
    isSecondClick: boolean,
  ): void {
    // Whoever double-clicks a network wants it.
    if (!isSupported || (isPicked && isSecondClick)) return;
    this.selectedElement.emit(isPicked ? undefined : network);
  }
}
