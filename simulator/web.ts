/// <reference types="node" />
import { createReadStream, existsSync, readFileSync, statSync } from 'node:fs';
import http, { type IncomingMessage, type ServerResponse } from 'node:http';
import { connect, type Socket } from 'node:net';
import { extname, join, normalize, resolve } from 'node:path';
import { gzipSync } from 'node:zlib';

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.ttf': 'font/ttf',
  '.otf': 'font/otf',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.wasm': 'application/wasm',
};
/**
 * Files with other endings are streamed from disk and never enter the memory below.
 */
const WORTH_PACKING = /\.(html|js|css|json|map|svg|ttf|otf|wasm)$/;

/** Returns a script with the page's settings. One build serves all editions, so the address chooses. */
export const makeSettingsScript = (edition: string, settings: object) => `(() => {
  const asked = new URLSearchParams(location.search).get('edition');
  const known = ['default', 'intl', 'homeDefault', 'homeIntl'];
  globalThis.__SETTINGS__ = Object.assign(${JSON.stringify(settings)}, {
    simulator: location.origin,
    edition: known.includes(asked) ? asked : ${JSON.stringify(edition)},
  });
})();
`;

/** Loads the settings before the page's other scripts. */
const withSettings = (html: string) =>
  html.includes('/settings.js') ? html : html.replace(/<script|<\/head>/, '<script src="/settings.js"></script>$&');

/**
 * The key is the file's path plus whether it is compressed, so a file can have two entries.
 * `changed` is the file's modification time, by which an outdated entry is noticed and replaced.
 */
const packedFiles = new Map<string, { changed: number; data: Buffer }>();

/**
 * Answers with a file of the web build. If there is no such file, answers with `index.html` where the path may be a
 * screen's, else with 404. Keeps compressed files in memory.
 */
export const serveBuild = (folder: string, request: IncomingMessage, response: ServerResponse, path: string) => {
  const root = resolve(folder);
  const wantedFile = join(root, normalize(`/${path}`));
  // The check for existence comes before `statSync`, which throws if there is nothing. A folder is
  // not a file, so the path "/" leads to `index.html`.
  const isFile = wantedFile.startsWith(root) && existsSync(wantedFile) && statSync(wantedFile).isFile();
  const file = isFile ? wantedFile : join(root, 'index.html');
  // "/devices" has no ending and may be a screen, while a missing "/logo.png" gets 404 and not a
  // page in place of a picture.
  const mayBeScreen = ['', '.html'].includes(extname(path));
  if ((!isFile && !mayBeScreen) || !existsSync(file)) {
    response.writeHead(404, { 'content-type': 'text/plain' }).end('There is no such file in the web build.');
    return;
  }
  // A name with at least 16 hexadecimal digits before a dot, such as `main-0123456789abcdef.js`,
  // may be kept for a year. Other files, `index.html` among them, must be checked again at each
  // use.
  const headers: Record<string, string | number> = {
    'content-type': types[extname(file)] ?? 'application/octet-stream',
    'cache-control': /[.-][0-9a-f]{16,}\./.test(file) ? 'public, max-age=31536000, immutable' : 'no-cache',
  };
  if (!WORTH_PACKING.test(file)) {
    response.writeHead(200, { ...headers, 'content-length': statSync(file).size });
    createReadStream(file).pipe(response);
    return;
  }
  // A missing header becomes the text "undefined", which does not contain "gzip".
  const isZipped = `${request.headers['accept-encoding']}`.includes('gzip');
  const key = `${file} ${isZipped}`;
  const changedAt = statSync(file).mtimeMs;
  let packedFile = packedFiles.get(key);
  // Without an entry the left side is `undefined`, so this also covers the first request.
  if (packedFile?.changed !== changedAt) {
    // Only pages are decoded as text, to add the settings before compression. Fonts and
    // WebAssembly must stay bytes, as decoding would damage them.
    const text = file.endsWith('.html') ? Buffer.from(withSettings(readFileSync(file, 'utf8'))) : readFileSync(file);
    packedFile = { changed: changedAt, data: isZipped ? gzipSync(text) : text };
    packedFiles.set(key, packedFile);
  }
  if (isZipped) headers['content-encoding'] = 'gzip';
  // The length is that of the data as sent, after compression. `vary` keeps caches from giving the
  // compressed form to a client that did not ask for it.
  response
    .writeHead(200, { ...headers, 'content-length': packedFile.data.length, vary: 'accept-encoding' })
    .end(packedFile.data);
};

