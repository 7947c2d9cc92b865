const BEGIN = '-----BEGIN CERTIFICATE-----';
const END = '-----END CERTIFICATE-----';

export const allowedCertificateExtensions = ['cer', 'cert', 'crt', 'pem'];

/** The certificate, or a chain of them, that a text consists of; empty if it is something else. */
export function certificateIn(text: string): string {
  const trimmed = text.trim();
  const isCertificate =
    trimmed.startsWith(BEGIN) && trimmed.endsWith(END) && trimmed.length > BEGIN.length + END.length;
  return isCertificate ? trimmed : '';
}

/** Files may say more than their first certificate, such as whose it is. */
export function findCertificate(text: string): string {
  const start = text.indexOf(BEGIN);
  const end = text.indexOf(END, start + BEGIN.length + 1);
  return start < 0 || end < 0 ? '' : text.slice(start, end + END.length);
}
