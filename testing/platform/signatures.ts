import { createHash, createHmac } from 'node:crypto';
import type { IncomingHttpHeaders } from 'node:http';

const hmac = (key: string | Buffer, text: string, kind = 'sha256') => createHmac(kind, key).update(text).digest();
const encode = (text: string) =>
  encodeURIComponent(text).replace(/[!'()*]/g, sign => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`);
const SIGNED_BY_OSS = ['uploads', 'uploadId', 'partNumber'];

export interface StorageRequest {
  method: string;
  path: string;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
}

/**
 * Who has signed a request to the object storage, the signature, and a function that computes the right one from a
 * secret.
 */
export function readSignature({ method, path, query, headers }: StorageRequest) {
  const authorization = headers.authorization ?? '';
  const v4 = /^AWS4-HMAC-SHA256 Credential=([^/]+)\/(.+), ?SignedHeaders=([^,]+), ?Signature=(\w+)$/.exec(
    authorization,
  );
  if (v4) {
    const [, id, scope, names, signature] = v4;
    const asked = [...query].map(([name, value]) => `${encode(name)}=${encode(value)}`).sort();
    const signed = names.split(';').map(name => `${name}:${String(headers[name]).trim().replace(/ +/g, ' ')}`);
    const request = [method, path, asked.join('&'), ...signed, '', names, headers['x-amz-content-sha256']].join('\n');
    const date = String(headers['x-amz-date']);
    const text = ['AWS4-HMAC-SHA256', date, scope, createHash('sha256').update(request).digest('hex')].join('\n');
    const sign = (secret: string) => {
      const key = scope.split('/').reduce<string | Buffer>((before, part) => hmac(before, part), `AWS4${secret}`);
      return hmac(key, text).toString('hex');
    };
    const at = Date.parse(date.replace(/(....)(..)(..T..)(..)(..Z)/, '$1-$2-$3:$4:$5'));
    return { id, signature, sign, at, token: headers['x-amz-security-token'], isOss: false };
  }
  const [, id, signature] = /^OSS ([^:]+):(.+)$/.exec(authorization) ?? [];
  if (!id) return undefined;
  const own = Object.keys(headers).filter(name => name.startsWith('x-oss-'));
  const asked = [...query].filter(([name]) => SIGNED_BY_OSS.includes(name)).sort();
  const resource = asked.map(([name, value]) => (value ? `${name}=${value}` : name)).join('&');
  const date = String(headers['x-oss-date'] ?? headers.date);
  const text = [
    ...[method, headers['content-md5'] ?? '', headers['content-type'] ?? '', date],
    ...own.sort().map(name => `${name}:${headers[name]}`),
    decodeURIComponent(path) + (resource && `?${resource}`),
  ].join('\n');
  const sign = (secret: string) => hmac(secret, text, 'sha1').toString('base64');
  return { id, signature, sign, at: Date.parse(date), token: headers['x-oss-security-token'], isOss: true };
}
