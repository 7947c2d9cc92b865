/*
 * Renders a list of legal sections, numbered by their places, and picks the markup of each clause
 * by its form: plain text, subheading, mail link or web link. Mail links are ordinary anchors,
 * while web links are buttons that go through the desktop bridge.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, inject, input } from '@angular/core';
import { ButtonComponent } from '../../../controls/button/button.component';
import { DesktopBridgeService } from '../../../window/desktop-bridge.service';
import { type LegalSection } from './legal-text';

/** Numbered sections of a legal text. */
@Component({
  selector: 'app-legal-sections',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent],
  template: `
    @for (section of sections(); track section.title; let index = $index) {
      <p class="title">{{ index + 1 }}. {{ section.title }}</p>
      @for (clause of section.clauses; track $index) {
        @if (isText(clause)) {
          <p>
            {{ numbersClauses() && !section.isUnnumbered ? index + 1 + '.' + ($index + 1) + ' ' : ''
            }}{{ clause }}
          </p>
        } @else if ('subheading' in clause) {
          <p class="title">{{ clause.subheading }}</p>
        } @else if (clause.address.startsWith('mailto:')) {
          <p>
            {{ clause.before }}<a appButton="link" [href]="clause.address">{{ clause.link }}</a
            >{{ clause.after }}
          </p>
        } @else {
          <p>
            {{ clause.before
            }}<button appButton="link" (click)="desktop.openExternalLink(clause.address)">
              {{ clause.link }}</button
            >{{ clause.after }}
          </p>
        }
      }
    }
  `,
  styles: `
    p {
      margin-top: var(--space-2);
    }

    .title {
      margin-top: var(--space-5);
      font-weight: var(--bold);
    }
  `,
})
export class LegalSectionsComponent {
  readonly sections = input.required<readonly LegalSection[]>();
  /**
   * The bare attribute counts as true. The second clause of the third section then starts with
   * '3.2'. Subheadings and links show no number but still take a place, so the text after them
   * skips one.
   */
  readonly numbersClauses = input(false, { transform: booleanAttribute });

  protected readonly desktop = inject(DesktopBridgeService);

  /**
   * Has to be asked before `'subheading' in clause`, since `in` throws on a string.
   */
  protected isText(clause: unknown): clause is string {
    return typeof clause === 'string';
  }
}
