import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { I18n } from '#/core/text/I18n';
import { labelled, listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { atDevice } from '#/model/onSite/deviceSession';
import type { DevicePage } from './devicePage';
import { type Radios, readRadios } from './readRadios';
import { deviceKey } from './useDevice';

const levels: Record<string, string | undefined> = {
  '100': 'devDetail.powerHigh',
  '75': 'ratio.powerMiddle',
  '50': 'devDetail.powerLow',
  auto: 'devDetail.automatic',
};

const settingText = (value: string) => {
  const key = levels[value.toLowerCase()];
  return key ? I18n.t(key) : value;
};

/** Returns one text for both radios, such as "2.4G: 6, 5G: 44". */
const textByBand = (value24: string, value5: string) =>
  listed([value24 && labelled('2.4G', value24), value5 && labelled('5G', value5)].filter((part) => !!part)) || '–';

type LinesProps = {
  /** Absent until the radios are read. */
  radios?: Partial<Radios>;
  /** Opens the settings of the radios. */
  onPress?: () => void;
};

/** Two rows with the channel and the power of a device's radios. */
export function RadioLines({ radios, onPress }: LinesProps) {
  const t = I18n.t;
  const { channel24 = '', channel5 = '', txpower24 = '', txpower5 = '' } = radios ?? {};
  return (
    <Rows title={t('devDetail.radios')}>
      <Row
        title={t('netInfo.channel')}
        value={radios && textByBand(settingText(channel24), settingText(channel5))}
        onPress={channel24 ? onPress : undefined}
      />
      <Row
        title={t('devDetail.power')}
        value={radios && textByBand(settingText(txpower24), settingText(txpower5))}
        onPress={txpower24 ? onPress : undefined}
      />
    </Rows>
  );
}

/** The channel and the power of the radios, read for a device's page. */
export function RadioRows({ page }: { page: DevicePage }) {
  const { network, fromNimbo, item } = page;
  const { data, error } = useRead([...deviceKey(page), 'radios'], () =>
    fromNimbo
      ? readRadios(network, item.serialNumber)
      : atDevice(page, (host, sid) => readRadios(network, item.serialNumber, { host, sid })),
  );
  return <RadioLines radios={data ?? (error ? {} : undefined)} />;
}
