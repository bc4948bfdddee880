import { useEffect, useRef, useState } from 'react';
import { Text } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Switch } from '#/components/kit/Switch';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { judgeNewVersionRealse } from '#/core/helpers/version';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { LoopSwitch } from '../routes';

/** Older smart switches have no loop protection. */
const LOQ_LOOP_MIN_BUILD = '06182818';

const stateOf = (device: LoopSwitch, fromNimbo: boolean) => {
  const { onlineStatus, softwareVersion, status, software, productType } = device;
  const version = fromNimbo ? softwareVersion : software;
  return {
    isOnline: (fromNimbo ? onlineStatus : status) === 'ON',
    canGuard: productType !== 'LOQ' || judgeNewVersionRealse(version, LOQ_LOOP_MIN_BUILD),
  };
};

/** Sets which switches of a scene protect against loops. Reports each choice at once. */
export default function PageLoopSwitch({ route }: ScreenProps<'PageLoopSwitch'>) {
  const t = I18n.t;
  const { fromNimbo, loqDevList, checkLoopState } = route.params;
  useHeader({ title: t('pageLoopSwitch.preventLoop') });
  const [switches, setSwitches] = useState(() =>
    loqDevList
      .filter(({ productType }) => productType !== 'FEP')
      .map(
        (device): LoopSwitch => ({ ...device, isOpenLoop: !!device.isOpenLoop && stateOf(device, fromNimbo).canGuard }),
      ),
  );
  const tell = useRef(checkLoopState);
  tell.current = checkLoopState;
  useEffect(() => {
    const online = switches.filter((device) => stateOf(device, fromNimbo).isOnline);
    tell.current(
      online.some(({ isOpenLoop }) => isOpenLoop),
      online,
    );
  }, [switches, fromNimbo]);

  const set = (isOpenLoop: boolean, serialNumber?: string) =>
    setSwitches((current) =>
      current.map((device) => {
        const isMeant = !serialNumber || device.serialNumber === serialNumber;
        return isMeant && stateOf(device, fromNimbo).canGuard ? { ...device, isOpenLoop } : device;
      }),
    );
  const isLeft = switches.some((device) => {
    const { isOnline, canGuard } = stateOf(device, fromNimbo);
    return isOnline && canGuard && !device.isOpenLoop;
  });
  return (
    <Screen
      foot={
        isLeft ? (
          <Button type="primary" onPress={() => set(true)}>
            {t('pageLoopSwitch.oneKeyOpen')}
          </Button>
        ) : undefined
      }
    >
      <Card title={t('pageLoopSwitch.preventLoop')}>
        <Text style={type.text}>{t('pageLoopSwitch.preventLoopTip')}</Text>
      </Card>
      {switches.length ? (
        <Rows>
          {switches.map((device) => {
            const { serialNumber, name, productType, productClass, errorMsg } = device;
            const { isOnline, canGuard } = stateOf(device, fromNimbo);
            const fault = canGuard ? errorMsg : t('pageLoopSwitch.versionCannotSupport');
            return (
              <DeviceRow
                key={serialNumber}
                device={device}
                name={`${name || t('pageLoopSwitch.unnamedDevice')}`}
                badge={<StatusBadge text={productType} />}
                notes={[productClass, isOnline && fault && <Text style={{ color: Colors.danger5 }}>{fault}</Text>]}
                control={
                  isOnline ? (
                    <Switch
                      value={!!device.isOpenLoop}
                      disabled={!canGuard}
                      onChange={(isOn) => set(isOn, serialNumber)}
                    />
                  ) : undefined
                }
              />
            );
          })}
        </Rows>
      ) : (
        <Empty title={t('pageLoopSwitch.noSwitch')} text={t('pageLoopSwitch.noSwitchTip')} />
      )}
    </Screen>
  );
}
