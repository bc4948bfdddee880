import { useEffect, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { orSay } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { refreshNetInfoDetail } from '#/core/helpers/refreshScreens';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { inGroup } from '#/model/settings/inGroup';
import { isNameUnsure, setNetworkName } from '#/model/settings/setNetworkName';
import { validateName } from '#/model/validateName';

/**
 * Lets the user rename a network through the cloud. If the phone is connected to the network on site instead, only says
 * that this needs the cloud, and closes.
 */
export default function EditNetName({ route }: ScreenProps<'EditNetName'>) {
  const t = I18n.t;
  const { network, fromNimbo = false } = route.params;
  useEffect(() => {
    if (fromNimbo) return;
    tell('common.notice', I18n.t('createNet.modNoLoginTip'), [
      { text: I18n.t('common.confirm'), onPress: () => back(route) },
    ]);
  }, [fromNimbo, route]);
  // If the cloud can't be reached, the user learns it before typing.
  const { data, error, isFetching, refetch } = useRead(['group', network.lnid], () =>
    inGroup(network, async (groupId) => ({ groupId })),
  );
  const [name, setName] = useState(network.networkName ?? '');
  const [fault, setFault] = useState('');
  const save = useWrite(
    async () => {
      trackEvent(eventRecords.ChangeNetName, undefined, { network, fromNimbo });
      const { toolBox } = userLogData;
      userLogConfig(toolBox, toolBox.projectNameFinish, network.nimboGroupId, network.lnid);
      await setNetworkName(network, name, fromNimbo, true).catch(orSay('createNet.modProjectError'));
      refreshNetInfoDetail(true);
    },
    [],
    () => back(route),
  );
  const isChanged = name !== (network.networkName ?? '');
  useHeader({ title: t('createNet.setProjectName'), onBack: useWayBack(route, isChanged && !save.isBusy) });
  const submit = () => {
    const { success, message } = validateName(name);
    setFault(success ? '' : message);
    if (success) save.run();
  };
  return (
    <ReadingScreen
      query={{ data: error ? undefined : data, error, isFetching, refetch }}
      failure={t('createNet.nameNeedsCloud')}
    >
      {() => (
        <Screen
          isLocked={save.isBusy}
          foot={
            <Button
              type="primary"
              loading={save.isBusy}
              disabled={name === network.networkName && !isNameUnsure(network)}
              onPress={submit}
            >
              {t('createNet.configFinished')}
            </Button>
          }
        >
          <Card>
            <Field label={t('toolkit.projectName')} error={fault}>
              <Input
                value={name}
                onChangeText={(text) => {
                  setName(text);
                  setFault('');
                }}
                clear
                placeholder={t('createNet.projectName')}
              />
            </Field>
          </Card>
        </Screen>
      )}
    </ReadingScreen>
  );
}
