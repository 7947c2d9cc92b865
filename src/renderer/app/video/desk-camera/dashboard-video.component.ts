import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TabItemComponent } from '../../controls/tabs/tab-item.component';
import { TabsComponent } from '../../controls/tabs/tabs.component';
import { DashboardImageComponent } from './dashboard-image.component';
import { DashboardPtzComponent } from './dashboard-ptz.component';

/** The window that steers one camera. */
@Component({
  selector: 'app-dashboard-video',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DashboardImageComponent, DashboardPtzComponent, TabItemComponent, TabsComponent],
  template: `
    <tabs stretch>
      <tab-item tabTitle="Pan Tilt Zoom"><dashboard-ptz /></tab-item>
      <tab-item tabTitle="Image Quality"><dashboard-image /></tab-item>
    </tabs>
  `,
  styles: `
    :host {
      display: block;
      height: 100%;
      background: var(--page);
    }
  `,
})
export class DashboardVideoComponent {}
