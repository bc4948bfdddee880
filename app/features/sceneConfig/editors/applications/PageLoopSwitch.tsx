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

type Params = ScreenProps<'PageLoopSwitch'>['route']['params'];
type LoopDevice = Params['loqDevList'][number];

/** Older smart switches have no loop protection. */
const LOQ_LOOP_MIN_BUILD = '06182818';

const stateOf = (one: LoopDevice, fromNimbo: boolean) => {
  const { onlineStatus, softwareVersion, status, software, productType } = one;
  const version = fromNimbo ? softwareVersion : (software as string | undefined);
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
      .map((one): LoopDevice => ({ ...one, isOpenLoop: !!one.isOpenLoop && stateOf(one, fromNimbo).canGuard })),
  );
  const tell = useRef(checkLoopState);
  tell.current = checkLoopState;
  useEffect(() => {
    const online = switches.filter((one) => stateOf(one, fromNimbo).isOnline);
    tell.current(
      online.some(({ isOpenLoop }) => isOpenLoop),
      online,
    );
  }, [switches, fromNimbo]);

  const set = (isOpenLoop: boolean, serialNumber?: string) =>
    setSwitches((now) =>
      now.map((one) => {
        const isMeant = !serialNumber || one.serialNumber === serialNumber;
        return isMeant && stateOf(one, fromNimbo).canGuard ? { ...one, isOpenLoop } : one;
      }),
    );
  const isLeft = switches.some((one) => {
    const { isOnline, canGuard } = stateOf(one, fromNimbo);
    return isOnline && canGuard && !one.isOpenLoop;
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
          {switches.map((one) => {
            const { serialNumber, name, productType, productClass, errorMsg } = one;
            const { isOnline, canGuard } = stateOf(one, fromNimbo);
            const fault = canGuard ? (errorMsg as string | undefined) : t('pageLoopSwitch.versionCannotSupport');
            return (
              <DeviceRow
                key={serialNumber}
                device={one}
                name={`${name || t('pageLoopSwitch.unnamedDevice')}`}
                badge={<StatusBadge text={productType} />}
                notes={[productClass, isOnline && fault && <Text style={{ color: Colors.danger5 }}>{fault}</Text>]}
                control={
                  isOnline ? (
                    <Switch value={!!one.isOpenLoop} disabled={!canGuard} onChange={(now) => set(now, serialNumber)} />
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
