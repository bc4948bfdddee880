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

/** Tells whether a switch is online, and whether it can protect against loops. On site, its fields have other names. */
const stateOf = (device: LoopSwitch, fromNimbo: boolean) => {
  const { onlineStatus, softwareVersion, status, software, productType } = device;
  const version = fromNimbo ? softwareVersion : software;
  return {
    isOnline: (fromNimbo ? onlineStatus : status) === 'ON',
    canGuard: productType !== 'LOQ' || judgeNewVersionRealse(version, LOQ_LOOP_MIN_BUILD),
  };
};

/**
 * Lets the user choose which switches protect the network against loops, one by one or all together. Tells the page
 * that has opened this one which do so, at first and after each change.
 */
export default function PageLoopSwitch({ route }: ScreenProps<'PageLoopSwitch'>) {
  const t = I18n.t;
  const { fromNimbo, loqDevList, checkLoopState } = route.params;
  useHeader({ title: t('pageLoopSwitch.preventLoop') });
  // Cloud-managed switches ("FEP") aren't listed. `isOpenLoop`: the switch is to protect against loops.
  const [switches, setSwitches] = useState(() => {
    const listedSwitches = loqDevList.filter(({ productType }) => productType !== 'FEP');
    return listedSwitches.map((device): LoopSwitch => {
      const { canGuard } = stateOf(device, fromNimbo);
      return { ...device, isOpenLoop: canGuard && !!device.isOpenLoop };
    });
  });
  const report = useRef(checkLoopState);
  report.current = checkLoopState;
  useEffect(() => {
    const onlineSwitches = switches.filter((device) => stateOf(device, fromNimbo).isOnline);
    report.current(
      onlineSwitches.some(({ isOpenLoop }) => isOpenLoop),
      onlineSwitches,
    );
  }, [switches, fromNimbo]);

  /** Changes one switch, or all of them if there is no serial number. */
  const setGuard = (isOpenLoop: boolean, serialNumber?: string) =>
    setSwitches((currentSwitches) =>
      currentSwitches.map((device) => {
        const isTarget = !serialNumber || device.serialNumber === serialNumber;
        return isTarget && stateOf(device, fromNimbo).canGuard ? { ...device, isOpenLoop } : device;
      }),
    );
  const hasUnguarded = switches.some((device) => {
    const { isOnline, canGuard } = stateOf(device, fromNimbo);
    return isOnline && canGuard && !device.isOpenLoop;
  });
  return (
    <Screen
      foot={
        hasUnguarded ? (
          <Button type="primary" onPress={() => setGuard(true)}>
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
                      onChange={(isOn) => setGuard(isOn, serialNumber)}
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
