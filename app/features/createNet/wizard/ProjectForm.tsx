import { useState } from 'react';
import { Keyboard, StyleSheet, Text } from 'react-native';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { checkProjectConfigValid } from '#/model/create/checkProjectConfigValid';
import type { NetworkToJoin } from '#/model/create/types';
import { allSceneList, type SceneListEntry } from '#/model/scene/sceneTables';

/** What the user enters about a new project. */
export type ProjectEntries = {
  name: string;
  password: string;
  /** The kind of place, such as a hotel. */
  scene?: SceneListEntry;
  /** The name of a place that is none of the known kinds. */
  alias: string;
};

type Props = {
  entries: ProjectEntries;
  onChange: (changes: Partial<ProjectEntries>) => void;
  /** The first wrong field, with its error text. */
  invalidField?: ReturnType<typeof checkProjectConfigValid>;
  /** The user edits a field, so its error no longer holds. */
  onErrorSettled: () => void;
  /** The network that the devices join, or whose creation goes on. */
  networkToJoin?: NetworkToJoin;
  /** The cloud has the project already. Its name and kind are then changed on its page. */
  isInCloud: boolean;
  hasAlias: boolean;
};

/**
 * Asks for the name, the password and the kind of a new project. If the devices join a router's network, it only shows
 * that network's name. What the cloud already has can't be changed.
 */
export function ProjectForm({ entries, onChange, invalidField, onErrorSettled, ...props }: Props) {
  const t = I18n.t;
  const { networkToJoin, isInCloud, hasAlias } = props;
  const { name, password, scene, alias } = entries;
  const [isChoosingScene, setChoosingScene] = useState(false);
  /** The devices join a router's network, which keeps its name, password and kind. */
  const isFixed = !!networkToJoin?.isFixed;
  const errorOf = (field: string) => (invalidField?.field === field ? invalidField.msg : undefined);
  const change = (changes: Partial<ProjectEntries>) => {
    onChange(changes);
    onErrorSettled();
  };
  const chooseScene = () => {
    Keyboard.dismiss();
    setChoosingScene(true);
  };
  return (
    <>
      {networkToJoin ? (
        <Notice tone="primary" text={t(isFixed ? 'createNet2.joinsRouter' : 'createNet2.goesOn')} />
      ) : null}
      <Card>
        <Field label={t('createNet2.projName')} error={errorOf('name')}>
          <Input
            value={name}
            onChangeText={(text) => change({ name: text })}
            editable={!isFixed && !isInCloud}
            placeholder={t('createNet2.needCustmoerNameLocation')}
          />
        </Field>
        {isFixed ? null : (
          <Field
            label={t('createNet2.projAdminPwd')}
            help={`${t('createNet2.projAdminPwdHelp')}\n${t('createNet.devicePwdLimitTip')}`}
            error={errorOf('password')}
          >
            <Input
              value={password}
              onChangeText={(text) => change({ password: text })}
              secureTextEntry
              maxLength={31}
            />
          </Field>
        )}
      </Card>
      {isFixed ? null : (
        <Rows>
          <Row
            title={t('createNet2.projType')}
            note={errorOf('scene') && <Text style={styles.error}>{errorOf('scene')}</Text>}
            value={scene?.name ?? t('createNet2.clickToChoose')}
            disabled={isInCloud}
            onPress={chooseScene}
          />
        </Rows>
      )}
      {hasAlias ? (
        <Card>
          <Field label={t('createNet.scenarioName')} error={errorOf('alias')}>
            <Input
              defaultValue={alias}
              editable={!isInCloud}
              onChangeText={(text) => change({ alias: text.trim() })}
              placeholder={t('createNet.scenarioName')}
            />
          </Field>
        </Card>
      ) : null}
      <ListPickerModal
        isOpen={isChoosingScene}
        modalTitle={t('createNet2.projType')}
        dataList={allSceneList.map((otherScene) => otherScene.name)}
        initItem={scene?.name}
        onCloseModal={(isConfirmed, choice) => {
          setChoosingScene(false);
          if (isConfirmed && choice) change({ scene: allSceneList[choice.scrollIndex] });
        }}
      />
    </>
  );
}

const styles = StyleSheet.create({ error: { ...type.note, color: Colors.danger5 } });
