import { runProgram } from '../../helpers/run-program';
import { mountInstallerPackage } from '../platform/disk-image';
import { powershell } from '../platform/powershell';

/** How the program ends that has checked a signature and found it wanting. */
const SPCTL_DENIES = 3;

/** Each answers the name of the signer, if the system trusts the signature, and fails when it can't be checked. */
const signers: Partial<Record<NodeJS.Platform, (file: string) => Promise<string | undefined>>> = {
  win32: signerOfProgram,
  darwin: signerOfDiskImage,
};

/** Whether the installer comes from the publisher. Fails when the system can't tell. */
export async function isSignedBy(publisher: string, installer: string): Promise<boolean> {
  const signerOf = signers[process.platform];
  if (!signerOf) throw new Error('programs for this system carry no signature.');
  return (await signerOf(installer)) === publisher;
}

/** Where only certain programs are allowed, a script may read properties and call no methods. */
async function signerOfProgram(file: string): Promise<string | undefined> {
  const script = `
    $ErrorActionPreference = 'Stop'
    $signature = Get-AuthenticodeSignature -LiteralPath $env:INSTALLER
    if ($signature.Status -eq 'Valid') { $signature.SignerCertificate.Subject }`;
  return commonName(await powershell(script, { INSTALLER: file }));
}

/** Of a certificate's subject, such as `CN="Maker, Inc.", O=Maker`. A value in quotes may look like further parts. */
export function commonName(subject: string): string | undefined {
  const parts = subject.matchAll(/([^=,"]+)=(?:"((?:[^"]|"")*)"|([^,]*))(?:, |$)/g);
  for (const [, name, quoted, plain] of parts)
    if (name === 'CN') return quoted?.replaceAll('""', '"') ?? plain;
  return undefined;
}

/** The installer package in the image carries the signature. */
async function signerOfDiskImage(image: string): Promise<string | undefined> {
  const { file, unmount } = await mountInstallerPackage(image);
  try {
    const { stderr } = await runProgram('spctl', ['--assess', '--type', 'install', '--verbose=2', file]);
    return /^origin=Developer ID Installer: (.+) \(\w+\)$/m.exec(stderr)?.[1];
  } catch (error) {
    if ((error as { code?: unknown }).code === SPCTL_DENIES) return undefined;
    throw error;
  } finally {
    await unmount();
  }
}
