import { generateKeyPairSync, sign } from 'node:crypto';

const VERSION = 0xa0;
const [INTEGER, BITS, OID, TEXT, TIME, SEQUENCE, SET] = [0x02, 0x03, 0x06, 0x0c, 0x17, 0x30, 0x31];
const ECDSA_SHA256 = '2a8648ce3d040302';
const COMMON_NAME = '550403';

function der(tag: number, ...parts: Buffer[]): Buffer {
  const body = Buffer.concat(parts);
  const { length } = body;
  const counted = length < 128 ? [length] : length < 256 ? [0x81, length] : [0x82, length >> 8, length & 255];
  return Buffer.concat([Buffer.from([tag, ...counted]), body]);
}

/** A key and a self-signed certificate, for a browser that is told to accept any. */
export function makeCertificate(name: string): { key: string; cert: string } {
  const { privateKey, publicKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  const method = der(SEQUENCE, der(OID, Buffer.from(ECDSA_SHA256, 'hex')));
  const holder = der(
    SEQUENCE,
    der(SET, der(SEQUENCE, der(OID, Buffer.from(COMMON_NAME, 'hex')), der(TEXT, Buffer.from(name)))),
  );
  const lasts = der(SEQUENCE, ...['200101000000Z', '491231235959Z'].map((time) => der(TIME, Buffer.from(time))));
  const facts = der(
    SEQUENCE,
    // The third version, which a browser insists on.
    der(VERSION, der(INTEGER, Buffer.from([2]))),
    der(INTEGER, Buffer.from([1])),
    method,
    holder,
    lasts,
    holder,
    publicKey.export({ type: 'spki', format: 'der' }),
  );
  const signature = der(BITS, Buffer.from([0]), sign('sha256', facts, privateKey));
  const lines =
    der(SEQUENCE, facts, method, signature)
      .toString('base64')
      .match(/.{1,64}/g) ?? [];
  return {
    key: privateKey.export({ type: 'pkcs8', format: 'pem' }).toString(),
    cert: ['-----BEGIN CERTIFICATE-----', ...lines, '-----END CERTIFICATE-----', ''].join('\n'),
  };
}
