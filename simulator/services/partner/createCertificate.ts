/*
 * Builds an X.509 certificate by hand, since node:crypto makes keys and signatures but issues no
 * certificates. Small helpers each wrap their content as a DER element, and createCertificate
 * nests them, signs the inner part and writes the whole as PEM.
 */
import { createHash, generateKeyPairSync, sign } from 'node:crypto';

const DAY = 86_400_000;

/** One DER element. */
function der(tag: number, ...parts: Buffer[]): Buffer {
  const content = Buffer.concat(parts);
  const { length } = content;
  // Lengths below 128 take one byte, those up to 255 a marker and one byte, longer ones a marker
  // and two: 300 becomes 0x82, 1, 44. Content must stay below 65536 bytes.
  const size =
    length < 0x80 ? [length] : length < 0x100 ? [0x81, length] : [0x82, length >> 8, length & 0xff];
  return Buffer.concat([Buffer.from([tag, ...size]), content]);
}

const sequence = (...parts: Buffer[]) => der(0x30, ...parts);
const oid = (hex: string) => der(0x06, Buffer.from(hex, 'hex'));
/**
 * Holds a single byte, so values must lie between 0 and 127; DER would read a higher one as
 * negative.
 */
const integer = (value: number) => der(0x02, Buffer.from([value]));
/**
 * Cuts the century, the separators and the fraction off the ISO text, which leaves the two-digit
 * year form of UTCTime with its final Z.
 */
const time = (at: number) =>
  der(0x17, Buffer.from(new Date(at).toISOString().replace(/^\d\d|[-:T]|\.\d+/g, '')));

const ECDSA_WITH_SHA256 = sequence(oid('2a8648ce3d040302'));
const COMMON_NAME = oid('550403');
const SUBJECT_ALT_NAME = oid('551d11');

/** A self-signed certificate for one host, and the hash of its key, by which a browser is told to accept it. */
export function createCertificate(host: string) {
  const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'prime256v1' });
  const spki = publicKey.export({ type: 'spki', format: 'der' });
  const name = sequence(der(0x31, sequence(COMMON_NAME, der(0x0c, Buffer.from(host)))));
  // The order of the fields is fixed by X.509. The same name serves as issuer and as subject.
  const body = sequence(
    der(0xa0, integer(2)),
    integer(1),
    ECDSA_WITH_SHA256,
    name,
    sequence(time(Date.now() - DAY), time(Date.now() + 30 * DAY)),
    name,
    spki,
    der(0xa3, sequence(sequence(SUBJECT_ALT_NAME, der(0x04, sequence(der(0x82, Buffer.from(host))))))),
  );
  // The signature covers exactly the bytes of body. The zero before it says that the bit string
  // has no unused bits.
  const signed = sequence(
    body,
    ECDSA_WITH_SHA256,
    der(0x03, Buffer.from([0]), sign('sha256', body, privateKey)),
  );
  return {
    key: privateKey.export({ type: 'pkcs8', format: 'pem' }),
    cert: `-----BEGIN CERTIFICATE-----\n${signed
      .toString('base64')
      .match(/.{1,64}/g)!
      .join('\n')}\n-----END CERTIFICATE-----\n`,
    keyHash: createHash('sha256').update(spki).digest('base64'),
  };
}
