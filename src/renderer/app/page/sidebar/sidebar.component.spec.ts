/*
 * Runs the rail with a real router, a fake bridge and a fake clock, in small pages that imitate
 * the window's layout. The open helper builds all this at an address and returns what the tests
 * act on and look at. Time passes only through its after function, so a test can stop in the
 * middle of the rail's 450 ms delay and look at what holds there.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, RouterOutlet, provideRouter } from '@angular/router';
import { MainEvents, NpsFeedbackEvents } from '@shared/events';
import { installBridge } from '../../../testing/fake-bridge';
import { SidebarComponent } from './sidebar.component';

/**
 * The child page is shown in an outlet within this page, so the rail stays alive beside it and can
 * lead back. The button is what the focus has to return to.
 */
@Component({
  imports: [SidebarComponent, RouterOutlet],
  template: '<sidebar delayOnLeave /><button id="tile">Open</button><router-outlet />',
})
class Devices {}

/**
 * Has a rail of its own, so going from the devices to such a page destroys one rail and creates
 * another.
 */
@Component({ selector: 'app-other', imports: [SidebarComponent], template: '<sidebar />' })
class Other {}

@Component({ selector: 'app-device', template: 'one device' })
class Device {}

@Component({ imports: [RouterOutlet], template: '<router-outlet />' })
class Window {}

const back = (root: HTMLElement) => root.querySelector<HTMLElement>('.back');

describe('SidebarComponent', () => {
  async function open(address: string) {
    // The fake clock comes first, so that each timer which the router or the rail sets is a fake
    // one.
    vi.useFakeTimers();
    const bridge = installBridge();
    TestBed.configureTestingModule({
      providers: [
        provideRouter([
          { path: '', pathMatch: 'full', redirectTo: 'devices' },
          { path: 'devices', component: Devices, children: [{ path: 'device', component: Device }] },
          ...['updates', 'settings', 'feedback', 'help'].map((path) => ({ path, component: Other })),
        ]),
      ],
    });
    const router = TestBed.inject(Router);
    const window = TestBed.createComponent(Window);
    // Moves the clock and lets promises settle on the way, then has Angular bring the templates
    // and effects up to date.
    const after = async (milliseconds: number) => {
      await vi.advanceTimersByTimeAsync(milliseconds);
      TestBed.tick();
    };
    void router.navigateByUrl(address);
    await after(0);
    const root: HTMLElement = window.nativeElement;
    return {
      bridge,
      router,
      after,
      root,
      items: () => [...root.querySelectorAll('.item')].map(({ id }) => id),
      dots: () => [...root.querySelectorAll('.item:has(.dot)')].map(({ id }) => id),
    };
  }

  afterEach(() => {
    // The rail clears its timer when it is destroyed, so this happens while the clock that made
    // the timer is still in place.
    TestBed.resetTestingModule();
    vi.useRealTimers();
  });

  it('gives way to a back button on a child page, wherever the user comes from', async () => {
    const { router, after, root } = await open('/');
    expect(back(root)).toBeNull();

    // From /devices the rail is there already and hears of the navigation; from /updates a new
    // rail is made during it.
    for (const start of ['/devices', '/updates']) {
      await router.navigateByUrl(start);
      await router.navigateByUrl('/devices/device');
      await after(0);
      back(root)!.click();
      // At 400 ms the button has gone but the address is unchanged, as the delay is 450 ms. The 50
      // ms after that complete it.
      await after(400);
      expect([router.url, back(root)]).toEqual(['/devices/device', null]);
      await after(50);
      expect(router.url).toBe('/devices');
    }
  });

  // Another page takes the rail and its timer away. The same address makes the router skip the
  // navigation, upon which the rail gives up leaving and shows its button again.
  it.each(['/help', '/devices/device'])('leaves a user alone who has chosen %s meanwhile', async (page) => {
    const { router, after, root } = await open('/devices/device');
    back(root)!.click();
    await after(200);
    void router.navigateByUrl(page);
    await after(1000);
    expect([router.url, !!back(root)]).toEqual([page, page !== '/help']);
  });

  it('brings the focus back to what led to the page, and to the same item in the rail of the next', async () => {
    const { router, after, root } = await open('/');
    document.body.append(root);
    const focused = () => document.activeElement?.id;

    root.querySelector<HTMLElement>('#tile')!.focus();
    await router.navigateByUrl('/devices/device');
    await after(0);
    // The button vanishes while it has the focus, so the tile has it afterwards only if the rail
    // gives it back.
    back(root)!.focus();
    back(root)!.click();
    await after(450);
    expect(focused()).toBe('tile');

    root.querySelector<HTMLElement>('#updates')!.focus();
    await router.navigateByUrl('/updates');
    await after(0);
    // The rail of /devices went with its page, so the focused item can only be the one in the new
    // rail.
    expect([focused(), document.activeElement?.isConnected]).toEqual(['updates', true]);
  });

  it('shows feedback only where it is wanted, with a dot while ratings are due', async () => {
    const { bridge, after, items, dots } = await open('/');
    bridge.push(MainEvents.UpdateShowFeedback, true);
    bridge.push(NpsFeedbackEvents.SetNpsCount, 1);
    await after(0);
    // Help comes last and feedback right before it, hence the index -2.
    expect([items().at(-2), dots()]).toEqual(['feedback', ['feedback']]);
  });
});
