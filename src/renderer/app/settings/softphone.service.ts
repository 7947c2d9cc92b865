import { DestroyRef, Injectable, inject } from '@angular/core';
import { SoftphoneEvents } from '@shared/events';
import { type SoftphoneData } from '@shared/models';
import { Observable, map, shareReplay } from 'rxjs';
import { IpcWrapperService } from '../window/channels/ipc-wrapper.service';

/** The softphones that the program works with. Asked for once, when somebody first wants to know. */
@Injectable({ providedIn: 'root' })
export class SoftphoneService {
  private readonly ipc = inject(IpcWrapperService);
  private readonly owner = inject(DestroyRef);

  private readonly data$ = new Observable<SoftphoneData>((subscriber) => {
    const next = (data: SoftphoneData) => subscriber.next(data);
    // Whoever subscribes first may be gone long before the others.
    const stop = this.ipc.on(SoftphoneEvents.SendData, next, this.owner);
    this.ipc.invoke(SoftphoneEvents.GetData).then(next, (failure) => subscriber.error(failure));
    return stop;
  }).pipe(shareReplay({ bufferSize: 1, refCount: false }));

  private readonly softphoneList$ = this.data$.pipe(map(({ softphoneList }) => softphoneList ?? []));
  private readonly softphoneActiveList$ = this.data$.pipe(
    map(({ softphoneActiveList }) =>
      [...(softphoneActiveList ?? [])].sort((a, b) => (a.name ?? '').localeCompare(b.name ?? '')),
    ),
    shareReplay({ bufferSize: 1, refCount: false }),
  );

  /** Every softphone with its state. */
  getSoftphoneArrayObservable(): typeof this.softphoneList$ {
    return this.softphoneList$;
  }

  /** Those that can be chosen, by name. */
  getSoftphoneActiveArrayObservable(): typeof this.softphoneActiveList$ {
    return this.softphoneActiveList$;
  }
}
