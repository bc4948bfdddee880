import { installConsoleHook } from '#/core/telemetry/consoleHook';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { dumpList, pushLog } from '#/core/telemetry/logRingBuffer';
import { connectTelemetry } from '#/core/telemetry/outside';
import { collectPTechData, uploadPerfProcesses } from '#/core/telemetry/perf';
import { withoutSecrets } from '#/core/telemetry/secretFields';
import { getSysLog, uploadSysLog } from '#/core/telemetry/sysLog';
import { endTrackEvent, setUserProfile, trackEvent, trackH5Event, trackPage } from '#/core/telemetry/trackEvent';
import { analytics } from '#/platform/analytics';

const SECRET = 'Geheim7';

/** A network record with every kind of password in every place where one may hide. */
const network = {
  lnid: 'n1',
  networkName: 'Office',
  kestroPassword: SECRET,
  kestroUserToken: SECRET,
  ssidList: [{ ssidName: 'Guest', password: SECRET, wpaPsk: SECRET }],
  recorder: {
    nvrPwd: SECRET,
    vpn: { ikePrePassword: SECRET, pswPlaintext: SECRET, users: [{ userPassword: SECRET }] },
  },
  webTunnel: { webPwd: SECRET, weburl: `https://t1.example.com:443/cgi-bin/luci/api/cmd?auth=${SECRET}&module=x` },
  login: { account: 'me', userFlag: 'u1', key: SECRET },
  poster: `https://qr.example.com/make?text=${encodeURIComponent(`https://c.example.com/qvm?ssid=A&password=${SECRET}==`)}`,
  lastReply: JSON.stringify({
    code: 0,
    data: { sid: SECRET, stok: SECRET, inner: JSON.stringify({ accessKey: SECRET }) },
  }),
  lastCommand: `uci set wireless.guest.password='${SECRET}'; login --password ${SECRET}`,
};

test('no password of a network leaves through the log, the analytics or the performance records', async () => {
  const reports: unknown[] = [];
  const keep = (...args: unknown[]) => void reports.push(args);
  jest.spyOn(console, 'log').mockImplementation(keep);
  for (const method of ['track', 'endTimed', 'identify'] as const)
    jest.spyOn(analytics, method).mockImplementation(keep);
  const post = async (...args: unknown[]) => {
    reports.push(args);
    return { code: 0 };
  };
  connectTelemetry({
    nimboPost: post,
    nimboPostIntl: post,
    commonPost: post,
    buildNetworkRecord: () => ({ lnid: 'n1' }),
  });
  installConsoleHook();

  pushLog(network);
  console.log('network', network, 'password:', SECRET);
  console.log('POST', network.webTunnel.weburl, JSON.stringify(network), '[RESP]', network.lastReply);
  reports.push(withoutSecrets(network), withoutSecrets(JSON.stringify(network)));

  trackEvent(eventRecords.evNetworkDetails, network, { network, item: network });
  endTrackEvent(eventRecords.evCreateSuccess, network, network);
  trackH5Event('fromPage', network, network);
  trackPage('Project', network);
  setUserProfile('u1_me_', network);

  collectPTechData(network, network);
  await uploadPerfProcesses();
  uploadSysLog();

  expect(dumpList().length).toBeGreaterThanOrEqual(3);
  expect(getSysLog()).toContain('Office');
  expect(reports.length).toBeGreaterThanOrEqual(10);
  expect(JSON.stringify([reports, dumpList(false, true)])).not.toContain(SECRET);
  expect(network.ssidList[0]?.password).toBe(SECRET);
});
