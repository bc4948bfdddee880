import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { atDevice } from './access';
import type { DevicePage } from './devicePage';
import { readRadios } from './readRadios';
import { deviceKey } from './useDevice';

const levels: Record<string, string | undefined> = {
  '100': 'devDetail.powerHigh',
  '75': 'devDetail.powerMedium',
  '50': 'devDetail.powerLow',
  auto: 'devDetail.automatic',
};

const word = (value: string) => {
  const key = levels[value.toLowerCase()];
  return key ? I18n.t(key) : value;
};

/** "2.4G: 6, 5G: 44" */
const byBand = (low: string, high: string) =>
  [low && `2.4G: ${low}`, high && `5G: ${high}`].filter(Boolean).join(', ') || '–';

/** The channel and the power of a device's radios; nothing when they can't be read. */
export function RadioRows({ page }: { page: DevicePage }) {
  const t = I18n.t;
  const { network, fromNimbo, item } = page;
  const { data } = useRead([...deviceKey(page), 'radios'], () =>
    fromNimbo
      ? readRadios(network, item.serialNumber)
      : atDevice(page, (host, sid) => readRadios(network, item.serialNumber, { host, sid })),
  );
  if (!data) return null;
  return (
    <Rows title={t('devDetail.radios')}>
      <Row title={t('netInfo.channel')} value={byBand(word(data.channel24), word(data.channel5))} />
      <Row title={t('devDetail.power')} value={byBand(word(data.txpower24), word(data.txpower5))} />
    </Rows>
  );
}
