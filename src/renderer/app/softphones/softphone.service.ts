import { Injectable } from '@angular/core';
import { SoftphoneEvents } from '@shared/events';
import { map, shareReplay } from 'rxjs';
import { fromIpcEvent } from '../channels/ipc-streams';

/** The softphones that the program works with. Asked for once, when somebody first wants to know. */
@Injectable({ providedIn: 'root' })
export class SoftphoneService {
  private readonly data$ = fromIpcEvent(SoftphoneEvents.GetData, SoftphoneEvents.SendData).pipe(
    map(([data]) => data),
    shareReplay({ bufferSize: 1, refCount: false }),
  );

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
