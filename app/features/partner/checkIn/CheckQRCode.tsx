import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { CommonCamera } from '#/components/network/CommonCamera';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { SignIn } from '#/components/screen/SignedIn';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { back, navigate, type ScreenProps, useBackButton } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { checkQRCodeState } from '../events/eventCalls';
import { failsWith } from '../failsWith';
import { CHECK_INS_KEY, readCheckIns } from './checkIns';
import { codeInPicture } from './codeInPicture';
import { History } from './History';

/** Not undefined, by which `Schedule` means that no code has just been entered. */
const UNKNOWN_KIND = -1;

/** Returns an event's code and kind. Throws if there is no such event. */
const findEvent = async (workshopCode: string) => {
  const { data } = await failsWith('Workshop.failed', ensureSuccess(checkQRCodeState(workshopCode)));
  return { workshopCode, type: data?.type ?? UNKNOWN_KIND };
};

/**
 * A page where the user checks in to an event: he types its code, scans it, or picks a picture of it. His latest
 * check-ins stand below.
 */
export default function CheckQRCode({ route }: ScreenProps<'CheckQRCode'>) {
  const t = I18n.t;
  const { workshopCode = '', roleInfo } = route.params ?? {};
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account ?? '');
  const [code, setCode] = useState(workshopCode);
  const [isScanning, setScanning] = useState(false);
  const checkIns = useRead([CHECK_INS_KEY, account], readCheckIns);

  const enterCode = (text: string) => {
    setCode(text);
    setScanning(false);
  };
  const goBack = () => (isScanning ? setScanning(false) : back(route));
  useBackButton(goBack);
  const fromPicture = () => void codeInPicture().then((text) => text && enterCode(text));
  useHeader({
    title: t(isScanning ? 'scanQrCode.title' : 'Workshop.welcomeWorkshop'),
    onBack: isScanning ? goBack : undefined,
    right: isScanning && { label: t('scanQrCode.picture'), onPress: fromPicture },
  });

  const refresh = () => {
    setCode('');
    void checkIns.refetch();
  };
  // `onBack` is called with false, which closes the camera.
  const joining = useWrite(findEvent, [], (event) =>
    navigate('Schedule', { ...event, refresh, roleInfo: roleInfo || {}, onBack: setScanning }),
  );

  if (!account) {
    return (
      <Screen>
        <SignIn />
      </Screen>
    );
  }
  if (isScanning) {
    return (
      <View style={{ flex: 1, overflow: 'hidden' }}>
        <CommonCamera
          _onBarCodeRead={({ data }) => data && enterCode(data)}
          Extraprops={{ desc: t('Workshop.scanCodeTip') }}
        />
      </View>
    );
  }
  return (
    <Screen refreshing={checkIns.isRefetching} onRefresh={() => void checkIns.refetch()}>
      <Card>
        <Field label={t('Workshop.scheduleId')}>
          <Input
            value={code}
            onChangeText={setCode}
            placeholder={t('Workshop.enterWorkshopId')}
            autoCapitalize="characters"
            autoCorrect={false}
            editable={!joining.isBusy}
            unit={
              <Press reach={10} aria-label={t('Workshop.scan')} onPress={() => setScanning(true)}>
                <Iconfont name="saoma" color={Colors.primary5} />
              </Press>
            }
          />
        </Field>
        <Button type="primary" disabled={!code} loading={joining.isBusy} onPress={() => joining.run(code)}>
          {t('Workshop.joinWorkshop')}
        </Button>
      </Card>
      <History query={checkIns} onOpen={(entryCode) => navigate('Schedule', { workshopCode: entryCode, refresh })} />
    </Screen>
  );
}
