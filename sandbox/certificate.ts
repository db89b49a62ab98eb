import { getCertificate } from '@vitejs/plugin-basic-ssl';

/** Returns a self-signed certificate, because browsers use HTTP/2 only with HTTPS. They must be told to trust it. */
export async function selfSigned() {
  const keyAndCert = await getCertificate('node_modules/.cache/certificate');
  return { key: keyAndCert, cert: keyAndCert };
}
