/*
 * Follows one shortcut through its life: a page component registers it with its own DestroyRef,
 * keys are pressed, and the page is destroyed.
 */
import { Component, DestroyRef, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { KeyboardShortcutsService } from './keyboard-shortcuts.service';

it('a shortcut takes exactly its keys, as long as its page is open', () => {
  const pressed: string[] = [];

  @Component({ template: '' })
  class Page {
    constructor() {
      inject(KeyboardShortcutsService).add('ctrl+shift+u', () => pressed.push('u'), inject(DestroyRef));
    }
  }
  const page = TestBed.createComponent(Page);
  const press = (init: KeyboardEventInit) =>
    document.dispatchEvent(new KeyboardEvent('keydown', { ...init, cancelable: true }));

  const isLeftToOthers = [
    press({ key: 'U', ctrlKey: true, shiftKey: true }),
    press({ key: 'u', ctrlKey: true }),
  ];
  page.destroy();
  press({ key: 'U', ctrlKey: true, shiftKey: true });

  expect([pressed, isLeftToOthers]).toEqual([['u'], [false, true]]);
});
