/*
 * Tests how a signing request gets from the device to a file or to the clipboard. A fake bridge
 * stands in for the other side of the channels: it hands out prepared answers in order and records
 * what is sent, and the tests check those records along with the messages on the screen. Some
 * answers are promises that the test holds back, which makes it possible to act while the device
 * is still being asked.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import {
  ClipboardEvents,
  DialogEvents,
  FileServiceEvents,
  NetworkAuthenticationEvents,
} from '@shared/events';
import { installBridge } from '../../../testing/fake-bridge';
import { NetworkCertificateStep1Component } from './network-certificate-step1.component';

describe('NetworkCertificateStep1Component', () => {
  /** @param requests what the device answers, one after another */
  async function open(...requests: (string | Promise<string>)[]) {
    const bridge = installBridge({
      // Each question uses up one answer, so the order of the arguments must match the order of
      // the presses.
      [NetworkAuthenticationEvents.GetCertificateSigningRequest]: () => requests.shift(),
      [FileServiceEvents.GetSpecialDirectory]: ({ fileName }: { fileName: string }) =>
        `/downloads/${fileName}`,
      [DialogEvents.ShowSaveDialog]: () => ({ canceled: false, filePath: '/chosen.csr' }),
    });
    TestBed.configureTestingModule({ providers: [provideRouter([])] });
    const step = TestBed.createComponent(NetworkCertificateStep1Component);
    step.componentRef.setInput('deviceId', '1');
    step.componentRef.setInput('deviceName', 'Room 3/4');
    await step.whenStable();
    const root: HTMLElement = step.nativeElement;
    // Relies on the download button coming before the copy button in the template.
    const [download, copy] = root.querySelectorAll('button');
    const press = async (button: HTMLElement) => {
      button.click();
      // The component works on after the click, so this waits until no button is marked as busy.
      await vi.waitUntil(() => !root.querySelector('[aria-busy]'));
      await step.whenStable();
    };
    const said = (role: string) => root.querySelector(`[role=${role}]`)!.textContent;
    return { bridge, step, download, copy, press, said };
  }

  it('saves the request where the user wants it, under a name that files can have', async () => {
    const { bridge, download, press } = await open('REQUEST');
    await press(download);

    const [[{ defaultPath }]] = bridge.sentOn(DialogEvents.ShowSaveDialog) as [[{ defaultPath: string }]];
    // The slash of "Room 3/4" has become an underscore, and the time stamp has eight digits for
    // the date and six for the time.
    expect(defaultPath).toMatch(/^\/downloads\/Room 3_4_\d{8}T\d{6}\.csr$/);
    expect(bridge.sentOn(FileServiceEvents.WriteToFile)).toEqual([
      [{ filePath: '/chosen.csr', data: 'REQUEST' }],
    ]);
  });

  it('says "Copied" only once it is, and forgets an error with the next success', async () => {
    // An empty answer counts as a failure, so the first press brings the error and the second the
    // success.
    const { bridge, copy, press, said } = await open('', 'REQUEST');
    await press(copy);
    expect([said('status'), said('alert')]).toEqual(['', expect.stringContaining('while copying')]);

    await press(copy);
    expect([said('status'), said('alert')]).toEqual(['Copied', '']);
    expect(bridge.sentOn(ClipboardEvents.CopyText)).toEqual([['REQUEST']]);
  });

  it('copies the request while the device is still asked for the file', async () => {
    // The first answer never comes, so the download stays busy for good. The buttons are clicked
    // directly because the press helper would wait for it.
    const { bridge, download, copy } = await open(new Promise(() => undefined), 'REQUEST');
    download.click();
    copy.click();
    await vi.waitFor(() => expect(bridge.sentOn(ClipboardEvents.CopyText)).toEqual([['REQUEST']]));
  });

  it('asks nothing of users who have gone on', async () => {
    let answer: (request: string) => void = () => undefined;
    const { bridge, step, download } = await open(new Promise((resolve) => (answer = resolve)));
    download.click();
    await step.whenStable();
    // Destroyed while the question is open; the answer given afterwards must not bring up a save
    // dialog.
    step.destroy();
    answer('REQUEST');
    // A turn of the timer queue lets the pending promise callbacks run first, so a dialog that was
    // wrongly opened would have been recorded by now.
    await new Promise((resolve) => setTimeout(resolve));
    expect(bridge.sentOn(DialogEvents.ShowSaveDialog)).toEqual([]);
  });
});