/**
 * Passes a request on to the bundler, during development. If a page comes back, adds the script with the application's
 * settings to it.
 */
export const passRequestOn = (target: string, request: IncomingMessage, response: ServerResponse) => {
  const { hostname, port, host } = new URL(target);
  // The bundler must answer uncompressed, because a page is read as text and changed below.
  const headers = { ...request.headers, host, 'accept-encoding': 'identity' };
  if (headers.origin) headers.origin = `http://${host}`;
  const bundlerRequest = http.request(
    { hostname, port, path: request.url, method: request.method, headers },
    (reply) => {
      // Everything but pages flows through unchanged, without being collected first.
      if (!`${reply.headers['content-type']}`.includes('text/html')) {
        response.writeHead(reply.statusCode ?? 502, reply.headers);
        reply.pipe(response);
        return;
      }
      const parts: Buffer[] = [];
      reply.on('data', (part: Buffer) => parts.push(part));
      reply.on('end', () => {
        // The parts are joined before decoding, since a character of several bytes may be split
        // between two of them.
        const page = Buffer.from(withSettings(Buffer.concat(parts).toString('utf8')));
        // The page now goes out in one piece with a known length, and HTTP does not allow both
        // that header and a length.
        const { 'transfer-encoding': _chunks, ...otherHeaders } = reply.headers;
        response.writeHead(reply.statusCode ?? 502, { ...otherHeaders, 'content-length': page.length }).end(page);
      });
    },
  );
  // The failure may come after the headers were sent. Then the status can no longer change, and
  // the response just ends.
  bundlerRequest.on('error', () => {
    if (!response.headersSent) response.writeHead(502, { 'content-type': 'text/plain' });
    response.end('The bundler does not answer yet.');
  });
  // If the browser leaves early, the request to the bundler stops too.
  response.on('close', () => bundlerRequest.destroy());
  request.pipe(bundlerRequest);
};

/** Passes on the web socket by which the bundler reloads the page. */
export const passSocketOn = (target: string, request: IncomingMessage, socket: Socket, head: Buffer) => {
  const { hostname, port, host } = new URL(target);
  // `port` is empty if the address has none or names the default one. `Number('')` is 0, so 80 is
  // used.
  const bundlerRequest = connect(Number(port) || 80, hostname, () => {
    const lines = [`${request.method} ${request.url} HTTP/1.1`];
    // `rawHeaders` alternates names and values, hence the steps of two. It keeps repeated headers
    // and their spelling. Only host and origin are replaced, so that they name the bundler.
    for (let i = 0; i < request.rawHeaders.length; i += 2) {
      const name = request.rawHeaders[i] ?? '';
      const value = /^host$/i.test(name) ? host : /^origin$/i.test(name) ? `http://${host}` : request.rawHeaders[i + 1];
      lines.push(`${name}: ${value}`);
    }
    bundlerRequest.write(`${lines.join('\r\n')}\r\n\r\n`);
    // These bytes were already read from the browser after its headers, so they must go out before
    // the pipe adds later ones.
    bundlerRequest.write(head);
    // `pipe` returns its target, so the chain connects both directions. The bundler's own reply
    // completes the handshake.
    bundlerRequest.pipe(socket).pipe(bundlerRequest);
  });
  // Each side needs a listener, because an `error` event without one would end the process.
  bundlerRequest.on('error', () => socket.destroy());
  socket.on('error', () => bundlerRequest.destroy());
  socket.on('close', () => bundlerRequest.destroy());
};
