import { X509Certificate, createPublicKey } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { signingKey } from './signing-request';

/** The folder is found from the source as from the bundle of any simulated module. */
const networkIssuer = () =>
  new X509Certificate(readFileSync(join(__dirname, '../../devices/certificates/network-ca.pem')));

/** Whether the networks know a camera by this certificate: they have signed it, for the camera's own request. */
export function isKnownToNetwork(text = ''): boolean {
  const issuer = networkIssuer();
  const isKnown = (certificate: X509Certificate) =>
    certificate.verify(issuer.publicKey) && certificate.publicKey.equals(createPublicKey(signingKey));
  return certificatesIn(text).slice(0, 1).some(isKnown);
}

/** Whether a camera that trusts these issuers trusts the networks. */
export const trustsNetwork = (text: string): boolean =>
  certificatesIn(text).some(({ fingerprint256 }) => fingerprint256 === networkIssuer().fingerprint256);

/** Whatever can't be read counts for nothing. */
function certificatesIn(text: string): X509Certificate[] {
  try {
    return (text.match(/-----BEGIN [^]+?-----END [^]+?-----/g) ?? []).map((one) => new X509Certificate(one));
  } catch {
    return [];
  }
}
