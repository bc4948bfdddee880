import { useHeader } from '#/components/header/useHeader';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import type { ScreenProps } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { PingResult } from '#/platform/measurement';
import { platformName } from '#/platform/phone';
import { wifi } from '#/platform/wifi';
import { dnsDelayTest, gateWayDelayTest, getApOui, getMobileMode, interfereTest } from '#/services/device/measurement';
import { getAccessType, readJoinedPoint } from '#/services/device/phoneWifi';
import { answerOf } from './answerOf';

const t = I18n.t;

/**
 * Reads what the phone knows of its connection: its addresses, its Wi-Fi, the interference, and how fast the gateway
 * and the name server answer. `factory`: the maker of its access point. Values that can't be read are missing.
 */
const readPhone = async () => {
  const orUndefined = <T,>(answer: Promise<T>) => answer.catch(() => undefined);
  const [phoneType, factory] = await Promise.all([
    new Promise<string>(getMobileMode),
    new Promise<string>((resolve) => void getApOui(resolve)),
  ]);
  const [innerIp, wifiType, { signal: rss }, interference] = await Promise.all([
    orUndefined(wifi.getIP()),
    orUndefined(getAccessType()),
    readJoinedPoint(),
    answerOf('interfereTest', 'speed', interfereTest),
  ]);
  // One after the other, because both may answer with the same event.
  const gateway = await answerOf('pingGateWayTest', 'pingtest', gateWayDelayTest);
  const dns = await answerOf(platformName === 'ios' ? 'pingDnsTest' : 'pingTestCallback', 'pingtest', dnsDelayTest);
  return {
    phoneType,
    factory,
    innerIp: innerIp === '0.0.0.0' ? undefined : innerIp,
    wifiType,
    rss,
    interference,
    gateway,
    dns,
  };
};

const pingText = (ping?: PingResult) => {
  if (!ping?.pingOk) return undefined;
  const loss = ping.lossRate > 0 ? t('speedTest.lost', { percent: ping.lossRate }) : '';
  return [ping.delay >= 0 && withUnit(ping.delay, 'ms'), loss].filter(Boolean).join(' · ');
};

/** Lists values with their names, the keys of their texts. */
function Facts({ facts }: { facts: [name: string, value?: string | number][] }) {
  return (
    <Rows>
      {facts.map(([name, value]) => (
        <Row key={name} title={t(`speedTest.${name}`)} value={value || t('common.unknow')} />
      ))}
    </Rows>
  );
}

/** Lists the details of a speed test: the phone, its Wi-Fi, and how fast the gateway and the name server answer. */
export default function NetTestInfo({ route }: ScreenProps<'NetTestInfo'>) {
  const { testResult, apVersion } = route.params;
  useHeader({ title: t('depthNetSpeed.measureDetail'), subtitle: testResult.ssidName });
  const query = useRead(['speedTest', 'phone'], readPhone);
  return (
    <Screen>
      <Reading query={query}>
        {({ phoneType, factory, innerIp, wifiType, rss, interference, gateway, dns }) => (
          <>
            <Facts
              facts={[
                ['phoneType', phoneType],
                ['innerIp', innerIp],
                ['outIp', testResult.outIp],
                ['operator', testResult.operator],
              ]}
            />
            <Facts
              facts={[
                ['factory', factory],
                ['apVersion', apVersion],
                ['accept', wifiType],
                ['rss', rss && withUnit(rss, 'dBm')],
                ['currentChannel', interference?.channel],
                ['bestChannel', interference?.bestChannel],
                [
                  'disturbance',
                  interference?.isInterfereOk === undefined
                    ? undefined
                    : t(`speedTest.${interference.isInterfereOk ? 'little' : 'much'}`),
                ],
              ]}
            />
            <Facts
              facts={[
                ['getwayIp', gateway?.pingOk ? gateway.address : undefined],
                ['gatewayDelay', pingText(gateway)],
                ['ndsIP', dns?.pingOk ? dns.address : undefined],
                ['ndsDelay', pingText(dns)],
              ]}
            />
          </>
        )}
      </Reading>
    </Screen>
  );
}
