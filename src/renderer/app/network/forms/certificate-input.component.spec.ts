/*
 * Checks which certificate the input ends up with, and which problem it shows, for files and for
 * pasted text. Each test opens a fresh component and works through the DOM: the helpers fill the
 * file chooser or the text area, fire the matching event and wait until the component is stable.
 * The tests then compare the public certificate with the alerts on the screen.
 */
import { TestBed } from '@angular/core/testing';
import { CertificateInputComponent } from './certificate-input.component';

const certificate = '-----BEGIN CERTIFICATE-----\r\nMIIC\r\n-----END CERTIFICATE-----';
/**
 * Differs from the first in one letter, which is enough to tell which of the two was taken.
 */
const other = certificate.replace('MIIC', 'MIID');

describe('CertificateInputComponent', () => {
  async function open() {
    const input = TestBed.createComponent(CertificateInputComponent);
    await input.whenStable();
    const root: HTMLElement = input.nativeElement;
    const code = root.querySelector('textarea')!;
    const chooser = root.querySelector<HTMLInputElement>('input[type=file]')!;
    const choose = async (name: string, text: () => Promise<string>) => {
      // A real file list can't be filled from a script, so the property is shadowed by a plain
      // array with just the name and text that the component reads. It is configurable because a
      // test may choose more than once.
      Object.defineProperty(chooser, 'files', { value: [{ name, text }], configurable: true });
      chooser.dispatchEvent(new Event('change'));
      await input.whenStable();
    };
    const paste = async (text: string) => {
      code.value = text;
      code.dispatchEvent(new Event('input'));
      await input.whenStable();
    };
    // Joins the texts of all alerts, so an empty problem means that none is shown.
    const state = () => ({
      certificate: input.componentInstance.certificate(),
      problem: [...root.querySelectorAll('[role=alert]')].map((one) => one.textContent!.trim()).join(''),
    });
    return { input, root, code, choose, paste, state };
  }

  // The cases cover text around two certificates, of which only the first is taken, content
  // without the markers, a file that can't be read, and a good certificate under an extension that
  // isn't allowed.
  it.each([
    ['site.pem', `Issued to Room\r\n${certificate}\r\n${other}\r\n`, certificate, ''],
    ['site.cer', '0\x82\x03\x1d', '', 'Invalid file format'],
    ['site.pem', undefined, '', 'Invalid file format'],
    [
      'site.p12',
      certificate,
      '',
      'Invalid file format. The following file types are supported: .crt, .cer, .cert and .pem',
    ],
  ])(
    'takes from the file %s that holds %j the certificate %j, and says "%s"',
    async (name, text, taken, problem) => {
      const { choose, state } = await open();
      await choose(name, () =>
        text === undefined ? Promise.reject(new Error('gone')) : Promise.resolve(text),
      );
      expect(state()).toEqual({ certificate: taken, problem });
    },
  );

  it('takes a copied certificate with the line break that came along, and nothing else', async () => {
    const { paste, state } = await open();
    await paste(`\n${certificate}\r\n`);
    // A text area turns the line breaks of its value into plain line feeds, so the carriage
    // returns are gone from the expected certificate.
    expect(state()).toEqual({ certificate: certificate.replaceAll('\r', ''), problem: '' });
    await paste(`${certificate} and more`);
    expect(state()).toEqual({ certificate: '', problem: 'Invalid format' });
  });

  it('takes the file that was chosen last, however long the first one takes, until it is removed', async () => {
    const { input, root, code, choose, state } = await open();
    // Replaced by the real resolver as soon as the component reads the slow file.
    let finish: (text: string) => void = () => undefined;
    await choose('slow.pem', () => new Promise((resolve) => (finish = resolve)));
    await choose('quick.pem', () => Promise.resolve(other));
    // The slow file ends after the quick one has been taken, and its result must be dropped.
    finish(certificate);
    await input.whenStable();
    expect([state().certificate, code.disabled]).toEqual([other, true]);

    root.querySelector<HTMLElement>('[aria-label="Remove file"]')!.click();
    await input.whenStable();
    expect([state().certificate, code.disabled]).toEqual(['', false]);
  });
});
