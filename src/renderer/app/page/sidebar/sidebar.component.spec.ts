import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, RouterOutlet, provideRouter } from '@angular/router';
import { MainEvents, NpsFeedbackEvents } from '@shared/events';
import { installBridge } from '../../../testing/fake-bridge';
import { SidebarNpsService } from './sidebar-nps.service';
import { SidebarComponent } from './sidebar.component';

@Component({
  imports: [SidebarComponent, RouterOutlet],
  template: '<sidebar delayOnLeave /><router-outlet />',
})
class Devices {}

@Component({ selector: 'app-device', template: 'one device' })
class Device {}

@Component({ imports: [RouterOutlet], template: '<router-outlet />' })
class Window {}

describe('SidebarComponent', () => {
  async function open(address: string) {
    vi.useFakeTimers();
    const bridge = installBridge();
    TestBed.configureTestingModule({
      providers: [
        provideRouter([
          { path: '', pathMatch: 'full', redirectTo: 'devices' },
          { path: 'devices', component: Devices, children: [{ path: 'device', component: Device }] },
          ...['updates', 'settings', 'feedback', 'help'].map((path) => ({ path, component: Device })),
        ]),
      ],
    });
    const router = TestBed.inject(Router);
    const window = TestBed.createComponent(Window);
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
      items: () => [...root.querySelectorAll('.item:not(.away)')].map(({ id }) => id),
      back: () => root.querySelector<HTMLElement>('.back'),
      dots: () => [...root.querySelectorAll('.item:has(.dot)')].map(({ id }) => id),
    };
  }

  afterEach(() => {
    TestBed.resetTestingModule();
    vi.useRealTimers();
  });

  it('gives way to a back button on a child page, and returns with it', async () => {
    const { router, after, items, back } = await open('/');
    expect(items()).toEqual(['device', 'pairing', 'updates', 'settings', 'help']);

    void router.navigateByUrl('/devices/device');
    await after(40);
    expect(items()).toEqual(['updates', 'settings', 'help']);
    expect(back()).toBeNull();
    await after(80);
    expect(items()).toEqual([]);

    back()!.click();
    await after(400);
    expect([router.url, back(), items().length]).toEqual(['/devices/device', null, 5]);
    await after(50);
    expect(router.url).toBe('/devices');
  });

  it('leaves a user alone who has gone elsewhere meanwhile', async () => {
    const { router, after } = await open('/devices/device');
    TestBed.inject(SidebarNpsService).goBack();
    void router.navigateByUrl('/help');
    await after(1000);
    expect(router.url).toBe('/help');
  });

  it('shows feedback only where it is wanted, with a dot while ratings are due', async () => {
    const { bridge, after, items, dots } = await open('/');
    bridge.push(MainEvents.UpdateShowFeedback, true);
    bridge.push(NpsFeedbackEvents.SetNpsCount, 1);
    await after(0);
    expect([items().at(-2), dots()]).toEqual(['feedback', ['feedback']]);
  });
});
