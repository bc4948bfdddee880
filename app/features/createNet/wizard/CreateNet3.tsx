import { useState } from 'react';
import { Keyboard, StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Toast } from '#/components/overlay/Toast';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StepHead } from '#/components/screen/StepHead';
import { space, type } from '#/components/theme';
import { back, type ScreenProps, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { allSceneList } from '#/model/scene/sceneTables';
import { checkWanLines } from '#/model/wan/checkWanLines';
import { waitConnectCurrentWifi } from '#/services/device/phoneWifi';
import { checkProjectConfigValid } from '../domain/checkProjectConfigValid';
import { InternetLines } from './InternetLines';
import { firstLines, linesInUse } from './lines';
import { Searching } from './Searching';
import { type Stage, useCreation } from './useCreation';
import { wizardSteps } from './wizardSteps';

const USUAL_SCENE = 2;
const OWN_SCENE = 'COMMON';

const stageTexts = (stage: Stage) =>
  ({
    configure: { title: I18n.t('createNet2.configuring'), note: I18n.t('createNet2.configuringText') },
    lines: { title: I18n.t('createNet2.linesStart'), note: I18n.t('createNet2.linesStartText') },
    check: { title: I18n.t('createNet2.netCheck'), note: I18n.t('createNet2.netCheckText') },
  })[stage];

/** Names the new project, says how it goes online, and creates it. */
export default function CreateNet3({ route }: ScreenProps<'CreateNet3'>) {
  const t = I18n.t;
  const { networkData, ssidName } = route.params;
  const { isNeedConfigNetwork: hasLines, goesOn, wan } = networkData;
  const isFixed = !!goesOn?.isFixed;
  const [isAtLines, setAtLines] = useState(false);
  const [name, setName] = useState(goesOn?.networkName ?? '');
  const [password, setPassword] = useState(goesOn?.networkMgrPwd ?? '');
  const [scene, setScene] = useState(allSceneList[USUAL_SCENE]);
  const [alias, setAlias] = useState('');
  const [isChoosing, setChoosing] = useState(false);
  const [lines, setLines] = useState(() => firstLines(networkData));
  const { networkId, creation, stage, waiting } = useCreation(route.params, lines.isRouter);
  const rejoin = useWrite(
    () => waitConnectCurrentWifi(ssidName),
    [],
    (isOn) => {
      if (isOn && waiting) creation.run(waiting);
    },
  );
  const { isBusy, fault } = creation;

  const onBack = () => {
    if (isBusy) return;
    if (isAtLines) setAtLines(false);
    else back();
  };
  useHeader({ title: t('createNet3.addNewProject'), noBack: isBusy, onBack });
  useBackButton(onBack);

  const key = scene?.nimboKey ?? '';
  const isSupportWanTag = !lines.isRouter && wan?.wanTagSkill === true;

  const refuse = (text: string) => Toast.show({ text, duration: 5000 });
  const goOn = () => {
    Keyboard.dismiss();
    if (!isFixed) {
      const { isValid, msg } = checkProjectConfigValid(name, password, key, alias, networkId);
      if (!isValid) return refuse(msg);
    }
    if (hasLines && !isAtLines) return setAtLines(true);
    const inUse = linesInUse(lines);
    let isNeedConfigNet = false;
    if (hasLines) {
      const checked = checkWanLines(inUse, { wanConfigMap: lines.entered, isSupportWanTag }, wan?.wanConfig);
      if (!checked.isValid) return refuse(checked.msg);
      isNeedConfigNet = checked.isConfigChange;
    }
    creation.run({
      scene: key,
      alias: key === OWN_SCENE ? alias : '',
      request: {
        networkName: name,
        networkMgrPwd: password,
        wanConfigMap: lines.entered,
        wanRouteList: lines.options,
        currentRoute: inUse.length,
        isNeedConfigNet,
        isSupportWanTag,
      },
    });
  };

  const steps = <StepHead steps={wizardSteps(hasLines)} step={isAtLines ? 1 : 0} />;
  if (isBusy) {
    return (
      <Screen top={steps}>
        <Searching key={stage} seconds={stage === 'lines' ? 10 : 30} {...stageTexts(stage)} />
      </Screen>
    );
  }
  if (waiting) {
    return (
      <Screen
        top={steps}
        foot={
          <Button type="primary" loading={rejoin.isBusy} onPress={() => rejoin.run()}>
            {t('createNet2.disAndReconnect')}
          </Button>
        }
      >
        <Card style={styles.card}>
          <Picture source={{ kind: 'wifi', name: ssidName }} style={styles.picture} />
          <Text role="heading" style={[type.title, styles.centred]}>
            {t('createNet2.reconnectToConfig')}
          </Text>
          <Text style={[type.text, styles.centred]}>{t('createNet2.reconnectWiFi', { name: ssidName })}</Text>
        </Card>
      </Screen>
    );
  }
  return (
    <Screen
      top={steps}
      foot={
        <Button type="primary" onPress={goOn}>
          {t(hasLines && !isAtLines ? 'common.next' : 'createNet2.create')}
        </Button>
      }
    >
      {fault ? <Notice tone="danger" text={t('createNet2.notCreated', { reason: fault })} /> : null}
      {isAtLines ? (
        <InternetLines lines={lines} isSupportWanTag={isSupportWanTag} onChange={setLines} />
      ) : (
        <>
          {goesOn ? <Notice tone="primary" text={t(isFixed ? 'createNet2.joinsRouter' : 'createNet2.goesOn')} /> : null}
          <Card>
            <Field label={t('createNet2.projName')}>
              <Input
                value={name}
                onChangeText={setName}
                editable={!isFixed}
                placeholder={t('createNet2.needCustmoerNameLocation')}
              />
            </Field>
            {isFixed ? null : (
              <Field label={t('createNet2.projAdminPwd')} help={t('createNet2.projAdminPwdHelp')}>
                <Input
                  value={password}
                  onChangeText={setPassword}
                  secureTextEntry
                  maxLength={31}
                  placeholder={t('createNet2.needMoreThan8')}
                />
              </Field>
            )}
          </Card>
          <Rows>
            <Row
              title={t('createNet2.projType')}
              value={scene?.name}
              onPress={() => {
                Keyboard.dismiss();
                setChoosing(true);
              }}
            />
          </Rows>
          {key === OWN_SCENE ? (
            <Card>
              <Field label={t('createNet.scenarioName')}>
                <Input
                  defaultValue={alias}
                  onChangeText={(text) => setAlias(text.trim())}
                  placeholder={t('createNet.scenarioName')}
                />
              </Field>
            </Card>
          ) : null}
        </>
      )}
      <ListPickerModal
        isOpen={isChoosing}
        modalTitle={t('createNet2.projType')}
        dataList={allSceneList.map((one) => one.name)}
        initItem={scene?.name}
        onCloseModal={(isConfirmed, choice) => {
          setChoosing(false);
          if (isConfirmed && choice) setScene(allSceneList[choice.scrollIndex]);
        }}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', paddingVertical: space.xl },
  picture: { width: 220 },
  centred: { textAlign: 'center' },
});
