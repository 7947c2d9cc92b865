/*
 * Checks that AppComponent draws all views during Enter and pointerdown, by reading the state of a
 * small form's button right before and right after each event, with no wait between.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { installBridge } from '../testing/fake-bridge';
import { AppComponent } from './app.component';

@Component({
  template: `
    <input #name (input)="text.set(name.value)" />
    <button [disabled]="!text() || isSaving()" (click)="isSaving.set(true)">Save</button>
  `,
})
class Form {
  readonly text = signal('');
  protected readonly isSaving = signal(false);
}

it('lets a press find its button as the text and the press before have left it, however fast it follows', async () => {
  installBridge({});
  TestBed.configureTestingModule({ providers: [provideRouter([])] });
  // Wanted only for its listeners on the document; the form is a view of its own.
  TestBed.createComponent(AppComponent);
  const page = TestBed.createComponent(Form);
  await page.whenStable();
  const [field, button] = page.nativeElement.children as [HTMLInputElement, HTMLButtonElement];
  // The events must bubble up to the document to reach those listeners.
  document.body.append(page.nativeElement);

  field.value = 'Ada';
  field.dispatchEvent(new Event('input'));
  expect(button.disabled).toBe(true);
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  expect(button.disabled).toBe(false);

  button.click();
  // The click has set isSaving, but nothing has drawn it yet.
  expect(button.disabled).toBe(false);
  button.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  expect(button.disabled).toBe(true);
});
