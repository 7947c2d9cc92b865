/*
 * Puts the guarded input and the password field on one page with real form controls, and checks
 * that field and form still agree after typing.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { FormPasswordComponent } from './form-password.component';
import { InputRegexDirective } from './input-regex.directive';

@Component({
  imports: [FormPasswordComponent, InputRegexDirective, ReactiveFormsModule],
  template: `
    <input inputRegex="^[0-9]{0,5}$" [formControl]="port" />
    <form-password [formControl]="password" />
  `,
})
class Page {
  readonly port = new FormControl('8080');
  readonly password = new FormControl('');
}

function open() {
  const page = TestBed.createComponent(Page);
  page.detectChanges();
  const [port, password]: HTMLInputElement[] = page.nativeElement.querySelectorAll('input');
  // Follows the browser's order: the guard remembers the text it finds at `keydown`, then the text
  // changes, then `input` tells the form.
  const type = (field: HTMLInputElement, text: string) => {
    field.dispatchEvent(new KeyboardEvent('keydown', { key: text.at(-1) }));
    field.value = text;
    field.dispatchEvent(new Event('input'));
  };
  return { ...page.componentInstance, page, type, fields: { port, password } };
}

// The pattern allows up to five digits, so a letter or a sixth digit brings back 8080, while an
// empty field passes.
it.each([
  ['80805', '80805'],
  ['8080a', '8080'],
  ['808012', '8080'],
  ['', ''],
])('a guarded field that comes to hold "%s" keeps "%s", and so does its form', async (typed, kept) => {
  const { port, fields, type } = open();
  type(fields.port, typed);
  // The guard checks in a timeout of its own, which was set earlier and so runs before this one.
  await new Promise((resolve) => setTimeout(resolve));
  expect([fields.port.value, port.value]).toEqual([kept, kept]);
});

it('a password stays when it is shown, and the focus with it', () => {
  const { page, password, fields, type } = open();
  // An element outside the document can't hold the focus.
  document.body.append(page.nativeElement);
  type(fields.password, 'secret');
  page.nativeElement.querySelector('form-password button').click();
  page.detectChanges();
  expect([fields.password.type, fields.password.value, password.value]).toEqual(['text', 'secret', 'secret']);
  // The input was looked up before the click, so this also fails if showing the password replaces
  // the element.
  expect(document.activeElement).toBe(fields.password);
});
