/*
 * Offers one certificate to its parent, read from a chosen file or from pasted text. Choosing a
 * file records its name at once and fills in a certificate or a problem when reading ends; the
 * public certificate is computed from that record and the pasted text. Files are searched for
 * their first certificate, whereas pasted text must consist of nothing else.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input, signal } from '@angular/core';
import { ButtonComponent } from '../../controls/button/button.component';
import { IconComponent } from '../../controls/icon/icon.component';
import { TooltipDirective } from '../../controls/tooltip/tooltip.directive';
import { allowedCertificateExtensions, certificateIn, findCertificate } from './certificate-text';

interface ChosenFile {
  readonly name: string;
  /** Missing while the file is being read. */
  readonly certificate?: string;
  readonly problem?: string;
}

/**
 * Shared by all instances, so that each gets an id of its own: certificate-1, certificate-2 and so
 * on.
 */
let count = 0;

/** Takes a certificate from a file or from the clipboard, one way at a time. */
@Component({
  selector: 'app-certificate-input',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonComponent, IconComponent, TooltipDirective],
  templateUrl: './certificate-input.component.html',
  styleUrls: ['../../controls/forms/field.css', './certificate-input.component.css'],
})
export class CertificateInputComponent {
  readonly invalid = input(false);
  readonly isRoot = input(false, { transform: booleanAttribute });
  readonly isProxySetup = input(false, { transform: booleanAttribute });
  readonly disabled = input(false);

  /** Empty until there is a proper one. */
  readonly certificate = computed(() => this.file()?.certificate ?? certificateIn(this.pasted()));

  protected readonly id = `certificate-${++count}`;
  protected readonly accept = allowedCertificateExtensions.map((extension) => `.${extension}`).join();
  protected readonly file = signal<ChosenFile | undefined>(undefined);
  protected readonly pasted = signal('');
  /**
   * The proxy setup takes precedence over the root flag when both are set.
   */
  protected readonly kind = computed(() => {
    if (this.isProxySetup()) return 'CA certificate';
    return this.isRoot() ? 'root certificate' : 'certificate';
  });

  protected async choose(chooser: HTMLInputElement): Promise<void> {
    const [picked] = chooser.files ?? [];
    // Without a picked file the earlier choice stays as it is.
    if (!picked) return;
    // This very object also marks the read: if a second file is chosen during the wait, the signal
    // holds another object and the late result is dropped.
    const reading: ChosenFile = { name: picked.name };
    this.file.set(reading);
    const read = { ...reading, ...(await readCertificate(picked)) };
    if (this.file() === reading) this.file.set(read); // the user hasn't chosen another one meanwhile
    chooser.value = ''; // the same file can be chosen again once it is mended
  }
}

async function readCertificate(file: File): Promise<Pick<ChosenFile, 'certificate' | 'problem'>> {
  if (!allowedCertificateExtensions.includes(file.name.split('.').at(-1)!))
    return {
      problem: 'Invalid file format. The following file types are supported: .crt, .cer, .cert and .pem',
    };
  const certificate = await file.text().then(findCertificate, () => '');
  // A file that can't be read and one without a certificate both arrive here as an empty text and
  // get the same message, so callers need not handle a rejection.
  return certificate ? { certificate } : { problem: 'Invalid file format' };
}
