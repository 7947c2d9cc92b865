import { runProgram } from '../../helpers/run-program';
import { mountInstallerPackage } from '../platform/disk-image';
import { powershell } from '../platform/powershell';

/** Each answers the name of the signer, or fails when the system doesn't trust the signature. */
const signers: Partial<Record<NodeJS.Platform, (file: string) => Promise<string | undefined>>> = {
  win32: signerOfProgram,
  darwin: signerOfDiskImage,
};

/** Whether the installer comes from the publisher, as far as the system can tell. */
export async function isSignedBy(publisher: string, installer: string): Promise<boolean> {
  const signerOf = signers[process.platform];
  if (!signerOf) throw new Error(`Signatures can't be checked on ${process.platform}`);
  return (await signerOf(installer)) === publisher;
}

function signerOfProgram(file: string): Promise<string> {
  const script = `
    $signature = Get-AuthenticodeSignature -LiteralPath $env:INSTALLER
    if ($signature.Status -ne 'Valid') { exit 1 }
    $signature.SignerCertificate.GetNameInfo('SimpleName', $false)`;
  return powershell(script, { INSTALLER: file });
}

/** The installer package in the image carries the signature. */
async function signerOfDiskImage(image: string): Promise<string | undefined> {
  const { file, unmount } = await mountInstallerPackage(image);
  try {
    const { stderr } = await runProgram('spctl', ['--assess', '--type', 'install', '--verbose=2', file]);
    return /^origin=Developer ID Installer: (.+) \(\w+\)$/m.exec(stderr)?.[1];
  } finally {
    await unmount();
  }
}
