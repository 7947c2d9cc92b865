/*
 * Shows one fixed sentence about the missing connection, with no inputs and no state.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';

@Component({
  selector: 'app-network-not-connected',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '<p>The Morva device is currently not connected to a network.</p>',
})
export class NetworkNotConnectedComponent {}
