/*
 * Logs a client in and answers command lines sent as a form. The login stores a session in
 * `device.sessions`, and the form accepts only a cookie that names one, so the login has to come
 * first.
 */
import { randomBytes } from 'node:crypto';
import { Answer, devicePages } from '../routes';

/** The web page of a managed switch of the enterprise family: a login, and a form that runs command lines. */
const page = devicePages(({ productType }) => productType === 'SWITCH');

page('POST', '/login.do', ({ world, device, raw }) => {
  // The body is 'auth=' followed by name and password in base64, joined by a colon.
  const account = Buffer.from(raw.toString().replace(/^auth=/, ''), 'base64').toString();
  if (account !== `admin:${device.password}`) return new Answer('Unauthorized', 401);
  const sid = randomBytes(8).toString('hex');
  const now = world.clock.now();
  device.sessions.set(sid, { sid, since: now, lastUsed: now });
  return new Answer('<title>Switch</title>', 200, { 'set-cookie': [`SID=${sid}; path=/`, 'LANG=en; path=/'] });
});

page('POST', '/web_config.do', ({ device, raw, headers }) => {
  const [, sid = ''] = /\bSID=(\w+)/.exec(`${headers.cookie}`) ?? [];
  if (!device.sessions.has(sid)) return new Answer('Unauthorized', 401);
  const fields = new URLSearchParams(raw.toString());
  const lines = `${fields.get('command')}`.split('\r\n');
  // Other commands leave the setting alone. In configuration mode a list without the exact line
  // 'cwmp' switches it off.
  if (fields.get('mode_url') === 'config' || lines[0] === 'conf') device.documents.cwmp = lines.includes('cwmp');
  return new Answer(`${device.hostName}#${lines.join('\n')}\nCWMP: ${device.documents.cwmp ? 'enable' : 'disable'}`);
});
