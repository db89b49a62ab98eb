import { getCertificate } from '@vitejs/plugin-basic-ssl';

/** Returns a self-signed certificate: browsers use HTTP/2 only with HTTPS. */
export async function createCertificate() {
  const keyAndCert = await getCertificate('node_modules/.cache/certificate');
  return { key: keyAndCert, cert: keyAndCert };
}
