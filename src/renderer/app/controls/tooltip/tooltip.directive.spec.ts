/*
 * Opens a tooltip by a pointer event and checks that it takes no presses.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TooltipDirective } from './tooltip.directive';

@Component({ imports: [TooltipDirective], template: '<button appTooltip="Close window">×</button>' })
class Page {}

it('lets a press through while it lies on what it explains', () => {
  const page = TestBed.createComponent(Page);
  page.detectChanges();
  page.nativeElement.querySelector('button').dispatchEvent(new MouseEvent('mouseenter'));
  // Searched in the whole document, as the overlay lies outside the page's element; its parent is
  // the pane that the directive styles.
  const tooltip = document.querySelector('app-tooltip')!;
  for (const part of [tooltip, tooltip.parentElement!])
    expect(getComputedStyle(part).pointerEvents).toBe('none');
});
