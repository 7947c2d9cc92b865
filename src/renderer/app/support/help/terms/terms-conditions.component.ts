/*
 * Supplies the template with the legal texts and the number of the tab to open. That number
 * follows the `index` query parameter: 1 opens the privacy policy, and a missing one becomes 0,
 * the licence agreement. The route hands out its current parameters at once, which `requireSync`
 * relies on, so the right tab is known from the first render.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { map } from 'rxjs';
import { AutoFocusDirective } from '../../../controls/forms/auto-focus.directive';
import { TabItemComponent } from '../../../controls/tabs/tab-item.component';
import { TabsComponent } from '../../../controls/tabs/tabs.component';
import { LegalSectionsComponent } from './legal-sections.component';
import { latestUpdate } from './legal-text';
import * as licence from './licence-agreement';
import * as privacy from './privacy-policy';

/** The licence agreement and the privacy policy, to read and to copy from. */
@Component({
  selector: 'app-terms-conditions',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AutoFocusDirective, LegalSectionsComponent, TabItemComponent, TabsComponent],
  templateUrl: './terms-conditions.component.html',
  styleUrl: './terms-conditions.component.css',
})
export class TermsConditionsComponent {
  /**
   * A template sees only members of its class, so the imported texts are repeated as fields.
   */
  protected readonly latestUpdate = latestUpdate;
  protected readonly licence = licence;
  protected readonly privacy = privacy;

  /** Anything that is no number opens the first text. */
  protected readonly tabIndex = toSignal(
    inject(ActivatedRoute).queryParamMap.pipe(map((query) => Number(query.get('index')) || 0)),
    { requireSync: true },
  );
}
