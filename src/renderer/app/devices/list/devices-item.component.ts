import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { type SerializedDevice } from '@shared/models';
import { displayName, tileNameLines } from '../device-name';
import { ImagesServiceService } from '../images.service';

/** One device in the list. */
@Component({
  selector: 'app-device-tile',
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './devices-item.component.html',
  styleUrl: './devices-item.component.css',
  host: { role: 'group', '[attr.aria-label]': 'name()' },
})
export class DevicesItemComponent {
  readonly device = input.required<SerializedDevice>();

  private readonly images = inject(ImagesServiceService);
  protected readonly name = computed(() => displayName(this.device()));
  protected readonly nameLines = computed(() => tileNameLines(this.device()));
  private readonly placeholder = computed(() =>
    this.images.getUnknownImageThumnail(this.device().isVideoSupported),
  );
  protected readonly imageUrl = linkedSignal(() => this.device().deviceImageUrl || this.placeholder());

  protected onDeviceImageError(): void {
    this.imageUrl.set(this.placeholder());
  }
}
