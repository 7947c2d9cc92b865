/*
 * Shows the setup dialog and switches its content with the store's `basicFlowState`: the define
 * page first, the save page in both other states. It provides the store itself, so both pages
 * inject the same instance and what is typed survives a step back. The store's values also decide
 * whether there are edits to protect.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { protectEdits } from '../../devices/protect-edits';
import { BootstrapModalComponent } from '../../controls/dialogs/bootstrap-modal.component';
import { RoomBoundaryStore } from '../room-boundary-store';
import { RoomBoundaryBasicDefineComponent } from './room-boundary-basic-define.component';
import { RoomBoundaryBasicSaveTemplateComponent } from './room-boundary-basic-save-template.component';

/** Sets up a new space for the camera whose settings are open. */
@Component({
  selector: 'app-room-boundary-basic-mode-container',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BootstrapModalComponent,
    RoomBoundaryBasicDefineComponent,
    RoomBoundaryBasicSaveTemplateComponent,
  ],
  providers: [RoomBoundaryStore],
  template: `
    <bootstrap-modal size="page" [isOpen]="true" [showFooter]="false">
      <h2 slot="header">Roomwise setup</h2>
      <div slot="content">
        @if (store.basicFlowState() === 'DEFINE_BOUNDARY_BASIC') {
          <app-room-boundary-basic-define />
        } @else {
          <app-room-boundary-basic-save-template />
        }
      </div>
    </bootstrap-modal>
  `,
})
export class RoomBoundaryBasicModeContainerComponent {
  protected readonly store = inject(RoomBoundaryStore);

  constructor() {
    const { basicFlowState, depth, device, templateName, width } = this.store;
    // Both arguments are functions, so they read the signals when called. A width of 3 alone
    // already counts as an edit; after a successful save nothing does, though the fields keep
    // their values.
    protectEdits(
      () => device().deviceId,
      () => basicFlowState() !== 'BOUNDARY_SUCCESSFULLY_DEFINED' && !!(depth() || width() || templateName()),
    );
  }
}
