import { useState } from 'react';
import { Text } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { LateNotice } from '#/components/screen/LateNotice';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { Refused } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { navigate, replace, type ScreenProps } from '#/core/navigation';
import { isOf } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { phoneZone } from '#/model/create/phoneZone';
import { kindLabel } from './NewDevice';
import { checkProjectName, findUnfinishedProject, startProject } from './startProject';

const networkTypes = ['COMMON', 'AC'] as const;

/**
 * Asks for the name of a new project, for some devices also for its type, and creates it in the cloud with its first
 * device. Continues the project that a failed try has left.
 */
export default function ScanCreateNewNet({ route }: ScreenProps<'ScanCreateNewNet'>) {
  const t = I18n.t;
  const { activeTab, projectName = '', ...device } = route.params;
  const { deviceType, deviceModel, deviceSn } = device;
  const isSerialNumberTyped = activeTab === 1;
  useHeader({ title: t('createNet3.addNewProject') });
  // A failed try leaves a project behind, which the next one continues.
  const unfinishedProject = findUnfinishedProject(device);
  const [isContinued] = useState(!!unfinishedProject);
  const [typedName, setTypedName] = useState(unfinishedProject?.networkName ?? projectName);
  // Once the cloud has the project, its name counts: the cloud adds a number to one that is taken.
  const name = unfinishedProject?.nimboGroupId ? (unfinishedProject.networkName ?? '') : typedName;
  const [nameFault, setNameFault] = useState('');
  const isController = deviceType === 'AC';
  const isAccessPoint = deviceType === 'KIV';
  const canChooseType = !isController && !isAccessPoint && !unfinishedProject?.nimboGroupId;
  const [networkType, setNetworkType] = useState<string>(
    isController || unfinishedProject?.businessType === 'AC' ? 'AC' : 'COMMON',
  );

  const [isRefused, setRefused] = useState(false);
  const [fault, setFault] = useState<string>();
  /**
   * Creates the project with its first device. Then opens the page that shows the added device, or after a switch the
   * page that looks for more switches nearby.
   */
  const creation = useWrite(
    () =>
      startProject(
        device,
        { name: name.trim(), businessType: networkType === 'AC' ? 'AC' : '' },
        isSerialNumberTyped ? 'handy' : 'qrcode',
      ).catch((error) => {
        setRefused(error instanceof Refused);
        throw error;
      }),
    [],
    (network) => {
      const { password: _, ...addedDevice } = device;
      if (isOf(deviceType, 'SWITCH')) replace('FindNeighborLoq', { network });
      else replace('KeepAddDevice', { network, ...addedDevice });
    },
    { name: `begin ${deviceSn}`, setFault },
  );
  const rename = (text: string) => {
    setTypedName(text);
    setNameFault('');
  };
  const create = () => {
    const { success, message } = checkProjectName(device, name.trim());
    setNameFault(success ? '' : message);
    if (success) creation.run();
  };

  // The password may be mistyped: after too many tries, the device locks.
  const isPasswordDoubtful = !!fault && isRefused && !!device.password;
  return (
    <Screen
      isLocked={creation.isBusy}
      foot={
        <Button type={isPasswordDoubtful ? undefined : 'primary'} loading={creation.isBusy} onPress={create}>
          {t(fault ? 'common.retry' : 'netBridgeMng.create')}
        </Button>
      }
    >
      {fault ? (
        <LateNotice
          tone="danger"
          text={fault}
          action={t('createNet2.changeEntries')}
          onAction={() => navigate('ScanDeviceQrCode', { projectName: name })}
        />
      ) : null}
      {isContinued ? <Notice tone="primary" text={t('addDevice.goesOn')} /> : null}
      <Rows>
        <DeviceRow
          device={{ deviceType: deviceModel || deviceType }}
          name={deviceModel || kindLabel(deviceType)}
          notes={[labelled('SN', deviceSn)]}
        />
      </Rows>
      <Card>
        <Field label={t('createNet2.projName')} required error={nameFault}>
          <Input value={name} onChangeText={rename} editable={!unfinishedProject?.nimboGroupId} />
        </Field>
        {Constant.isIntlVersion() ? (
          <Text style={type.note}>
            {t('addDevice.zone', { zone: unfinishedProject?.timezone ?? phoneZone().timezone })}
          </Text>
        ) : null}
      </Card>
      {canChooseType ? (
        <Rows title={t('addDevice.networkType')}>
          {networkTypes.map((otherType) => (
            <Row
              key={otherType}
              title={t(`addDevice.type${otherType}`)}
              note={t(`addDevice.type${otherType}Note`)}
              chosen={otherType === networkType}
              onPress={() => setNetworkType(otherType)}
            />
          ))}
        </Rows>
      ) : null}
    </Screen>
  );
}
